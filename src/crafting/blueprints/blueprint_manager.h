// Keeps the plans (placed, unfinished blueprints) of the loaded world.
//
//   auto& plans = Manager::Get<BlueprintManager>();
//   if (auto* plan = plans.FindNear(eye)) plans.FillVoxelInPosition(plan->FindNext(eye)->position);
#pragma once

#include "crafting/blueprints/placed_blueprint.h"
#include "engine/core/event.h"
#include "framework/managers/game_callbacks.h"
#include "ports/blueprints.h"
#include "worlds/storage/world_record.h"

/// Keeps the loaded world's plans (placed, unfinished blueprints). The player builds a plan block
/// by block, or pays to have it build itself layer by layer. It stays a plan until its last block
/// is placed, however far away the player goes.
class BlueprintManager : public Common::Managers::Manager,
                         public Common::Managers::IGameCallbacksListener,
                         public Dunmarl::Blueprints {
 public:
  static constexpr const char* BLUEPRINTS_KEY = "blueprints.data";
  /// The rough time that a placed blueprint takes to build itself.
  static constexpr float FILL_SECONDS = 3;
  DESCRIBE(BlueprintManager, Manager)

  /// Adds a newly placed blueprint: clears its site and shows its lowest layer as ghost blocks.
  /// Returns false, and changes nothing, if `data` names an unknown blueprint.
  bool RegisterBlueprint(PlacedBlueprintData data);
  /// Removes the placed blueprint that owns this cell with all that was built of it, and returns
  /// its item to the inventory.
  void DeleteBlueprint(Dunmarl::Index position);

  /// Replaces a placed blueprint's ghost block in this cell with the real one. Returns false if
  /// there is no ghost block or the player stands in the way.
  bool FillVoxelInPosition(Dunmarl::Index position);
  /// Makes a placed blueprint build itself layer by layer, in about FILL_SECONDS. Does nothing if
  /// it is building itself already.
  void InstantFillAllBlueprint(const PlacedBlueprint& plan);

  /// Returns the placed blueprint that has a block for this cell, built or not; null if none has.
  const PlacedBlueprint* FindAt(Dunmarl::Index position) const;
  /// Returns the nearest placed blueprint whose trigger bounds contain the position, or null.
  const PlacedBlueprint* FindNear(engine::vec3 position) const;
  bool IsWithinBlueprintTriggerRange(engine::vec3 position) const { return FindNear(position); }
  const std::vector<std::unique_ptr<PlacedBlueprint>>& placedBlueprints() const { return placed_; }

  /// Raised when the last block of a placed blueprint is built.
  engine::Event<const PlacedBlueprint&> finished;

  std::uint16_t GetRealVoxel(const Dunmarl::Index& cell) const override;
  bool IsBuiltByPlan(const Dunmarl::Index& cell) const override;
  bool IsFloor(const Dunmarl::Index& cell) const override;

  void Init() override;
  void OnGameplayStarted() override;
  void OnGameplayRestarted() override { Forget(); }
  void OnFrame() override;

 private:
  PlacedBlueprint* Owner(Dunmarl::Index position) const;
  void Forget();
  void ClearSite(const PlacedBlueprint& plan) const;
  void ClearBuilding(const PlacedBlueprint& plan) const;
  /// Gives each cell that several placed blueprints need to the newest of them.
  void ResolveOverlaps();
  /// Recounts the built blocks of placed blueprints whose chunks were loaded or unloaded, and
  /// removes the blueprints that turn out to be complete.
  void RecountChangedPlans();
  void Grow(PlacedBlueprint& plan);
  /// Moves the player out of the way of a placed blueprint that is building itself.
  void MakeWay(const PlacedBlueprint& plan) const;
  void Finish(PlacedBlueprint& plan, bool manually);
  std::unique_ptr<PlacedBlueprint> TakeOut(const PlacedBlueprint& plan);
  /// Writes the placed blueprints to the world's saved record; they reach the disk together with
  /// this frame's other changes.
  void Store();
  engine::Routine StoreWithLand();

  /// The world's unfinished blueprints, the newest last.
  std::vector<std::unique_ptr<PlacedBlueprint>> placed_;
  std::vector<PlacedBlueprintData> unreadable_;  // saved plans whose blueprint is missing
  /// Placed blueprints that were just finished. They stay in the saved record until their chunks
  /// are saved, so that a crash in between doesn't lose them.
  std::vector<PlacedBlueprintData> finished_;
  WorldRecord<std::vector<PlacedBlueprintData>> record_{BLUEPRINTS_KEY};
};
