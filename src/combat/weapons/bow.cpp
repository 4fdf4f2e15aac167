#include "combat/weapons/bow.h"

#include "combat/weapons/inventory.h"
#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "engine/graphics/renderer.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"
#include "player/player.h"
#include "screens/popups/toast_manager.h"

REGISTER_COMPONENT(BowController)

using engine::vec3;
using namespace Gameplay::Audio;
using Common::Managers::Manager, Common::Managers::TranslationsManager;

namespace {
Inventory* Quiver() {
  const Player* player = Player::get();
  return player ? player->Owner().Get<Inventory>() : nullptr;
}
}  // namespace

/// The arrow on the string is counted until it flies: so nobody loses it who lowers the bow.
Weapon::Supply BowController::supply() const {
  const Inventory* quiver = Quiver();
  const int all = quiver ? quiver->GetQuantity(arrowsVoxelId) : 0;
  return {.left = all - (arrow_ ? 1 : 0), .most = Inventory::ITEM_CAP};
}

const BowController::BowPullState& BowController::State() const {
  const BowPullState* state = &pullStates.front();
  for (const BowPullState& one : pullStates)
    if (arrow_ && pullTime_ >= one.atTime) state = &one;
  return *state;
}

void BowController::OnPress() {
  if (arrow_) return;
  if (supply().left < 1) {
    if (!std::exchange(missesArrows_, true))
      Manager::Get<ToastManager>().ShowToast(
          TranslationsManager::GetText("weapons.no.arrows", "No arrows left"));
    return;
  }
  engine::Object* spot = Owner().Find("Arrow Spot");
  arrow_ = engine::Instantiate(*arrowTemplate, spot ? spot : &Owner()).Get<Projectile>();
  pullTime_ = 0;
  MixersManager::Play(GameSound::BOW_RELOAD);
}

void BowController::OnRelease() {
  missesArrows_ = false;
  if (!arrow_) return;
  const Aim aim = Aim::OfPlayer();
  const float force = forceBase + State().additionalForce;
  arrow_->damage += damage;
  arrow_->victims = Combat::IsNoFriend;
  arrow_->Launch(aim.from, aim.ahead * force, Aim::Shooter());
  arrow_ = nullptr;
  if (Inventory* quiver = Quiver()) quiver->RemoveItem(arrowsVoxelId);
  Kick(0.12f);
  MixersManager::Play(GameSound::BOW_SHOOT);
}

void BowController::OnLowered() {
  if (arrow_) engine::Destroy(&arrow_->Owner());
  arrow_ = nullptr;
}

void BowController::OnFrame() {
  Weapon::OnFrame();
  const float seconds = engine::Clock::Delta();
  if (arrow_) pullTime_ += seconds;
  Show();
  Narrow(seconds);
}

void BowController::Show() {
  const BowPullState& state = State();
  if (engine::Object* bow = Owner().Find("bow"))
    if (auto* model = bow->Get<engine::Model>()) model->mesh = state.bow;
  if (arrow_) arrow_->Owner().SetLocalPosition(-engine::Forward * state.pulled);
}

/// Who draws sees what he aims at from nearer.
void BowController::Narrow(float seconds) {
  constexpr float ZOOM_VALUE = 20, In = 4, Out = 12;
  const float wanted = arrow_ ? ZOOM_VALUE : 0;
  narrowed_ += (wanted - narrowed_) * (1 - std::exp(-(arrow_ ? In : Out) * seconds));
  engine::Camera* camera = CameraHandle::Main();
  if (narrowed_ < 0.1f || !camera) return zoom_.End();
  zoom_.Widen(*camera, -narrowed_);
}
