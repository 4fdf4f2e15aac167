/*
 * Declares the hint popup: a connector that holds its widgets, and a state that fills them and
 * answers their buttons. WantsToOpen decides whether the popup appears, StartState connects the
 * buttons, and further hints replace the first within the same state.
 */
#pragma once

#include "engine/canvas/button.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"
#include "guides/moving_picture.h"
#include "screens/play/visits.h"

namespace States {

class DidYouKnowPopupStateConnector : public UIConnector {
 public:
  engine::Ref<TranslateText> featureDescriptionText, goToFeatureText;
  // The film and `playButton` are never shown together: PlayVideo swaps one for the other.
  engine::Ref<MovingPicture> film;
  engine::Ref<engine::Image> playButtonImage;
  engine::Ref<engine::Button> playButton, cancelButton, nextHintButton, goToButton, okButton;
  DESCRIBE(DidYouKnowPopupStateConnector, UIConnector, featureDescriptionText, goToFeatureText,
           film, playButtonImage, playButton, cancelButton, nextHintButton, goToButton, okButton)
  REQUIRED(featureDescriptionText, goToFeatureText, film, playButtonImage, playButton, cancelButton,
           nextHintButton, goToButton, okButton)
};

/// The popup that shows the current hint. Closing it advances to the next one.
class DidYouKnowPopupState : public PellmorUIState<DidYouKnowPopupStateConnector>, public Visitor {
 public:
  DESCRIBE(DidYouKnowPopupState, PellmorUIState<DidYouKnowPopupStateConnector>)

  bool hasBackground() const override { return false; }
  void StartState(const StartParameterPtr& parameter) override;
  // Returns whichever of the two closing buttons is visible. Both run OnCancel, so leaving this
  // way also advances to the next hint.
  engine::Button* WayOut() const override {
    const auto& view = *connector();
    return view.cancelButton->Owner().Active() ? view.cancelButton : view.okButton;
  }
  bool WantsToOpen(Moment moment) override;

 private:
  void ShowHint();
  void PlayVideo();
  void OnNextHint();
  void OnGoTo();
  void OnCancel();
};

}  // namespace States
