/*
 * Pairs the policy screen with the connector that holds its buttons, checkbox and texts. REQUIRED
 * lists every reference, so a view has to supply the checkbox and the link button even for a
 * policy that uses neither; StartState hides those.
 */
#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/toggle.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

class PolicyPopupStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> rightButton, leftButton;
  // Lets StartState show or hide the checkbox part with a single call.
  engine::Ref<engine::Object> checkboxGroup;
  engine::Ref<engine::Toggle> checkbox;
  engine::Ref<TranslateText> rightButtonText, leftButtonText, checkboxText, message;
  DESCRIBE(PolicyPopupStateConnector, UIConnector, rightButton, leftButton, checkboxGroup, checkbox,
           rightButtonText, leftButtonText, checkboxText, message)
  REQUIRED(rightButton, leftButton, checkboxGroup, checkbox, rightButtonText, leftButtonText,
           checkboxText, message)
};

/// A policy that the player must agree to. PellmorScreen opens it, with a
/// PolicyPopupStateStartParameter, on the screens that the settings name.
class PolicyPopupState : public UIConnectedState<PolicyPopupStateConnector> {
 public:
  DESCRIBE(PolicyPopupState, UIConnectedState<PolicyPopupStateConnector>)

  bool showsPolicyPopup() const override { return false; }
  // Throws std::runtime_error unless the parameter is a PolicyPopupStateStartParameter.
  void StartState(const StartParameterPtr& parameter) override;
  // The right button closes the popup, whereas the left one only opens the link. It may still be
  // disabled, namely until the checkbox is ticked.
  engine::Button* WayOut() const override { return connector()->rightButton; }
};

}  // namespace States
