#include "engine/core/clock.h"
#include "mobs/pets/tame_panel.h"
#include "player/hover/hover_actions_connector.h"
#include "ports/hospital.h"

namespace {
/// Strokes the animal that is aimed at, and tells a pet to come or to wait.
class TameMobsHoverAction : public HoverAction {
 public:
  explicit TameMobsHoverAction(HoverActionsConnector& context)
      : HoverAction(context),
        panel_(context.gameplay().Owner().GetInChildren<TamePanelController>(engine::Search::All)) {
    if (!panel_) return;
    const engine::Ref<TameMobsHoverAction> action = *this;  // the panel may outlive it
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
    pettable_ = aim.collider ? aim.collider->Owner().GetInParents<Pettable>() : nullptr;
    if (!pettable_) pettable_ = Pettable::Ahead(false);
    if (pettable_ && Hospital::get().IsIll(pettable_->Owner())) pettable_ = nullptr;
    // Nobody strokes with a weapon in his hand, and the panel would hide whom he aims at.
    if (hoverContext.gameplay().Get(GameplayActionButton::ATTACK_BUTTON).offered)
      pettable_ = nullptr;
    // Whatever can be used here has that key already.
    panel_->ShowOver(pettable_, hoverContext.onUseAction ? engine::Key::N : engine::Key::E);
    if (pettable_ && pettable_->following()) MoveIfTooClose();
  }

 private:
  void OnClickTame() {
    constexpr double TAME_INTERVAL = 0.5;
    const double now = engine::Clock::Time();
    if (!pettable_ || now < nextTamePossibility_) return;
    nextTamePossibility_ = now + TAME_INTERVAL;
    pettable_->Tame();
  }
  void MoveIfTooClose() {
    constexpr float TOO_CLOSE_DISTANCE = 1;
    const engine::vec3 way = hitInfo.point - hoverContext.movement().Owner().Position();
    if (glm::length(way) < TOO_CLOSE_DISTANCE) pettable_->MoveAway({way.x, 0, way.z});
  }

  engine::Ref<TamePanelController> panel_;
  engine::Ref<Pettable> pettable_;
  double nextTamePossibility_ = 0;
};
const HoverActionKind<TameMobsHoverAction> taming{HoverActionType::TAME_MOBS, 30};
}  // namespace
