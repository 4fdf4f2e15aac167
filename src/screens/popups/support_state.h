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

  /// Hides the field for the address.
  void SetNoEmailMode();
  // A field that must be filled in draws attention to itself.
  void InvalidEmailAnimation() { InvalidAnimation(*yourEmail, "InvalidMail"); }
  void InvalidFeedbackAnimation() { InvalidAnimation(*yourMessage, "InvalidMsg"); }

 private:
  void InvalidAnimation(engine::InputField& field, const char* trigger);
};

struct SupportStateStartParameter : StartParameter {
  std::function<void()> onReturn;  // closes the form, or whatever fits
  bool noEmailMode = true;         // the player's mail program knows his address
};

/// A letter to the makers of the game, who say in the settings where they get it (contact.h). The
/// player's mail program sends it.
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
