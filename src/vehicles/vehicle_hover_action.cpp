#include "engine/bodies/physics.h"
#include "player/hover/hover_actions_connector.h"
#include "player/player.h"
#include "vehicles/vehicle_controller.h"

namespace {
using enum GameplayActionButton;

/// Gets into the vehicle that is aimed at, and out again. The last of all: who drives uses nothing
/// else.
class VehicleHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    const VehicleController* driven = VehicleController::Driven();
    aimed_ = aim.collider ? aim.collider->Owner().GetInParents<VehicleController>() : nullptr;
    const bool isUnaimed = !driven && !aimed_;
    if (isUnaimed) aimed_ = FindNear(hoverContext.movement().Underwater());
    const auto use = ButtonAction::Of<&VehicleHoverAction::OnVehicleUse>(*this);
    const bool isFree = !isUnaimed || !hoverContext.onUseAction || hoverContext.onUseAction == use;
    if (driven || (isFree && aimed_ && !aimed_->isInUse() && !hoverContext.movement().IsMounted()))
      hoverContext.onUseAction = use;
    else
      hoverContext.DisableUseAction(use);
    if (!driven) return hidden_.clear();
    auto& view = hoverContext.gameplay();
    if (hidden_.empty()) HideWhatHandsDo(view);
    for (GameplayActionButton button : driven->NeededButtons())
      view.SetButtonAvaibility(button, true);
  }

 private:
  /// The one whose deck he stands on, or that he could touch: he needn't look at it.
  /// A swimmer bobs up and down beside his boat, and is drawn in from farther away.
  static VehicleController* FindNear(bool swims) {
    constexpr float Above = 0.4f, Below = 0.4f, Hips = 0.9f;
    const float arm = swims ? 2.2f : 1.1f;
    const Player* player = Player::get();
    if (!player) return nullptr;
    const engine::Physics::Among others(engine::Layer::Everything, engine::Triggers::Ignored,
                                        &player->Owner());
    if (const auto deck = engine::Physics::Ray(player->Feet() + Above * engine::Up, -engine::Up,
                                               Above + Below, others))
      if (auto* boarded = deck->object->GetInParents<VehicleController>()) return boarded;
    for (const engine::Collider* touched : engine::Physics::Overlap(
             engine::Physics::Sphere{player->Feet() + Hips * engine::Up, arm}, others))
      if (auto* beside = touched->Owner().GetInParents<VehicleController>()) return beside;
    return nullptr;
  }

  void HideWhatHandsDo(States::GameplayStateConnector& view) {
    hidden_ = view.Hide(
        {DIG_BUTTON, ADD_BUTTON, ROTATE_BUTTON, JUMP_BUTTON, FALL_BUTTON, CHANGE_MOVE_MODE});
    for (const char* name : {"crosshair", "blocksButton", "craftingButton"})
      if (const engine::Object* shown = view.Owner().Find(name))
        if (auto* element = shown->Get<States::HudElement>()) hidden_.emplace_back(element->hidden);
  }
  void OnVehicleUse() {
    if (VehicleController* driven = VehicleController::Driven())
      driven->StopUsing();
    else if (aimed_)
      aimed_->VehicleActivate();
  }

  engine::Ref<VehicleController> aimed_;
  States::Hidden hidden_;
};
const HoverActionKind<VehicleHoverAction> driving{HoverActionType::VEHICLE_USE, 90};
}  // namespace
