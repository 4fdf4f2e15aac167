#pragma once

#include "common/core/claims.h"
#include "crafting/blueprints/blueprint_manager.h"
#include "engine/core/template.h"

/// Lets the player build a nearby plan (a placed blueprint). It highlights the next block, and the
/// place button builds that block whatever the player holds. Digging a ghost block offers to delete
/// the plan.
class BlueprintController : public engine::Component {
 public:
  static constexpr float RAYCAST_DISTANCE = 8;  // the player's reach, in cells
  /// The highlight on the next block of a placed blueprint. Its first child is shown while the
  /// place button would build that block.
  std::shared_ptr<engine::Template> highlightBlockTemplate;
  std::shared_ptr<engine::Template> finishedTemplate;  // the effect for a finished building
  DESCRIBE(BlueprintController, engine::Component, highlightBlockTemplate, finishedTemplate)

  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override { Stop(); }

 private:
  struct Aim {
    const PlacedBlueprint::Cell* cell = nullptr;
    /// `reachable`: the place button builds `cell`; `exact`: the crosshair is right on `cell`.
    bool reachable = false, exact = false;
  };
  Aim FindAim(const PlacedBlueprint& plan) const;
  /// Returns the point of the camera's line of sight beside the player's head, since the camera may
  /// be behind the player.
  engine::vec3 Eyes() const;
  void Mark(const Aim& aim);
  /// Redirects the place and dig buttons to a placed blueprint while one of its cells is aimed at.
  void UseHands(const Aim& aim);
  void Stop();

  void OnAdd();
  void TellToGoToArrow();
  /// Shows the player why the place button builds nothing.
  void Tell(const char* key, const char* english);
  void OnDelete();
  void OnFillInstantly();
  void Celebrate(const PlacedBlueprint& building) const;

  engine::Ref<engine::Object> cam_, highlightBlock_;
  Common::Claim fillOffered_;
  Dunmarl::Index target_;
  bool reachable_ = false;
  double nextHintTime_ = 0;
  /// Whether the player has built a plan's block and not turned to something else since. Then the
  /// place button builds all that is in reach.
  bool goesOnBuilding_ = false;
  engine::vec3 builtTowards_{0};  // the view direction of the last press that was for a plan
};
