// The plans of the world that the player is in, and what can be done to them.
//
//   auto& plans = Manager::Get<BlueprintManager>();
//   if (auto* plan = plans.FindNear(eye)) plans.FillVoxelInPosition(plan->FindNext(eye)->place);
#pragma once

#include "crafting/blueprints/placed_blueprint.h"
#include "engine/core/event.h"
#include "framework/managers/game_callbacks.h"
#include "ports/blueprints.h"
#include "worlds/storage/world_record.h"

/// A plan becomes a building block by block, by the player's hand, or layer by layer all by itself.
/// It is one until the last block is in its place, wherever the player goes meanwhile.
class BlueprintManager : public Common::Managers::Manager,
                         public Common::Managers::IGameCallbacksListener,
                         public Dunmarl::Blueprints {
 public:
  static constexpr const char* BLUEPRINTS_KEY = "blueprints.data";
  static constexpr float FILL_SECONDS = 3;  // that a plan takes to build itself
  DESCRIBE(BlueprintManager, Manager)

  /// A plan that was placed just now: makes room for it, and shows its lowest layer. False, and
  /// nothing happens, if there is no such blueprint.
  bool RegisterBlueprint(PlacedBlueprintData data);
  /// The player gets it back, and the land loses what was built of it.
  void DeleteBlueprint(Dunmarl::Index place);

  /// Builds what is missing in a cell. False if nothing is, or if somebody stands there.
  bool FillVoxelInPosition(Dunmarl::Index place);
  /// Lets a plan build itself. Does nothing if it does already.
  void InstantFillAllBlueprint(const PlacedBlueprint& plan);

  /// The one that a cell belongs to. None if it belongs to none.
  const PlacedBlueprint* FindAt(Dunmarl::Index place) const;
  /// The nearest one that is offered to somebody there.
  const PlacedBlueprint* FindNear(engine::vec3 position) const;
  bool IsWithinBlueprintTriggerRange(engine::vec3 position) const { return FindNear(position); }
  const std::vector<std::unique_ptr<PlacedBlueprint>>& placedBlueprints() const { return placed_; }

  /// The last block is in its place.
  engine::Event<const PlacedBlueprint&> finished;

  std::uint16_t GetRealVoxel(const Dunmarl::Index& cell) const override;
  bool IsBuiltByPlan(const Dunmarl::Index& cell) const override;
  bool IsFloor(const Dunmarl::Index& cell) const override;

  void Init() override;
  void OnGameplayStarted() override;
  void OnGameplayRestarted() override { Forget(); }
  void OnFrame() override;

 private:
  PlacedBlueprint* Owner(Dunmarl::Index place) const;
  void Forget();
  void ClearSite(const PlacedBlueprint& plan) const;
  void ClearBuilding(const PlacedBlueprint& plan) const;
  void Settle();
  void LookAtLand();
  void Grow(PlacedBlueprint& plan);
  void MakeWay(const PlacedBlueprint& plan) const;
  void Finish(PlacedBlueprint& plan, bool manually);
  std::unique_ptr<PlacedBlueprint> TakeOut(const PlacedBlueprint& plan);
  /// Together with all else that is set in this frame.
  void Store();
  engine::Routine StoreWithLand();

  std::vector<std::unique_ptr<PlacedBlueprint>> placed_;  // the newest last
  std::vector<PlacedBlueprintData> kept_;  // those whose blueprint this game doesn't have
  /// Buildings that are whole, until the land with them is stored: a game that is killed before
  /// finds them as they were.
  std::vector<PlacedBlueprintData> finished_;
  WorldRecord<std::vector<PlacedBlueprintData>> record_{BLUEPRINTS_KEY};
};
