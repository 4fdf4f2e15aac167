#pragma once

#include "combat/weapons/weapon_handler.h"
#include "common/core/claims.h"
#include "common/scene/lens.h"

/// A gun with a scope, through which the player can look.
class SniperRifle : public WeaponHandler {
 public:
  float magnified = 50;  // degrees that the view is narrower then
  DESCRIBE(SniperRifle, WeaponHandler, magnified)

  /// He looks through it, or no longer. It ends with this rifle.
  void SetScope(bool used);
  bool scope() const override { return bool(zoom_); }

  void OnLowered() override { SetScope(false); }

 private:
  Lens::Change zoom_;
  Common::Claim eyes_;
};
