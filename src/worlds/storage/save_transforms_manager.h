// Objects that the player places in a world, such as boats, and that are stored with it.
//
//   <object name="Boat"> <SaveTransform prefabName="vehicles/boat"/> ... </object>
#pragma once

#include "framework/managers/game_callbacks.h"
#include "ports/made_from_block.h"
#include "ports/placed_objects.h"
#include "voxel/core/chunk_cells.h"
#include "worlds/storage/chunk_records.h"

/// Makes an object that the player places, such as a boat, persistent. It belongs on the root
/// object of the template. A copy is stored only after RegisterTransform, so a preview in a menu
/// isn't.
class SaveTransform : public STController, public Remembered, public Dunmarl::MadeFromBlock {
 public:
  DESCRIBE(SaveTransform, STController)

  /// Removes the object from the world because the player picks it up.
  void Despawn() { Leave(Leaving::Taken); }

  void InitAfterSpawnByPlayer(std::uint16_t block) override { block_ = block; }
  void Remember(Common::Model::Settings& record) const override;
  void Recall(const Common::Model::Settings& record) override;

 private:
  /// The id of the block that the object was placed from; NotLoaded if unknown.
  std::uint16_t block_ = Dunmarl::NotLoaded;
};

class SaveTransformsManager : public Common::Managers::Manager,
                              public Common::Managers::IGameCallbacksListener,
                              public Dunmarl::PlacedObjects {
 public:
  /// The key in WorldPlayerPrefs under which older versions stored placed objects.
  static constexpr const char* TRANSFORMS_KEY = "transforms";
  DESCRIBE(SaveTransformsManager, Manager)

  /// Starts storing a new object with the world, if it has a SaveTransform and stands in a loaded
  /// chunk.
  void RegisterTransform(engine::Object& object) override;

  void Init() override;
  void OnGameplayStarted() override;
};
