#pragma once

#include "combat/projectile.h"
#include "combat/weapons/weapon.h"
#include "common/core/claims.h"
#include "common/scene/lens.h"
#include "engine/graphics/mesh.h"

/// A Projectile that is taken from the survival Inventory.
class Arrow : public Projectile {
 public:
  std::uint16_t voxelId = 0;  // the block id under which the Inventory counts this arrow
  DESCRIBE(Arrow, Projectile, voxelId)
};

/// The bow. Holding the attack button draws it and releasing shoots; a longer draw shoots farther.
/// Needs the children "bow", with a Model, and "Arrow Spot", where the arrow lies.
class BowController : public Weapon {
 public:
  /// The kinds of arrows in order of preference; each has an Arrow.
  std::vector<std::shared_ptr<engine::Template>> arrowTemplates;
  /// The arrow's base speed in units per second; each stage adds its additionalForce.
  float forceBase = 10;
  struct BowPullState {
    float atTime = 0;  // the seconds of drawing the bow after which this stage begins
    std::shared_ptr<engine::Mesh> bow;  // the bow's mesh in this stage
    float pulled = 0;                   // how far the arrow is pulled back, in units
    float additionalForce = 0;
    DESCRIBE(BowPullState, void, atTime, bow, pulled, additionalForce)
  };
  std::vector<BowPullState> pullStates;  // the stages of the draw, the resting bow first
  DESCRIBE(BowController, Weapon, arrowTemplates, forceBase, pullStates)
  REQUIRED(arrowTemplates, pullStates)

  void OnPress() override;
  void OnRelease() override;
  void OnLowered() override;
  Ammo ammo() const override;

  void OnStart() override { SetDefaultArrows(); }
  void OnFrame() override;

 private:
  /// Chooses the first kind of arrow that the player has, or else the first kind.
  void SetDefaultArrows();
  /// The current stage of the draw; the first one while the bow isn't drawn.
  const BowPullState& State() const;
  void Show();
  void UpdateZoom(float seconds);

  std::size_t arrowsIndex_ = 0;    // the index in arrowTemplates of the kind in use
  engine::Ref<Arrow> arrow_;       // the nocked arrow; null while the bow isn't drawn
  Common::Claim nocked_;           // claims Inventory::nocked while there is an arrow_
  float pullTime_ = 0;             // seconds since the arrow was nocked
  float narrowedBy_ = 0;           // degrees taken from the camera's field of view
  bool hasShownNoArrows_ = false;  // the "no arrows" toast was shown in this press of the button
  Lens::Change zoom_;
};
