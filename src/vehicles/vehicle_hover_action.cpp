#include "engine/core/clock.h"
#include "engine/input/input.h"
#include "interactive/interactive_object.h"
#include "player/hover/hover_actions_connector.h"
#include "vehicles/air/heli_controller.h"

namespace {
using enum GameplayActionButton;

/// Marks an element of the HUD that is hidden while the player drives.
class HiddenWhileDriving : public engine::Component {
 public:
  DESCRIBE(HiddenWhileDriving, engine::Component)
};
REGISTER_COMPONENT(HiddenWhileDriving)

/// Offers to get into the vehicle that is aimed at or near, and to get out again.
class VehicleHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    const VehicleController* driven = VehicleController::Driven();
    const auto use = ButtonAction::Of<&VehicleHoverAction::OnVehicleUse>(*this);
    if (!driven) {
      hidden_.clear();
      // The player needn't face a vehicle that he touches. A swimmer bobs up and down beside the
      // boat, and so touches it from farther away.
      const NearRange range{.touch = hoverContext.movement().Underwater() ? 2.2f : 1.3f};
      const auto found =
          FindTarget<VehicleController>(aim, range, std::not_fn(&VehicleController::isInUse));
      target_ = found.thing;
      // The crosshair is often on the vehicle that the player has just left, without his doing.
      constexpr double TimeToTurn = 3;  // seconds
      if (target_.Get() != left_.Get() || engine::Clock::Time() > leftTime_ + TimeToTurn)
        left_ = nullptr;
      const bool isMeant = !left_ && found.attention.rank == Attention::Aimed;
      if (target_ && !hoverContext.movement().IsMounted() && (isMeant || !FacesThing(aim)))
        hoverContext.EnableUseAction(use, found.attention);
      return;
    }
    left_ = driven;
    leftTime_ = engine::Clock::Time();
    hoverContext.EnableUseAction(use, {Attention::Occupied});
    auto& view = hoverContext.gameplay();
    if (hidden_.empty()) HideUnusedElements(view);
    if (!driven->NeedThrust()) return;
    const bool climbsVertically = driven->Owner().Get<HeliController>();
    view.SetButtonAvaibility(THRUST_BUTTON, !climbsVertically);
    view.SetButtonAvaibility(ASCEND_BUTTON, climbsVertically);
    view.SetButtonAvaibility(DESCEND_BUTTON, climbsVertically);
  }

 private:
  /// Whether the player faces something small within his reach that he can use, such as a chest.
  /// The vehicle beside it is nearly always closer to him.
  static bool FacesThing(const RaycastHitInfo& aim) {
    return FindTarget<InteractiveObject>(aim, NearRange{}, &InteractiveObject::isUsable).thing !=
           nullptr;
  }
  void HideUnusedElements(States::GameplayStateConnector& view) {
    hidden_ = view.SetButtonVisibility(
        {DIG_BUTTON, ADD_BUTTON, ROTATE_BUTTON, JUMP_BUTTON, FALL_BUTTON, CHANGE_MOVE_MODE}, false);
    for (const auto* mark : view.Owner().GetAllInChildren<HiddenWhileDriving>(engine::Search::All))
      if (auto* element = mark->Owner().Get<States::HudElement>())
        hidden_.emplace_back(element->hidden);
  }
  void OnVehicleUse() {
    engine::Input::ViewChanged();  // or a double press would get out again
    if (VehicleController* driven = VehicleController::Driven())
      driven->StopUsing();
    else if (target_)
      target_->VehicleActivate();
  }

  engine::Ref<VehicleController> target_;
  engine::Ref<const VehicleController> left_;  // the one that he has just left and stands beside
  double leftTime_ = 0;                        // when he left it, in game time
  States::Hidden hidden_;
};
const HoverActionKind<VehicleHoverAction> driving{HoverActionType::VEHICLE_USE};
}  // namespace
