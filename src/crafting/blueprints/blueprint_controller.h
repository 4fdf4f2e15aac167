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
    std::optional<Dunmarl::Index> cell = {};  // the block of a plan to build next
    bool reachable = false;                   // the place button builds `cell`
    bool exact = false;                       // the crosshair is right on `cell`
    /// The player aims at something else, but hasn't stopped building. So the place button doesn't
    /// place the block in his hand, which would end up in the house.
    bool goesOn = false;
  };
  Aim FindAim(const PlacedBlueprint& plan) const;
  /// Forgets the direction in which the player has built once he turns to something else.
  void NoticeTurn();
  /// Whether a player who doesn't aim at the plan still wants to build it, because he holds the
  /// button on or has just built and not turned since.
  bool GoesOnBuilding(bool aimsBeside) const;
  /// Returns the point of the camera's line of sight beside the player's head, since the camera may
  /// be behind the player.
  engine::vec3 Eyes() const;
  void Mark();
  /// Redirects the place and dig buttons to a placed blueprint while one of its cells is aimed at.
  void UseHands();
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
  Aim aim_;
  double nextHintTime_ = 0;
  bool heldOn_ = false;  // the place button has been held since it built a plan's block
  /// The game time and the view direction when the player last aimed at a plan, or held the button
  /// on, and built. The direction is zero once he has turned to something else.
  double builtTime_ = 0;
  engine::vec3 builtTowards_{0};
};
