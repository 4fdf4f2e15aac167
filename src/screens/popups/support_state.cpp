#include "screens/popups/support_state.h"

#include "engine/animation/animator.h"
#include "framework/devtools/dev_fragment.h"

namespace States {

REGISTER_COMPONENT(SupportStateConnector)
REGISTER_COMPONENT(SupportState)

namespace {
/// Nothing else leads here yet.
const DevButton support{
    90, [] { return "Write to us"; },
    [] {
      auto& screens = Common::Managers::Manager::Get<Common::Managers::StateMachineManager>();
      screens.PushState<SupportState>();
    }};
}  // namespace

void SupportStateConnector::SetNoEmailMode() { yourEmail->Owner().Parent()->SetActive(false); }

void SupportStateConnector::InvalidAnimation(engine::InputField& field, const char* trigger) {
  if (auto* animator = field.Owner().GetInParents<engine::Animator>())
    animator->SetTrigger(trigger);
}

void SupportState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  connector()->sendButton->interactable = CanSend();
  auto* asked = dynamic_cast<SupportStateStartParameter*>(parameter.get());
  std::function<void()> onReturn = [] {
    Common::Managers::Manager::Get<Common::Managers::StateMachineManager>().PopState();
  };
  if (asked && asked->onReturn) onReturn = asked->onReturn;
  connector()->returnButton->clicked.Add(*this, onReturn);
  if (asked && asked->noEmailMode) connector()->SetNoEmailMode();
}

}  // namespace States
