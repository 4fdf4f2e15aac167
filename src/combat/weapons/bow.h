#pragma once

#include "combat/projectile.h"
#include "combat/weapons/weapon.h"
#include "common/scene/lens.h"
#include "engine/graphics/mesh.h"

/// A Projectile that is taken from the survival Inventory.
class Arrow : public Projectile {
 public:
  std::uint16_t voxelId = 0;  // its id in the Inventory
  DESCRIBE(Arrow, Projectile, voxelId)
};

/// Is drawn while the button is held, and shoots when it is let go: the longer, the farther. Needs
/// children "bow" with a Model, and "Arrow Spot", where the arrow lies.
class BowController : public Weapon {
 public:
  /// The kinds of arrows in order of preference; each has an Arrow.
  std::vector<std::shared_ptr<engine::Template>> arrowTemplates;
  float forceBase = 10;  // units a second that the arrow has without drawing
  struct BowPullState {
    float atTime = 0;                   // seconds of drawing
    std::shared_ptr<engine::Mesh> bow;  // as it looks then
    float pulled = 0;                   // units that the arrow lies farther back
    float additionalForce = 0;
    DESCRIBE(BowPullState, void, atTime, bow, pulled, additionalForce)
  };
  std::vector<BowPullState> pullStates;  // the resting bow first
  DESCRIBE(BowController, Weapon, arrowTemplates, forceBase, pullStates)
  REQUIRED(arrowTemplates, pullStates)

  void OnPress() override;
  void OnRelease() override;
  void OnLowered() override;
  Supply supply() const override;

  void OnStart() override { SetDefaultArrows(); }
  void OnFrame() override;

 private:
  /// Chooses the first kind of arrow that the player has, or else the first kind.
  void SetDefaultArrows();
  std::uint16_t arrowsVoxelId() const;
  /// None before it is drawn.
  const BowPullState& State() const;
  void Show();
  void Narrow(float seconds);

  std::size_t arrowsIndex_ = 0;  // the kind in use
  engine::Ref<Arrow> arrow_;     // on the string
  float pullTime_ = 0, narrowed_ = 0;
  bool hasToldOfNoArrows_ = false;  // in this press of the button
  Lens::Change zoom_;
};
