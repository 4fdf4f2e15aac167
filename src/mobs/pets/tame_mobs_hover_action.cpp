#include "engine/core/clock.h"
#include "mobs/horizontal.h"
#include "mobs/pets/tame_panel.h"
#include "player/hover/hover_actions_connector.h"
#include "player/player.h"
#include "ports/hospital.h"

namespace {
/// Offers to stroke an animal that the player aims at or stands near, and to make a pet follow or
/// wait.
class TameMobsHoverAction : public HoverAction {
 public:
  explicit TameMobsHoverAction(HoverActionsConnector& context)
      : HoverAction(context),
        panel_(context.gameplay().Owner().GetInChildren<TamePanelController>(engine::Search::All)) {
    if (!panel_) return;
    // The panel may outlive this action, so its buttons check whether the action still exists.
    const engine::Ref<TameMobsHoverAction> action = *this;
    panel_->tameButton->clicked.Add([action] {
      if (action) action->OnClickTame();
    });
    panel_->moveModeButton->clicked.Add([action] {
      if (action && action->pettable_) action->pettable_->MoveModeChange();
    });
  }

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    if (!panel_) return;
    pettable_ = nullptr;
    // While the player can attack, the panel stays hidden, because it would cover the target.
    if (panel_->hidden || hoverContext.gameplay().Get(GameplayActionButton::ATTACK_BUTTON).offered)
      return;
    auto find = [&](auto fits) {
      return FindTarget<Pettable>(aim, CreatureRange, [fits](const Pettable& candidate) {
        return !Hospital::get().IsIll(candidate.Owner()) &&
               !candidate.Owner().GetInParents<Player>() && fits(candidate);
      });
    };
    auto pet = find([](const Pettable&) { return true; });
    // Unless the player aims at a tame animal, it doesn't get in the way of one that he can still
    // tame, nor his companion, which can't be stroked, in the way of another pet.
    for (auto* comesFirst : {&IsWild, &TamePanelController::CanStroke})
      if (pet.thing && pet.attention.rank != Attention::Aimed && !comesFirst(*pet.thing))
        if (const auto other = find(comesFirst); other.thing) pet = other;
    pettable_ = pet.thing;
    if (!pettable_) return;
    const bool isAimed = pet.attention.rank == Attention::Aimed;
    if (pettable_->tamed()) pet.attention.rank = Attention::Spare;
    if (TamePanelController::CanStroke(*pettable_))
      hoverContext.EnableUseAction(StrokeAction(), pet.attention);
    if (pettable_->following() && isAimed) MoveIfTooClose();
  }

  /// The panel's own button replaces the HUD's use button for stroking. Its key is E, or N while E
  /// is needed for another action.
  void AfterUpdates() override {
    if (!panel_) return;
    hoverContext.DisableUseAction(StrokeAction());
    panel_->ShowAndPosition(pettable_, hoverContext.onUseAction ? engine::Key::N : engine::Key::E);
  }

 private:
  static bool IsWild(const Pettable& creature) { return !creature.tamed(); }
  ButtonAction StrokeAction() { return ButtonAction::Of<&TameMobsHoverAction::OnClickTame>(*this); }
  void OnClickTame() {
    constexpr double TAME_INTERVAL = 0.5;
    const double now = engine::Clock::Time();
    if (!pettable_ || now < nextTamePossibility_) return;
    nextTamePossibility_ = now + TAME_INTERVAL;
    pettable_->Tame();
  }
  void MoveIfTooClose() {
    constexpr float TOO_CLOSE_DISTANCE = 1;
    const engine::vec3 fromPlayer = hitInfo.point - hoverContext.movement().Owner().Position();
    if (glm::length(fromPlayer) < TOO_CLOSE_DISTANCE) pettable_->MoveAway(Horizontal(fromPlayer));
  }

  engine::Ref<TamePanelController> panel_;
  engine::Ref<Pettable> pettable_;
  double nextTamePossibility_ = 0;
};
const HoverActionKind<TameMobsHoverAction> taming{HoverActionType::TAME_MOBS};
}  // namespace
