/*
 * Runs the bow as a cycle of nocking, drawing and shooting. Pressing creates an arrow of the first
 * kind in stock and starts the draw time, which selects the stage for the mesh, the arrow's
 * position and the speed of the shot. Releasing launches the arrow, and only then takes it from
 * the inventory. Whether arrow_ is set is the state that the other steps go by.
 */
#include "combat/weapons/bow.h"

#include "combat/weapons/inventory.h"
#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "engine/graphics/renderer.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"
#include "player/player.h"
#include "screens/popups/toast_manager.h"

REGISTER_COMPONENT(Arrow)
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

void BowController::SetDefaultArrows() {
  Inventory* quiver = Quiver();
  if (!quiver) return;
  const auto owned = std::ranges::find_if(arrowTemplates, [&](const auto& kind) {
    const auto* arrow = kind->template Get<Arrow>();
    return arrow && quiver->GetQuantity(arrow->voxelId) > 0;
  });
  arrowsIndex_ = owned == arrowTemplates.end() ? 0 : std::size_t(owned - arrowTemplates.begin());
  const auto* arrow = arrowTemplates[arrowsIndex_]->Get<Arrow>();
  // ammo() and the removal after a shot both go by this id, so it must match arrowsIndex_.
  quiver->currentItemId = arrow ? arrow->voxelId : 0;
}

Weapon::Ammo BowController::ammo() const {
  const Inventory* quiver = Quiver();
  return {.left = quiver ? quiver->GetCurrentItemQuantity() : 0, .max = Inventory::ITEM_CAP};
}

const BowController::BowPullState& BowController::State() const {
  const BowPullState* reached = &pullStates.front();
  // The last stage reached wins, so the stages must be sorted by atTime. With stages at 0, 0.5 and
  // 1, a draw of 0.7 s gives the second.
  for (const BowPullState& state : pullStates)
    if (arrow_ && pullTime_ >= state.atTime) reached = &state;
  return *reached;
}

void BowController::OnPress() {
  // The held button calls this every frame; without this exit the draw would restart each time.
  if (arrow_) return;
  SetDefaultArrows();
  // Also 0 without an inventory, so Quiver() can be used unchecked below.
  if (ammo().left < 1) {
    if (!std::exchange(hasShownNoArrows_, true))
      Manager::Get<ToastManager>().ShowToast(
          TranslationsManager::GetText("weapons.no.arrows", "No arrows left"));
    return;
  }
  engine::Object* spot = Owner().Find("Arrow Spot");
  arrow_ = engine::Instantiate(*arrowTemplates[arrowsIndex_], spot ? spot : &Owner()).Get<Arrow>();
  nocked_ = Common::Claim(Quiver()->nocked);
  pullTime_ = 0;
  MixersManager::Play(GameSound::BOW_RELOAD);
}

void BowController::OnRelease() {
  hasShownNoArrows_ = false;
  if (!arrow_) return;
  const Aim aim = Aim::OfPlayer();
  // Must be read while arrow_ is set, since State() otherwise returns the resting stage. A base of
  // 10 and a stage with 15 give 25 units per second.
  const float force = forceBase + State().additionalForce;
  arrow_->damage += damage;
  arrow_->victims = Combat::IsNotFriendly;
  arrow_->Launch(aim.from, aim.direction * force, Aim::Shooter());
  // The arrow now flies on its own; OnLowered would destroy it if it were still referenced.
  arrow_ = nullptr;
  nocked_.Release();
  if (Inventory* quiver = Quiver()) quiver->RemoveItem(quiver->currentItemId);
  // That may have been the last arrow of its kind, so the choice is made again.
  SetDefaultArrows();
  Kick(0.12f);
  MixersManager::Play(GameSound::BOW_SHOOT);
}

void BowController::OnLowered() {
  // An arrow that wasn't shot costs nothing, as the inventory hasn't been reduced yet.
  if (arrow_) engine::Destroy(&arrow_->Owner());
  arrow_ = nullptr;
  nocked_.Release();
}

void BowController::OnFrame() {
  Weapon::OnFrame();
  const float seconds = engine::Clock::Delta();
  if (arrow_) pullTime_ += seconds;
  Show();
  UpdateZoom(seconds);
}

void BowController::Show() {
  const BowPullState& state = State();
  if (engine::Object* bow = Owner().Find("bow"))
    if (auto* model = bow->Get<engine::Model>()) model->mesh = state.bow;
  if (arrow_) arrow_->Owner().SetLocalPosition(-engine::Forward * state.pulled);
}

/// Zooms in while the bow is drawn.
void BowController::UpdateZoom(float seconds) {
  constexpr float ZOOM_VALUE = 20;   // degrees by which a drawn bow narrows the field of view
  constexpr float In = 4, Out = 12;  // how quickly the view zooms in and out, as rates per second
  const float target = arrow_ ? ZOOM_VALUE : 0;
  // The exponential makes the zoom independent of the frame rate. From 0, 0.1 s of drawing closes
  // 1 - exp(-0.4), or 33%, of the gap: about 6.6 degrees, whether in one frame or two.
  narrowedBy_ += (target - narrowedBy_) * (1 - std::exp(-(arrow_ ? In : Out) * seconds));
  engine::Camera* camera = CameraHandle::Main();
  // The value only approaches 0, so a small remainder counts as the end and gives up the change to
  // the camera.
  if (narrowedBy_ < 0.1f || !camera) return zoom_.End();
  zoom_.Widen(*camera, -narrowedBy_);
}
