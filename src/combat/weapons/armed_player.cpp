/*
 * Keeps the player's weapon, health and vest in step with the game. A weapon comes into use
 * through Equip and leaves it through Lower, which also restores the hands and the buttons that
 * the weapon took over. Hand-held weapons are created under `handle` for each use and destroyed
 * afterwards, while a vehicle's weapons are borrowed and left in place. Each frame saves changed
 * health and armour, handles death, and passes the attack button to the weapon; the late frame
 * then places a held weapon before the camera or at the body.
 */
#include "combat/weapons/armed_player.h"

#include "combat/weapons/hit_shake_effect.h"
#include "combat/weapons/weapon_handler.h"
#include "engine/core/clock.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "framework/audio/mixers_manager.h"
#include "player/inventory/player_data.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "ports/crafting.h"
#include "ports/survival.h"
#include "screens/play/play.h"

REGISTER_COMPONENT(ArmedPlayer)

using engine::vec3;
using States::GameplayStateConnector;
using namespace Gameplay::Audio;

namespace {
constexpr auto HealthKey = "player.health";
engine::Ref<ArmedPlayer> fighter;
}  // namespace

ArmedPlayer* ArmedPlayer::get() { return fighter; }

void ArmedPlayer::OnCreated() {
  fighter = this;
  // Adds Health if it is missing, as other methods here use it without checking for null.
  auto& health = Owner().GetOrAdd<Health>();
  health.onHitAction.Add(*this, [this](vec3 direction) { OnHitEffects(direction); });
}

void ArmedPlayer::OnHitEffects(vec3 direction) {
  if (!States::IsPlaying()) return;
  if (direction != vec3(0)) {  // hunger has no direction
    // Reversed and flattened, so that it points to the attacker: a hit along (3, 1, 4) gives
    // (-0.6, 0, -0.8).
    attackedFrom_ = engine::Normalized({-direction.x, 0, -direction.z});
    sinceHit_ = 0;
  }
  MixersManager::Play(GameSound::ZOMBIE_HIT);
  if (auto* shake = Owner().GetInChildren<HitShakeEffect>()) shake->StartShake();
}

void ArmedPlayer::OnStart() {
  // A stored 0 means either no record or a player who died, so the Health component then keeps its
  // initial points.
  if (const float hp = WorldPlayerPrefs::get().GetFloat(HealthKey, 0); hp > 0)
    Owner().Get<Health>()->SetHp(hp);
  Wear(*storedVest_);  // must follow SetHp, or the vest would absorb the missing hit points
}

ArmedPlayer::Vest ArmedPlayer::vest() const {
  const auto* armor = Owner().Get<Armor>();
  return armor ? Vest{armor->value, armor->maxValue} : Vest{};
}

void ArmedPlayer::Wear(const Vest& vest) {
  if (vest.armor <= 0) return engine::Destroy(Owner().Get<Armor>());
  auto& armor = Owner().GetOrAdd<Armor>();
  armor.Init(vest.maxArmor);
  // Set after Init, so that a worn vest keeps its remaining armour whatever Init does to the
  // value.
  armor.value = vest.armor;
}

// The weapons that the player owns

int ArmedPlayer::WeaponCount() const { return int(isDriving_ ? mounted_.size() : weapons.size()); }

// `index` must be below WeaponCount(), and refers to the vehicle's weapons while driving. A
// mounted weapon only has to exist still; a hand-held one must be unlocked from the start, or its
// recipe must have been crafted at least once.
bool ArmedPlayer::CanEquipWeapon(int index) const {
  if (isDriving_) return mounted_[index] != nullptr;
  const auto* weapon = weapons[index]->Get<Weapon>();
  // The pointer becomes the result: false for a template without a Weapon, true for an unlocked
  // one.
  if (!weapon || weapon->isUnlockedAtStart) return weapon;
  const Craftable* recipe = CraftingCatalogue::get().GetWeaponById(weapon->id);
  return recipe && PlayerData::get().playerItems.GetCraftableCount(recipe->id) > 0;
}

// Returns the Weapon of the template, not the instance in the player's hand, so its state doesn't
// change with use.
const Weapon* ArmedPlayer::GetWeapon(int weaponId) const {
  for (const auto& prototype : weapons)
    if (const auto* weapon = prototype->Get<Weapon>(); weapon && weapon->id == weaponId)
      return weapon;
  return nullptr;
}

bool ArmedPlayer::HasMoreThan1Weapons() const {
  int usable = 0;
  for (int index = 0; index < WeaponCount(); ++index) usable += CanEquipWeapon(index);
  return usable > 1;
}

// The weapon in the hand

void ArmedPlayer::EquipDefaultWeapon() {
  // PutAway keeps currentWeapon_, so the last weapon returns after a Disarm. The bounds check also
  // covers an empty list.
  if (currentWeapon_ < WeaponCount() && CanEquipWeapon(currentWeapon_))
    return Equip(currentWeapon_);
  for (int index = 0; index < WeaponCount(); ++index)
    if (CanEquipWeapon(index)) return Equip(index);
}

// Searches the hand-held list, hence the exit while driving. It doesn't ask CanEquipWeapon, and an
// unknown id leaves the present weapon in use.
void ArmedPlayer::EquipWeaponWithId(int weaponId) {
  if (isDriving_) return;
  for (int index = 0; index < WeaponCount(); ++index)
    if (const auto* weapon = weapons[index]->Get<Weapon>(); weapon && weapon->id == weaponId)
      return Equip(index);
}

void ArmedPlayer::Switch(int step) {
  const int count = WeaponCount();
  for (int i = 1; i < count; ++i) {
    // Adding i * count keeps the dividend from going negative, as % would then give a negative
    // index. With 3 weapons, the first in use and step -1, the loop tries (0 - 1 + 3) % 3 = 2 and
    // then (0 - 2 + 6) % 3 = 1. It ends before it returns to the present weapon.
    const int index = (currentWeapon_ + i * step + i * count) % count;
    if (CanEquipWeapon(index)) return Equip(index);
  }
}

void ArmedPlayer::Equip(int index) {
  // Must come first: it needs the old weapon_ to save its bullets, and destroys the old instance.
  Lower();
  currentWeapon_ = index;
  drawn_ = 0;
  weapon_ = isDriving_ ? mounted_[index].Get()
                       : engine::Instantiate(*weapons[index], handle).Get<Weapon>();
  auto* gun = engine::As<WeaponHandler>(weapon_.Get());
  // A new instance doesn't know how many bullets were left, so the count that Lower saved is
  // restored. Mounted guns aren't recreated and need no restoring.
  if (const auto left = magazines_.find(weapon_->id);
      gun && !isDriving_ && left != magazines_.end())
    gun->SetBullets(left->second);
  if (PlayerGraphic* body = Player::Figure(); body && weapon_->hidePlayerHands) body->HideHands();
  MixersManager::Play(GameSound::BOW_ARM);
}

void ArmedPlayer::Disarm() {
  if (weapon_) MixersManager::Play(GameSound::BOW_DISARM);
  PutAway();
}

void ArmedPlayer::PutAway() {
  // Must precede the clearing, because Lower itself adds the present weapon to magazines_.
  Lower();
  magazines_.clear();  // all guns are loaded when they are drawn again
}

void ArmedPlayer::Lower() {
  if (!weapon_) return;
  // Called while the weapon still exists, so that it can clean up; the bow removes its nocked
  // arrow here.
  weapon_->OnLowered();
  if (PlayerGraphic* body = Player::Figure(); body && weapon_->hidePlayerHands) body->ShowHands();
  // The parent tells a hand-held weapon from a mounted one, which belongs to the vehicle and must
  // survive.
  if (weapon_->Owner().Parent() == handle) {
    magazines_[weapon_->id] = weapon_->ammo().left;
    engine::Destroy(&weapon_->Owner());
  }
  weapon_ = nullptr;
  GiveBackButtons();
  PlayerGraphic* body = Player::Figure();
  if (auto* motion = body ? body->animator() : nullptr) motion->SetBool("holding", false);
}

void ArmedPlayer::OnVehicleEnter(const std::vector<Weapon*>& mounted) {
  // Puts away the hand-held weapon before the lists are exchanged. currentWeapon_ then restarts at
  // 0, since an index into one list means nothing in the other.
  PutAway();
  mounted_.assign(mounted.begin(), mounted.end());
  isDriving_ = true;
  currentWeapon_ = 0;
  Owner().Get<Health>()->invulnerability = !mounted.empty();
  if (!mounted.empty()) EquipDefaultWeapon();
}

void ArmedPlayer::OnVehicleExit() {
  PutAway();
  mounted_.clear();
  isDriving_ = false;
  currentWeapon_ = 0;
  Owner().Get<Health>()->invulnerability = false;
  if (Survival::get().nightActivated()) EquipDefaultWeapon();
}

// Each frame

void ArmedPlayer::OnFrame() {
  sinceHit_ += engine::Clock::Delta();
  if (const Vest now = vest(); now != *storedVest_) storedVest_.Save(now);
  // The default of -1 differs from any real health, so the first frame writes a record; later ones
  // write only on a change.
  if (const float hp = Owner().Get<Health>()->hp();
      WorldPlayerPrefs::get().GetFloat(HealthKey, -1) != hp)
    WorldPlayerPrefs::get().SetFloat(HealthKey, hp);
  if (!States::IsPlaying()) {
    // The weapon stays equipped while the game isn't playing, but lets go of what it was doing,
    // such as a half-drawn bow.
    if (weapon_) weapon_->OnLowered();
    return;
  }
  if (auto& health = *Owner().Get<Health>(); health.IsDead()) {
    // Reported before the health is refilled, so the handler still finds the player dead.
    Survival::get().OnPlayerDied();
    health.SetHp(health.maxHp);
  }
  if (weapon_)
    UseButtons();
  else
    GiveBackButtons();  // the weapon may have been destroyed with its vehicle
}

// May run every frame while the player is unarmed, so it must stay harmless when nothing is held.
void ArmedPlayer::GiveBackButtons() {
  hiddenTools_.clear();
  attackOffered_.Release();
}

void ArmedPlayer::UseButtons() {
  using enum GameplayActionButton;
  auto* view = GameplayStateConnector::Current();
  if (!view) return;
  // The claim doubles as a flag: the tools are hidden once when the weapon takes the buttons, not
  // every frame.
  if (!attackOffered_) {
    hiddenTools_ = view->SetButtonVisibility({DIG_BUTTON, ADD_BUTTON, ROTATE_BUTTON}, false);
    if (auto* block = view->Owner().Find("blocksButton"))
      if (auto* slot = block->Get<States::HudElement>()) hiddenTools_.emplace_back(slot->hidden);
    attackOffered_ = Common::Claim(view->Get(ATTACK_BUTTON).offered);
  }
  if (const float notches = engine::Input::Wheel().y; notches != 0) {
    notches > 0 ? SwitchToPreviousWeapon() : SwitchToNextWeapon();
    if (!weapon_) return;
  }
  // These are calls for each frame, not for each change of the button. A weapon must therefore
  // accept repeated OnPress while the button is held and repeated OnRelease while it is up.
  if (view->attackButton->pressed())
    weapon_->OnPress();
  else
    weapon_->OnRelease();
}

void ArmedPlayer::OnLateFrame() {
  // Mounted weapons are left where the vehicle carries them.
  if (weapon_ && weapon_->Owner().Parent() == handle) PlaceInHand();
}

/// Puts the weapon into the hands of the visible body, or in the first-person view before the
/// camera, where it sways along. It always points in the player's view direction.
void ArmedPlayer::PlaceInHand() {
  constexpr vec3 FromCamera{0.26f, -0.27f, 0.66f}, FromChest{0.3f, 0.12f, 0.04f};
  constexpr float LoweredBy = 0.5f, DrawTime = 0.2f;  // units; seconds
  engine::Object* eyes = Owner().Find("Main Camera");
  engine::Camera* camera = eyes ? eyes->GetInChildren<engine::Camera>() : nullptr;
  if (!camera) return;
  PlayerGraphic* body = Player::Figure();
  // Without a visible body that has a holding pivot, the weapon is placed as in first person.
  const bool firstPerson = !body || !body->Owner().Active() || !body->holdingPivot;
  if (!firstPerson)
    if (auto* motion = body->animator()) motion->SetBool("holding", true);
  ShowSleeves(firstPerson);

  // Drawing takes DrawTime: a frame of 0.05 s adds 0.25, so four such frames finish it.
  drawn_ = std::min(drawn_ + engine::Clock::Delta() / DrawTime, 1.0f);
  // 1 is fully lowered and 0 is at rest. The sine is 0 when `ready` is 0 or 1 and peaks halfway,
  // so a drawn weapon dips to 0.4 and returns: 0.2 units down, tilted by 12 degrees.
  const float lowered = 1 - drawn_ + 0.4f * std::sin(weapon_->ammo().ready * 3.14159f);
  engine::Object& view = firstPerson ? camera->Owner() : *eyes;
  const vec3 hand = firstPerson ? view.ToWorld(FromCamera) : body->holdingPivot->ToWorld(FromChest);
  // The parent must be set before the local scale and angles, which are relative to it.
  handle->SetParent(&view);
  weapon_->Owner().SetLocalPosition(-engine::Up * (weapon_->scope() ? 9.0f : 0.0f));
  // The kick moves the weapon back towards the player and tilts it against the lowering: a kick of
  // 0.1 gives 0.1 units and 6 degrees.
  handle->SetPosition(hand - view.Up() * (LoweredBy * lowered) - view.Forward() * weapon_->kick());
  handle->SetLocalScale(vec3(firstPerson ? 1 : 1.3f));  // larger, to be visible from behind
  handle->SetLocalAngles({30 * lowered - 60 * weapon_->kick(), 0, 0});
}

/// Shows the arm that is part of the weapon's model in the first-person view only, and gives it the
/// player's sleeve.
void ArmedPlayer::ShowSleeves(bool firstPerson) {
  engine::Object* arm = weapon_->Owner().Find("RArm");
  // Acts only when the visibility has to change, so the sleeve isn't put on anew each frame.
  if (!arm || arm->ActiveSelf() == firstPerson) return;
  arm->SetActive(firstPerson);
  if (const PlayerGraphic* body = Player::Figure()) body->DressArm(*arm);
}
