// The HUD elements for weapons and hits. They poll the player and his weapon, which know nothing of
// the HUD.
#include "combat/weapons/armed_player.h"
#include "combat/weapons/bow.h"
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

/// Shows the held weapon and its ammo in the place of the held block. A press switches to the next
/// weapon.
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
    const auto [left, max, ready] = weapon->ammo();
    picture->sprite = weapon->sprite;
    loading->fillAmount = 1 - ready;
    count->text = std::to_string(left);
    count->color = left > 0 ? engine::Color() : engine::Color{1, 0.45f, 0.4f, 1};
    // The HUD shows the number of arrows in another place, even while another weapon is held.
    const auto* view = States::GameplayStateConnector::Current();
    count->Owner().SetActive(!(engine::As<BowController>(weapon) && view && view->arrows));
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

/// Draws the weapon on the touch screen's attack button. A shade covers the fraction of the ammo
/// that is spent, or of the reload that is left.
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
    const auto [left, max, ready] = weapon ? weapon->ammo() : Weapon::Ammo();
    spent->fillAmount = ready < 1           ? 1 - ready
                        : weapon && max > 0 ? 1 - float(left) / float(max)
                                            : 0;
    spent->color.a = ready < 1 ? 0.8f : 0.4f;
  }

 private:
  std::shared_ptr<engine::Sprite> usual_;
};
REGISTER_COMPONENT(AttackButtonLook)

/// The ring within which the aim assist finds targets. It is red while a shot would hit an enemy,
/// and orange while all are out of range.
class AimCircle : public States::HudElement {
 public:
  DESCRIBE(AimCircle, HudElement)

  bool Wanted() const override { return Held() && Held()->AimRange() > 0; }
  void OnGui() override {
    const Weapon* weapon = Held();
    const auto* screen = Owner().Parent()->Get<engine::Area>();
    if (!weapon || !screen) return;
    Owner().Get<engine::Area>()->size = vec2(2 * weapon->AimRange() * screen->Size().y);
    UpdateColor(engine::As<WeaponHandler>(weapon));
  }

 private:
  void UpdateColor(const WeaponHandler* gun) {
    constexpr double Interval = 0.1;  // seconds between two updates of the ring's colour
    const double now = engine::Clock::Time();
    if (now < nextUpdate_) return;
    nextUpdate_ = now + Interval;
    const auto found = gun ? gun->FindTargets(Aim::OfPlayer()) : Crosshair::Found();
    Owner().Get<engine::Image>()->color = !found.hit.empty() ? engine::Color{1, 0.35f, 0.3f, 0.95f}
                                          : found.outOfRange ? engine::Color{1, 0.75f, 0.3f, 0.8f}
                                                             : engine::Color{1, 1, 1, 0.45f};
  }
  double nextUpdate_ = 0;
};
REGISTER_COMPONENT(AimCircle)

/// The hint after a shot at a target that is out of range.
class OutOfRange : public States::HudElement {
 public:
  static constexpr float ShowTime = 0.3f, FadeTime = 0.2f;  // seconds
  DESCRIBE(OutOfRange, HudElement)

  bool Wanted() const override { return Since() < ShowTime + FadeTime; }
  void OnGui() override {
    Owner().Get<engine::Text>()->color.a =
        0.8f * (1 - engine::Clamp01((Since() - ShowTime) / FadeTime));
  }

 private:
  static float Since() {
    const auto* gun = engine::As<WeaponHandler>(Held());
    return gun ? gun->sinceOutOfRange() : INFINITY;
  }
};
REGISTER_COMPONENT(OutOfRange)

/// Marks where the barrel of a cannon points. The barrel turns more slowly than the view.
class BarrelMark : public States::HudElement {
 public:
  DESCRIBE(BarrelMark, HudElement)

  bool Wanted() const override { return engine::As<TankCannon>(Held()); }
  void OnGui() override {
    const auto* cannon = engine::As<TankCannon>(Held());
    const engine::Camera* camera = CameraHandle::Main();
    const auto* screen = Owner().Parent()->Get<engine::Area>();
    if (!cannon || !camera || !screen) return;
    const vec3 pixel = camera->ToScreen(cannon->BarrelTarget());
    const bool isInFront = pixel.z > 0, isReady = cannon->ammo().ready >= 1;
    if (isInFront) Owner().Get<engine::Area>()->position = screen->FromScreen(vec2(pixel));
    Owner().Get<engine::Image>()->color = {1, 1, 1, !isInFront ? 0 : isReady ? 0.95f : 0.4f};
  }
};
REGISTER_COMPONENT(BarrelMark)

SniperRifle* Scoped() { return engine::As<SniperRifle>(Held()); }

/// The button that shows the view through the scope while it is held.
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
  static constexpr float FadeTime = 0.7f;  // seconds
  DESCRIBE(HitOverlay, HudElement)

  bool Wanted() const override {
    return ArmedPlayer::get() && ArmedPlayer::get()->sinceHit() < FadeTime;
  }
  void OnGui() override {
    const ArmedPlayer* player = ArmedPlayer::get();
    if (!player) return;
    PointTo(Owner(), player->attackedFrom(), 190);
    Owner().Get<engine::Image>()->color.a =
        0.9f * engine::Clamp01(1 - player->sinceHit() / FadeTime);
  }
};
REGISTER_COMPONENT(HitOverlay)

/// An arrow that points to the nearest grenade that will hurt the player. It blinks faster and
/// faster.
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
    float nearestDistance = INFINITY;
    if (!player || !ArmedPlayer::get()) return nullptr;
    for (const auto* grenade : engine::FindAll<Grenade>()) {
      const float distance = glm::distance(grenade->Owner().Position(), player->Feet());
      if (!grenade->isFriendly && grenade->isFlying() && distance < grenade->explosion.radius &&
          distance < nearestDistance)
        nearest = grenade, nearestDistance = distance;
    }
    return nearest;
  }
};
REGISTER_COMPONENT(GrenadeIndicatorController)
}  // namespace
