#pragma once

#include "combat/projectile.h"
#include "combat/weapons/weapon.h"
#include "common/scene/lens.h"
#include "engine/graphics/mesh.h"

/// Is drawn while the button is held, and shoots when it is let go: the longer, the farther. Needs
/// children "bow" with a Model, and "Arrow Spot", where the arrow lies.
class BowController : public Weapon {
 public:
  std::uint16_t arrowsVoxelId = 599;  // in the inventory
  std::shared_ptr<engine::Template> arrowTemplate;
  float forceBase = 10;  // units a second that the arrow has without drawing
  struct BowPullState {
    float atTime = 0;                   // seconds of drawing
    std::shared_ptr<engine::Mesh> bow;  // as it looks then
    float pulled = 0;                   // units that the arrow lies farther back
    float additionalForce = 0;
    DESCRIBE(BowPullState, void, atTime, bow, pulled, additionalForce)
  };
  std::vector<BowPullState> pullStates;  // the resting bow first
  DESCRIBE(BowController, Weapon, arrowsVoxelId, arrowTemplate, forceBase, pullStates)
  REQUIRED(arrowTemplate, pullStates)

  void OnPress() override;
  void OnRelease() override;
  void OnLowered() override;
  Supply supply() const override;

  void OnFrame() override;

 private:
  /// None before it is drawn.
  const BowPullState& State() const;
  void Show();
  void Narrow(float seconds);

  engine::Ref<Projectile> arrow_;  // on the string
  float pullTime_ = 0, narrowed_ = 0;
  bool missesArrows_ = false;  // and the player knows it
  Lens::Change zoom_;
};
