// The HUD elements for weapons and hits. They poll the player and his weapon, which know nothing of
// the HUD.
#include "combat/weapons/armed_player.h"
#include "combat/weapons/grenade.h"
#include "combat/weapons/point_to.h"
#include "combat/weapons/sniper_rifle.h"
#include "combat/weapons/tank_cannon.h"
#include "common/scene/camera_handle.h"
#include "engine/canvas/area.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/core/clock.h"
#include "player/player.h"

namespace {
using engine::vec2, engine::vec3;

Weapon* Held() {
  const ArmedPlayer* player = ArmedPlayer::get();
  return player ? player->weapon() : nullptr;
}

/// The weapon in place of the block in the hand, with what is left to shoot. A press takes the next
/// one.
class WeaponSlot : public States::ActionButton {
 public:
  engine::Ref<engine::Image> picture, loading;
  engine::Ref<engine::Text> count;
  engine::Ref<engine::Object> key;
  DESCRIBE(WeaponSlot, ActionButton, picture, loading, count, key)
  REQUIRED(picture, loading, count, key)

  bool Wanted() const override { return Held(); }
  void OnClick() override { ArmedPlayer::get()->SwitchToNextWeapon(); }
  void OnGui() override {
    const Weapon* weapon = Held();
    if (!weapon) return;
    const auto [left, most, ready] = weapon->supply();
    picture->sprite = weapon->sprite;
    loading->fillAmount = 1 - ready;
    count->text = std::to_string(left);
    count->color = left > 0 ? engine::Color() : engine::Color{1, 0.45f, 0.4f, 1};
    key->SetActive(ArmedPlayer::get()->HasMoreThan1Weapons());
  }
};
REGISTER_COMPONENT(WeaponSlot)

class PreviousWeaponButton : public States::ActionButton {
 public:
  DESCRIBE(PreviousWeaponButton, ActionButton)

  bool Wanted() const override { return Held() && ArmedPlayer::get()->HasMoreThan1Weapons(); }
  void OnClick() override { ArmedPlayer::get()->SwitchToPreviousWeapon(); }
};
REGISTER_COMPONENT(PreviousWeaponButton)

/// Shows the held weapon's own crosshair, if it has one, and hides the usual one meanwhile.
class WeaponCrosshair : public States::HudElement {
 public:
  DESCRIBE(WeaponCrosshair, HudElement)

  bool Wanted() const override { return Held() && Held()->crosshair; }
  void OnEnabled() override {
    if (const engine::Object* usual = Owner().Parent()->Find("crosshair"))
      hidesUsual_ = Common::Claim(usual->Get<HudElement>()->hidden);
  }
  void OnDisabled() override { hidesUsual_.Release(); }
  void OnGui() override {
    if (!Wanted()) return;
    Owner().Get<engine::Image>()->sprite = Held()->crosshair;
    Owner().Get<engine::Area>()->size = Held()->crosshair->Size();
  }

 private:
  Common::Claim hidesUsual_;
};
REGISTER_COMPONENT(WeaponCrosshair)

/// On the button that a finger shoots with: shows the weapon, and covers it the more, the less is
/// left in it.
class AttackButtonLook : public engine::Component {
 public:
  engine::Ref<engine::Image> icon, spent;
  DESCRIBE(AttackButtonLook, engine::Component, icon, spent)
  REQUIRED(icon, spent)

  void OnCreated() override { usual_ = icon->sprite; }
  void OnGui() override {
    const Weapon* weapon = Held();
    icon->sprite =
        weapon && weapon->sprite && weapon->setSpriteOnAttackButton ? weapon->sprite : usual_;
    const auto [left, most, ready] = weapon ? weapon->supply() : Weapon::Supply();
    spent->fillAmount = ready < 1            ? 1 - ready
                        : weapon && most > 0 ? 1 - float(left) / float(most)
                                             : 0;
    spent->color.a = ready < 1 ? 0.8f : 0.4f;
  }

 private:
  std::shared_ptr<engine::Sprite> usual_;
};
REGISTER_COMPONENT(AttackButtonLook)

/// A ring around the place where the weapon finds its targets by itself. It turns red as soon as a
/// shot would hit somebody.
class AimCircle : public States::HudElement {
 public:
  DESCRIBE(AimCircle, HudElement)

  bool Wanted() const override { return Held() && Held()->AimRange() > 0; }
  void OnGui() override {
    const Weapon* weapon = Held();
    const auto* screen = Owner().Parent()->Get<engine::Area>();
    if (!weapon || !screen) return;
    Owner().Get<engine::Area>()->size = vec2(2 * weapon->AimRange() * screen->Size().y);
    Look(engine::As<WeaponHandler>(weapon));
  }

 private:
  void Look(const WeaponHandler* gun) {
    constexpr double Interval = 0.1;
    const double now = engine::Clock::Time();
    if (now < looksAgain_) return;
    looksAgain_ = now + Interval;
    const auto found = gun ? gun->FindTargets(Aim::OfPlayer()) : Crosshair::Found();
    Owner().Get<engine::Image>()->color = !found.hit.empty() ? engine::Color{1, 0.35f, 0.3f, 0.95f}
                                          : found.outOfRange ? engine::Color{1, 0.75f, 0.3f, 0.8f}
                                                             : engine::Color{1, 1, 1, 0.45f};
  }
  double looksAgain_ = 0;
};
REGISTER_COMPONENT(AimCircle)

/// The hint after a shot at a target that is out of range.
class OutOfRange : public States::HudElement {
 public:
  static constexpr float Seen = 0.3f, Fades = 0.2f;  // seconds
  DESCRIBE(OutOfRange, HudElement)

  bool Wanted() const override { return Since() < Seen + Fades; }
  void OnGui() override {
    Owner().Get<engine::Text>()->color.a = 0.8f * (1 - engine::Clamp01((Since() - Seen) / Fades));
  }

 private:
  static float Since() {
    const auto* gun = engine::As<WeaponHandler>(Held());
    return gun ? gun->sinceOutOfRange() : INFINITY;
  }
};
REGISTER_COMPONENT(OutOfRange)

/// Where the barrel points, which follows the eyes more slowly than they move.
class BarrelMark : public States::HudElement {
 public:
  DESCRIBE(BarrelMark, HudElement)

  bool Wanted() const override { return engine::As<TankCannon>(Held()); }
  void OnGui() override {
    const auto* cannon = engine::As<TankCannon>(Held());
    const engine::Camera* camera = CameraHandle::Main();
    const auto* screen = Owner().Parent()->Get<engine::Area>();
    if (!cannon || !camera || !screen) return;
    const vec3 pixel = camera->ToScreen(cannon->AimsAt());
    const bool ahead = pixel.z > 0, ready = cannon->supply().ready >= 1;
    if (ahead) Owner().Get<engine::Area>()->position = screen->FromScreen(vec2(pixel));
    Owner().Get<engine::Image>()->color = {1, 1, 1, !ahead ? 0 : ready ? 0.95f : 0.4f};
  }
};
REGISTER_COMPONENT(BarrelMark)

SniperRifle* Scoped() { return engine::As<SniperRifle>(Held()); }

/// Held down, it lets the player look through the scope.
class ScopeButton : public States::HudElement {
 public:
  DESCRIBE(ScopeButton, HudElement)

  bool Wanted() const override { return Scoped(); }
  void OnGui() override {
    if (SniperRifle* rifle = Scoped())
      rifle->SetScope(Owner().Get<GameUI::SimpleRepeatButton>()->pressed());
  }
};
REGISTER_COMPONENT(ScopeButton)

/// The dark frame around the scope's view.
class ScopeFrame : public States::HudElement {
 public:
  DESCRIBE(ScopeFrame, HudElement)
  bool Wanted() const override { return Scoped() && Scoped()->scope(); }
};
REGISTER_COMPONENT(ScopeFrame)

/// Shows the direction that the last hit came from.
class HitOverlay : public States::HudElement {
 public:
  static constexpr float Seen = 0.7f;  // seconds
  DESCRIBE(HitOverlay, HudElement)

  bool Wanted() const override {
    return ArmedPlayer::get() && ArmedPlayer::get()->sinceHit() < Seen;
  }
  void OnGui() override {
    const ArmedPlayer* player = ArmedPlayer::get();
    if (!player) return;
    PointTo(Owner(), player->attackedFrom(), 190);
    Owner().Get<engine::Image>()->color.a = 0.9f * engine::Clamp01(1 - player->sinceHit() / Seen);
  }
};
REGISTER_COMPONENT(HitOverlay)

/// Where a grenade lies that will hurt the player. It blinks faster and faster.
class GrenadeIndicatorController : public States::HudElement {
 public:
  DESCRIBE(GrenadeIndicatorController, HudElement)

  bool Wanted() const override { return Nearest(); }
  void OnGui() override {
    const Grenade* grenade = Nearest();
    if (!grenade) return;
    PointTo(Owner(), grenade->Owner().Position() - Player::get()->Feet(), 130);
    const float p = grenade->progress();
    Owner().Get<engine::Image>()->color.a = 0.6f + 0.4f * std::cos(p * (10 + 40 * p));
  }

 private:
  static const Grenade* Nearest() {
    const Player* player = Player::get();
    const Grenade* nearest = nullptr;
    float way = INFINITY;
    if (!player || !ArmedPlayer::get()) return nullptr;
    for (const auto* grenade : engine::FindAll<Grenade>()) {
      const float away = glm::distance(grenade->Owner().Position(), player->Feet());
      if (!grenade->isFriendly && grenade->isFlying() && away < grenade->explosion.radius &&
          away < way)
        nearest = grenade, way = away;
    }
    return nearest;
  }
};
REGISTER_COMPONENT(GrenadeIndicatorController)
}  // namespace
