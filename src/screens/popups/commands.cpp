// Test-script commands that show a toast or open a popup.
#include "engine/walkthrough/command.h"
#include "screens/popups/generic_popup_state.h"
#include "screens/popups/toast_manager.h"

namespace {
using Common::Managers::Manager;
using Parameter = States::GenericPopupStateStartParameter;

const engine::Command commands[] = {
    {"toast", "TEXT: shows it in a toast for a moment",
     [](const engine::Words& words) {
       Manager::Get<ToastManager>().ShowToast(words.Join(0, words.Count()));
       return "";
     }},
    {"ask", "TITLE MESSAGE: opens a popup with two buttons that close it",
     [](const engine::Words& words) {
       auto question = std::make_shared<Parameter>();
       // Uses just words 0 and 1, one for each text, whereas the toast command joins its whole
       // range.
       question->configureTitle = Parameter::Text("", words[0]);
       question->configureMessage = Parameter::Text("", words[1]);
       // Neither button gets a callback, so Parameter::Button supplies the one that pops the
       // popup.
       question->configureLeftButton = Parameter::Button("internet.cancel", "CANCEL");
       question->configureRightButton = Parameter::Button("payment.OK", "OK");
       // Everything must be configured before this call. StartState calls both button callbacks
       // and the message callback without testing them, and an empty std::function throws when it
       // is called.
       Manager::Get<Common::Managers::StateMachineManager>().PushState<States::GenericPopupState>(
           question);
       return "";
     }},
};
}  // namespace
