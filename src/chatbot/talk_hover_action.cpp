/*
 * Lets the player start a talk through the use button. On each update TalkHoverAction looks for a
 * suitable person and, if there is one, offers its action to the shared hover context. After the
 * updates it checks whether that action holds the button, and tells the HUD element. A press opens
 * the chat state with the person found last.
 */
#include "chatbot/chat_bot_state.h"
#include "combat/strike.h"
#include "minigames/rhythm/danceable.h"
#include "mobs/pets/pet_manager.h"
#include "player/hover/hover_actions_connector.h"
#include "ports/hospital.h"
#include "screens/play/hud_element.h"

using Common::Managers::Manager, Common::Managers::StateMachineManager;

namespace {
/// Changes the label of the HUD's use button to "Talk" while it starts a talk.
class TalkOffer : public States::HudElement {
 public:
  DESCRIBE(TalkOffer, HudElement)
  bool isOffered = false;
  bool Wanted() const override { return isOffered; }
};
REGISTER_COMPONENT(TalkOffer)

/// Starts a talk with the person that the player aims at or stands right in front of.
class TalkHoverAction : public HoverAction {
 public:
  // The HUD element is looked up once, and may be missing.
  explicit TalkHoverAction(HoverActionsConnector& context)
      : HoverAction(context),
        offer_(context.gameplay().Owner().GetInChildren<TalkOffer>(engine::Search::All)) {}

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    if (hoverContext.movement().IsMounted() || hoverContext.movement().inCutscene() ||
        !States::ChatBotState::IsOffered())
      return;
    const auto found = FindTarget<Pettable>(aim, CreatureRange, IsTalkative);
    somebody_ = found.thing;
    if (somebody_) hoverContext.EnableUseAction(TalkAction(), found.attention);
  }
  void AfterUpdates() override {
    // Another hover action may have claimed the button, so the label follows the action that is
    // set now, not the person found.
    if (offer_) offer_->isOffered = hoverContext.onUseAction == TalkAction();
  }

 private:
  // Built anew on each call, so AfterUpdates depends on actions with the same method and object
  // being equal.
  ButtonAction TalkAction() { return ButtonAction::Of<&TalkHoverAction::OnTalkClick>(*this); }
  // Leaves out those who can fight, dance at the moment or are ill. The PlayerGraphic is required
  // because OnTalkClick hands it to the chat state.
  static bool IsTalkative(const Pettable& somebody) {
    return (somebody.person() || Manager::Get<PetManager>().talkWithMobs) &&
           !somebody.Owner().Get<IFighting>() && somebody.Owner().GetInChildren<PlayerGraphic>() &&
           !IsDancing(somebody) && !Hospital::get().IsIll(somebody.Owner());
  }
  static bool IsDancing(const Pettable& somebody) {
    const auto* dancer = somebody.Owner().Get<Danceable>();
    return dancer && dancer->isDancing();
  }

  void OnTalkClick() {
    if (!somebody_) return;
    auto talk = std::make_shared<States::ChatBotStateStartParameter>();
    talk->mobGraphic = somebody_->Owner().GetInChildren<PlayerGraphic>();
    talk->pettable = somebody_;
    Manager::Get<StateMachineManager>().PushState<States::ChatBotState>(talk);
  }

  engine::Ref<TalkOffer> offer_;
  engine::Ref<Pettable> somebody_;
};
// Ties the class to TALK_MOBS as this global object is constructed.
const HoverActionKind<TalkHoverAction> talking{HoverActionType::TALK_MOBS};
}  // namespace
