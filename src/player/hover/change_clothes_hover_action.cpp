/*
 * Each frame this looks for a changing room under the crosshair or before the player's eyes,
 * lights its halo and offers the use key. It keeps at most one halo lit, remembered in
 * enabledHalo_ between frames. A click pushes the screen that Screen() picks; while it picks none,
 * no room counts as a target.
 */
#include "framework/config/model_manager.h"
#include "framework/states/state.h"
#include "player/dressup/dressup_state.h"
#include "player/hover/hover_actions_connector.h"
#include "player/looks/change_clothes_state.h"
#include "player/looks/clothes_settings_module.h"

/// Highlights the changing room that the player aims at, and offers to change clothes there.
class ChangeClothesHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    // With a range of 0, FindCollider skips its search around the player.
    const auto room = FindCollider(aim, NearRange{0}, [](const engine::Collider& seen) {
      // The halo is the room's first child, so requiring a child here keeps Child(0) below valid.
      return seen.Owner().Layer() == HoverActionsConnector::CHANGE_CLOTHES_LAYER &&
             seen.Owner().ChildCount() > 0 && Screen();
    });
    engine::Object* halo = room.thing ? &room.thing->Owner().Child(0) : nullptr;
    // Turns off the old halo when the aim moves to another room or to nothing, before its
    // reference is overwritten.
    if (enabledHalo_ && enabledHalo_ != halo) enabledHalo_->SetActive(false);
    enabledHalo_ = halo;
    if (!halo) return;
    halo->SetActive(true);
    hoverContext.EnableUseAction(
        ButtonAction::Of<&ChangeClothesHoverAction::OnChangeClothesClick>(*this), room.attention);
  }

 private:
  /// Returns the screen for changing clothes, or null. Each edition of the game has at most one.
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
    // Asked again at the click, as the answer may have changed since the offer.
    if (const engine::Type* screen = Screen())
      Manager::Get<StateMachineManager>().PushState(*screen);
  }

  engine::Ref<engine::Object> enabledHalo_;
};
static const HoverActionKind<ChangeClothesHoverAction> changingRooms{
    HoverActionType::CHANGE_CLOTHES};
