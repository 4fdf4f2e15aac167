/*
 * Runs the contact form. StartState wires the buttons; OnSend checks the input, composes the
 * e-mail and then clicks the return button in code, so that sending and returning leave the form
 * the same way. If no e-mail can be composed, the form stays open and a toast tells the player.
 */
#include "screens/popups/support_state.h"

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/device.h"
#include "engine/email.h"
#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "screens/popups/contact.h"
#include "screens/popups/toast_manager.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

REGISTER_COMPONENT(SupportStateConnector)
REGISTER_COMPONENT(SupportState)

void SupportStateConnector::SetNoEmailMode() { yourEmail->Owner().Parent()->SetActive(false); }

void SupportStateConnector::InvalidAnimation(engine::InputField& field, const char* trigger) {
  // Without an Animator the field isn't marked, but OnSend has still stopped.
  if (auto* animator = field.Owner().GetInParents<engine::Animator>())
    animator->SetTrigger(trigger);
}

bool SupportState::CanSend() {
  return !Gameplay::ModelManager::Of<ContactModule>().GetSupportAddress().empty();
}

void SupportState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  auto asked = std::dynamic_pointer_cast<SupportStateStartParameter>(parameter);
  // A null parameter or one of another type gives the defaults: no e-mail field, and a return
  // button that pops this state.
  if (!asked) asked = std::make_shared<SupportStateStartParameter>();
  asksForEmail_ = !asked->noEmailMode;
  if (!asksForEmail_) connector()->SetNoEmailMode();
  connector()->sendButton->interactable = CanSend();
  connector()->sendButton->clicked.Add(*this, [this] { OnSend(); });
  std::function<void()> onReturn = [] { Manager::Get<StateMachineManager>().PopState(); };
  if (asked->onReturn) onReturn = asked->onReturn;
  connector()->returnButton->clicked.Add(*this, onReturn);
}

void SupportState::OnSend() {
  const std::string email = connector()->yourEmail->text, message = connector()->yourMessage->text;
  // A hidden e-mail field isn't checked, because the player couldn't fill it in. The first invalid
  // field ends the attempt, so only one is marked at a time.
  if (asksForEmail_ && !CheckEmail(email)) return connector()->InvalidEmailAnimation();
  if (!CheckFeedback(message)) return connector()->InvalidFeedbackAnimation();
  const auto& contact = Gameplay::ModelManager::Of<ContactModule>();
  using engine::Device::ApplicationName, engine::Device::ApplicationVersion;
  const std::string subject = engine::Join(ApplicationName(), " ", ApplicationVersion());
  // The address the player typed goes below the message, after an empty line.
  if (engine::ComposeEmail(contact.GetSupportAddress(), subject,
                           asksForEmail_ ? message + "\n\n" + email : message))
    return connector()->returnButton->Click();
  Manager::Get<ToastManager>().ShowToast(Common::Managers::TranslationsManager::GetText(
      "support.nomail", "There is no mail program."));
}

}  // namespace States
