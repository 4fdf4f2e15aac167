/*
 * Builds popups out of callbacks. The factories return functions that set a text or wire a button,
 * and GenericPopupState::StartState applies them to the view once the screen opens, so a caller
 * can describe a popup before its view is at hand. The ready-made parameters for connection,
 * payment and ad errors are put together from the same factories. Destructive buttons are also
 * locked until the player pauses, by a routine that runs on the state machine.
 */
#include "screens/popups/generic_popup_state.h"

#include "common/scene/any_press.h"
#include "engine/canvas/image.h"
#include "screens/widgets/keyboard_key_fake_input.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using Parameter = GenericPopupStateStartParameter;

REGISTER_COMPONENT(GenericPopupStateConnector)
REGISTER_COMPONENT(GenericPopupState)
REGISTER_COMPONENT(GenericPopupTitleState)

static engine::Routine UnlockAfterPause(engine::Ref<engine::Button> button, double atMost) {
  button->interactable = false;
  // The button may be gone by the time the pause ends, which is why the Ref is tested again before
  // it is used.
  co_await AnyPress::Pause(atMost);
  if (button) button->interactable = true;
}

void WaitForPause(engine::Button& button, double atMost) {
  // A routine of the button itself would end when another screen covers it.
  Manager::Get<StateMachineManager>().StartRoutine(UnlockAfterPause(button, atMost));
}

void MarkAsDestructive(engine::Button& button) {
  button.Owner().Get<engine::Image>()->sprite = engine::Load<engine::Sprite>("widgets/button-red");
  // The key input is optional on a button. Disabling it keeps a key press from setting off the
  // action.
  if (auto* key = button.Owner().Get<KeyboardKeyFakeInput>()) key->SetEnabled(false);
  // INFINITY replaces the default limit of two seconds: the button stays locked until there really
  // is a pause, however long the player keeps pressing.
  WaitForPause(button, INFINITY);
}

Parameter::TextConfiguration Parameter::Text(std::string key, std::string english) {
  // The closure owns both strings because it runs later, when the popup starts. It copies them
  // into the text and so can be applied more than once.
  return [key = std::move(key), english = std::move(english)](TranslateText& text) {
    text.translationKey = key;
    text.defaultText = english;
  };
}

Parameter::ButtonConfiguration Parameter::Button(std::string key, std::string english,
                                                 std::function<void()> clicked) {
  // Replaced before the capture, so that the closure holds something callable. OnInternetError
  // with an empty onCancel, for example, still gets a CANCEL button that closes the popup.
  if (!clicked) clicked = [] { Manager::Get<StateMachineManager>().PopState(); };
  return [caption = Text(std::move(key), std::move(english)), clicked = std::move(clicked)](
             engine::Button& button, TranslateText& text) {
    caption(text);
    button.clicked.Add(button, clicked);
  };
}

Parameter::ButtonConfiguration Parameter::DestructiveButton(std::string key, std::string english,
                                                            std::function<void()> clicked) {
  // Leaves label and click to Button, including its default for an empty callback. The lock is
  // applied when the popup is set up and not when this factory is called, since the wait concerns
  // presses made as the popup appears.
  return [configure = Button(std::move(key), std::move(english), std::move(clicked))](
             engine::Button& button, TranslateText& text) {
    configure(button, text);
    MarkAsDestructive(button);
  };
}

Parameter::ButtonConfiguration Parameter::NoButton() {
  // Hiding the left button also changes GenericPopupState::WayOut, which then returns the right
  // one.
  return [](engine::Button& button, TranslateText&) { button.Owner().SetActive(false); };
}

namespace {
// The part that connection and ad errors share; the caller still has to add the message. CANCEL is
// on the left, so WayOut picks it and Escape doesn't retry.
std::shared_ptr<Parameter> Retry(std::function<void()> onCancel, std::function<void()> onRetry) {
  auto result = std::make_shared<Parameter>();
  result->configureRightButton = Parameter::Button("internet.retry", "RETRY", std::move(onRetry));
  result->configureLeftButton = Parameter::Button("internet.cancel", "CANCEL", std::move(onCancel));
  return result;
}
}  // namespace

std::shared_ptr<Parameter> Parameter::OnInternetError(std::function<void()> onCancel,
                                                      std::function<void()> onRetry) {
  auto result = Retry(std::move(onCancel), std::move(onRetry));
  result->configureMessage =
      Text("internet.connection.error.body",
           "Please turn on your internet connection or move to an area with a better signal");
  result->configureTitle = Text("internet.connection.error.title", "NO INTERNET CONNECTION");
  return result;
}

std::shared_ptr<Parameter> Parameter::OnPaymentError() {
  auto result = std::make_shared<Parameter>();
  // With the right button hidden, OK on the left is both the only choice and the result of WayOut.
  result->configureRightButton = NoButton();
  result->configureLeftButton = Button("payment.OK", "OK");
  result->configureMessage =
      Text("payment.error.body",
           "There was a problem with processing your purchase. Please contact support!");
  result->configureTitle = Text("payment.error.title", "Error");
  return result;
}

std::shared_ptr<Parameter> Parameter::OnAdShowError(std::function<void()> onCancel,
                                                    std::function<void()> onRetry) {
  auto result = Retry(std::move(onCancel), std::move(onRetry));
  result->configureMessage =
      Text("ad.connection.error.body", "That didn't work. Shall we try again?");
  result->configureTitle = Text("ad.connection.error.title", "ERROR");
  return result;
}

void GenericPopupState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  auto* setup = dynamic_cast<GenericPopupStateStartParameter*>(parameter.get());
  // The cast gives null for a missing parameter as well as for one of another type, so both end
  // here before the view is touched.
  if (!setup) throw std::runtime_error("A popup needs to be told what to say.");
  GenericPopupStateConnector& view = *connector();
  // These three callbacks are mandatory: calling an empty std::function throws
  // std::bad_function_call. Only the title's callback is tested first.
  setup->configureLeftButton(*view.leftButton, *view.leftButtonText);
  setup->configureRightButton(*view.rightButton, *view.rightButtonText);
  setup->configureMessage(*view.message);
  // The title can be missing in two ways: the view may have none, as REQUIRED doesn't list it, or
  // the parameter may leave its callback unset.
  if (view.title) {
    if (setup->configureTitle) setup->configureTitle(*view.title);
    // Refreshed before the test below, which reads the displayed text and not the key or the
    // default.
    view.title->ForceRefresh();
    // An empty title is hidden, since it would take up a line.
    view.title->Owner().SetActive(!view.title->Owner().Get<engine::Text>()->text.empty());
  }
  // The callbacks made by Text only store a key and a default text, so the refresh has to come
  // after them.
  view.leftButtonText->ForceRefresh();
  view.rightButtonText->ForceRefresh();
  view.message->ForceRefresh();
}

}  // namespace States
