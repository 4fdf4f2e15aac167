#pragma once

#include "engine/canvas/button.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

class GenericPopupStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> rightButton, leftButton;
  engine::Ref<TranslateText> rightButtonText, leftButtonText, message, title;
  DESCRIBE(GenericPopupStateConnector, UIConnector, rightButton, leftButton, rightButtonText,
           leftButtonText, message, title)
  REQUIRED(rightButton, leftButton, rightButtonText, leftButtonText, message)
};

/// Disables a button until the player has pressed nothing for a moment, but no longer than `atMost`
/// seconds. Before, he may still mean the screen below.
void WaitForPause(engine::Button& button, double atMost = 2);

/// Makes a popup's button red. It also waits for a pause, and Enter doesn't press it.
void MarkAsDestructive(engine::Button& button);

/// Callbacks that fill in a popup's texts and wire its buttons. A button with its own action must
/// close the popup itself.
struct GenericPopupStateStartParameter : StartParameter {
  using ButtonConfiguration = std::function<void(engine::Button&, TranslateText&)>;
  using TextConfiguration = std::function<void(TranslateText&)>;
  ButtonConfiguration configureLeftButton, configureRightButton;
  TextConfiguration configureMessage, configureTitle;  // the title may be left out

  /// A button with a translated label. Without `clicked` it closes the popup.
  static ButtonConfiguration Button(std::string key, std::string english,
                                    std::function<void()> clicked = {});
  /// A button for an action that can't be undone, see MarkAsDestructive.
  static ButtonConfiguration DestructiveButton(std::string key, std::string english,
                                               std::function<void()> clicked);
  static ButtonConfiguration NoButton();
  static TextConfiguration Text(std::string key, std::string english);

  static std::shared_ptr<GenericPopupStateStartParameter> OnInternetError(
      std::function<void()> onCancel, std::function<void()> onRetry);
  static std::shared_ptr<GenericPopupStateStartParameter> OnPaymentError();
  static std::shared_ptr<GenericPopupStateStartParameter> OnAdShowError(
      std::function<void()> onCancel, std::function<void()> onRetry);
};

/// A question or a message with one or two buttons:
///
///   auto saved = std::make_shared<GenericPopupStateStartParameter>();
///   saved->configureMessage = GenericPopupStateStartParameter::Text("menu.saved", "Saved");
///   ...
///   Manager::Get<StateMachineManager>().PushState<GenericPopupState>(saved);
class GenericPopupState : public PellmorUIState<GenericPopupStateConnector> {
 public:
  DESCRIBE(GenericPopupState, PellmorUIState<GenericPopupStateConnector>)

  bool hasBackground() const override { return false; }
  void StartState(const StartParameterPtr& parameter) override;
  /// The button that Escape presses: the left one, or the right one if the left is hidden.
  engine::Button* WayOut() const override {
    const auto& view = *connector();
    return view.leftButton->Owner().Active() ? view.leftButton : view.rightButton;
  }
};

/// A second GenericPopupState, so that the scene can give it a different view.
class GenericPopupTitleState : public GenericPopupState {
 public:
  DESCRIBE(GenericPopupTitleState, GenericPopupState)
};

}  // namespace States
