#include "combat/weapons/weapon.h"
#include "engine/core/clock.h"
#include "framework/audio/mixers_manager.h"

namespace {
/// A mounted weapon that only makes a sound, at most once per cooldown.
class HeliWeapon : public Weapon {
 public:
  float cooldown = 0;  // seconds until the sound can be played again
  std::shared_ptr<engine::Sound> audioClip;
  DESCRIBE(HeliWeapon, Weapon, cooldown, audioClip)

  void OnPress() override {
    if (engine::Clock::Time() < readyAt_) return;
    readyAt_ = engine::Clock::Time() + cooldown;
    if (audioClip) Gameplay::Audio::MixersManager::Play(audioClip);
  }
  Ammo ammo() const override {
    const float left = float(readyAt_ - engine::Clock::Time());
    return {.ready = left > 0 ? 1 - left / cooldown : 1};
  }

 private:
  double readyAt_ = 0;
};
REGISTER_COMPONENT(HeliWeapon)
}  // namespace
