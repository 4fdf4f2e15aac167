#pragma once

#include "common/core/claims.h"
#include "crafting/blueprints/blueprint_manager.h"
#include "engine/core/template.h"

/// On the player: near a plan, his hands build it. The next block to place is marked; the building
/// button puts it there, whatever is in the hand. Held on, it does nothing else. Digging a
/// see-through block takes the plan away.
class BlueprintController : public engine::Component {
 public:
  static constexpr float RAYCAST_DISTANCE = 8;  // cells that the hands reach
  /// The mark. Its first child is shown while a press would place that block.
  std::shared_ptr<engine::Template> highlightBlockTemplate;
  std::shared_ptr<engine::Template> finishedTemplate;  // for a building that is whole
  DESCRIBE(BlueprintController, engine::Component, highlightBlockTemplate, finishedTemplate)

  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override { Stop(); }

 private:
  struct Aim {
    const PlacedBlueprint::Cell* cell = nullptr;
    bool reachable = false, exact = false;  // exact: in the middle of the view
  };
  Aim FindAim(const PlacedBlueprint& plan) const;
  /// On the line of sight, beside the player's head: the camera may be behind him.
  engine::vec3 Eyes() const;
  void Mark(const Aim& aim);
  void UseHands(const Aim& aim);
  void Stop();

  void OnAdd();
  void OnDelete();
  void OnFillInstantly();
  void Celebrate(const PlacedBlueprint& building) const;

  engine::Ref<engine::Object> cam_, highlightBlock_;
  Common::Claim fillOffered_;
  Dunmarl::Index target_;
  bool reachable_ = false;
  bool goesOnBuilding_ = false;  // the press that built of a plan still lasts
};
