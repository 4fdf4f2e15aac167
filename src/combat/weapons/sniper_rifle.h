#pragma once

#include "combat/weapons/weapon_handler.h"
#include "common/core/claims.h"
#include "common/scene/lens.h"

/// A gun with a scope, through which the player can look.
class SniperRifle : public WeaponHandler {
 public:
  float magnified = 50;  // degrees by which the scope narrows the field of view
  DESCRIBE(SniperRifle, WeaponHandler, magnified)

  /// Switches the scope view on or off. It also ends when the rifle is lowered or destroyed.
  void SetScope(bool used);
  bool scope() const override { return bool(zoom_); }

  void OnLowered() override { SetScope(false); }

 private:
  Lens::Change zoom_;
  Common::Claim firstPerson_;  // the scope works only in the first-person view
};
