// Things that are put into a world, such as boats, and stay there.
//
//   <object name="Boat"> <SaveTransform prefabName="vehicles/boat"/> ... </object>
#pragma once

#include "framework/managers/game_callbacks.h"
#include "ports/made_from_block.h"
#include "ports/placed_objects.h"
#include "voxel/core/chunk_cells.h"
#include "worlds/storage/chunk_records.h"

/// Belongs on the top of each such template. One that only looks like it, in a menu, isn't
/// remembered: whoever puts it into the world registers it.
class SaveTransform : public STController, public Remembered, public Dunmarl::MadeFromBlock {
 public:
  DESCRIBE(SaveTransform, STController)

  /// The player takes the thing out of its world.
  void Despawn() { Leave(Leaving::Taken); }

  void InitAfterSpawnByPlayer(std::uint16_t block) override { block_ = block; }
  void Remember(Common::Model::Settings& record) const override;
  void Recall(const Common::Model::Settings& record) override;

 private:
  std::uint16_t block_ = Dunmarl::NotLoaded;  // that it was made from; none known
};

class SaveTransformsManager : public Common::Managers::Manager,
                              public Common::Managers::IGameCallbacksListener,
                              public Dunmarl::PlacedObjects {
 public:
  /// Where older games kept them.
  static constexpr const char* TRANSFORMS_KEY = "transforms";
  DESCRIBE(SaveTransformsManager, Manager)

  /// Remembers a new object from now on, if it has a SaveTransform.
  void RegisterTransform(engine::Object& object) override;

  void Init() override;
  void OnGameplayStarted() override;
};
