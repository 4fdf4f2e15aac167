#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/input_field.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

class SupportStateConnector : public UIConnector {
 public:
  engine::Ref<engine::InputField> yourEmail, yourMessage;
  engine::Ref<engine::Button> returnButton, sendButton;
  DESCRIBE(SupportStateConnector, UIConnector, yourEmail, yourMessage, returnButton, sendButton)
  REQUIRED(yourEmail, yourMessage, returnButton, sendButton)

  /// Hides the field for the player's e-mail address.
  void SetNoEmailMode();
  /// Plays the animation that marks the e-mail field as invalid.
  void InvalidEmailAnimation() { InvalidAnimation(*yourEmail, "InvalidMail"); }
  /// Plays the animation that marks the message field as invalid.
  void InvalidFeedbackAnimation() { InvalidAnimation(*yourMessage, "InvalidMsg"); }

 private:
  void InvalidAnimation(engine::InputField& field, const char* trigger);
};

struct SupportStateStartParameter : StartParameter {
  std::function<void()> onReturn;  // called by the return button; it must close the form
  bool noEmailMode = true;         // hides the e-mail field, which a mail program doesn't need
};

/// A contact form. It hands the message to the player's mail program, addressed to the support
/// address in the settings (contact.h).
class SupportState : public PellmorUIState<SupportStateConnector> {
 public:
  DESCRIBE(SupportState, PellmorUIState<SupportStateConnector>)

  bool hasBackground() const override { return false; }
  void StartState(const StartParameterPtr& parameter) override;

  static bool CanSend();
  static bool CheckEmail(std::string_view email) { return email.find('@') != email.npos; }
  static bool CheckFeedback(std::string_view message) { return !message.empty(); }

 private:
  void OnSend();
  bool asksForEmail_ = false;
};

}  // namespace States
