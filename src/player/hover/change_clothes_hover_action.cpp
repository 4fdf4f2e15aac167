#include "framework/config/model_manager.h"
#include "framework/states/state.h"
#include "player/dressup/dressup_state.h"
#include "player/hover/hover_actions_connector.h"
#include "player/looks/change_clothes_state.h"
#include "player/looks/clothes_settings_module.h"

/// Lights up the changing room that is aimed at, and lets the player change clothes there.
class ChangeClothesHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    engine::Object* halo = nullptr;
    for (engine::Collider* seen : {aim.collider.Get(), hoverContext.beforeEyes()})
      if (!halo && seen && seen->Owner().Layer() == HoverActionsConnector::CHANGE_CLOTHES_LAYER &&
          seen->Owner().ChildCount() > 0 && Screen())
        halo = &seen->Owner().Child(0);
    if (enabledHalo_ && enabledHalo_ != halo) enabledHalo_->SetActive(false);
    enabledHalo_ = halo;
    auto change = ButtonAction::Of<&ChangeClothesHoverAction::OnChangeClothesClick>(*this);
    if (!halo) return hoverContext.DisableUseAction(change);
    halo->SetActive(true);
    hoverContext.onUseAction = change;
  }

 private:
  /// Where one changes clothes; an edition of the game has one such screen, or none.
  static const engine::Type* Screen() {
    using namespace Common::Managers;
    if (!Gameplay::ModelManager::Of<ClothesSettingsModule>().GetClothesEnabled()) return nullptr;
    for (const auto* screen : {&engine::Type::Of<States::DressupState>(),
                               &engine::Type::Of<States::ChangeClothesState>()})
      if (Manager::Get<StateMachineManager>().ContainsState(*screen)) return screen;
    return nullptr;
  }
  void OnChangeClothesClick() {
    using namespace Common::Managers;
    if (const engine::Type* screen = Screen())
      Manager::Get<StateMachineManager>().PushState(*screen);
  }

  engine::Ref<engine::Object> enabledHalo_;
};
static const HoverActionKind<ChangeClothesHoverAction> changingRooms{
    HoverActionType::CHANGE_CLOTHES, 7};
