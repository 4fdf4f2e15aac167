/*
 * Fills a policy popup from its start parameter and controls when the player may close it. If a
 * checkbox is asked for, the right button stays disabled until the box is ticked.
 */
#include "screens/popups/policy_popup_state.h"

#include "engine/device.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

REGISTER_COMPONENT(PolicyPopupStateConnector)
REGISTER_COMPONENT(PolicyPopupState)

void PolicyPopupState::StartState(const StartParameterPtr& parameter) {
  UIConnectedState::StartState(parameter);
  auto* asked = dynamic_cast<PolicyPopupStateStartParameter*>(parameter.get());
  if (!asked) throw std::runtime_error("A policy popup needs its policy.");
  const auto& data = asked->popupData;
  PolicyPopupStateConnector& view = *connector();

  view.message->translationKey = data.messageKey;
  view.message->ForceRefresh();
  view.leftButton->Owner().SetActive(!data.url.empty());
  // Copies the address, since `data` only refers into the start parameter and the click comes
  // later.
  view.leftButton->clicked.Add(*this, [url = data.url] { engine::Device::OpenLink(url); });
  view.rightButton->clicked.Add(*this, [] { Manager::Get<StateMachineManager>().PopState(); });
  view.checkboxGroup->SetActive(data.showCheckbox);
  // Without a checkbox the button works at once. With one it starts disabled and then follows each
  // change, so unticking the box disables it again.
  view.rightButton->interactable = !data.showCheckbox;
  if (data.showCheckbox)
    view.checkbox->changed.Add(*this, [&view](bool on) { view.rightButton->interactable = on; });
}

}  // namespace States
