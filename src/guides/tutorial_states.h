// Screens that explain something and go with a press.
#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"
#include "screens/play/visits.h"

namespace States {

class TutorialStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> playButton;
  DESCRIBE(TutorialStateConnector, UIConnector, playButton)
  REQUIRED(playButton)
};

/// One page before a game of its own begins, such as the nights with monsters.
class TutorialState : public PellmorUIState<TutorialStateConnector> {
 public:
  DESCRIBE(TutorialState, PellmorUIState<TutorialStateConnector>)
  bool hasBackground() const override { return false; }
  void StartState(const StartParameterPtr& parameter) override;
  engine::Button* WayOut() const override { return connector()->playButton; }
};

class KeyboardTutorialStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> applyButton;
  DESCRIBE(KeyboardTutorialStateConnector, UIConnector, applyButton)
  REQUIRED(applyButton)
};

/// All keys on one page.
class KeyboardTutorialState : public PellmorUIState<KeyboardTutorialStateConnector> {
 public:
  DESCRIBE(KeyboardTutorialState, PellmorUIState<KeyboardTutorialStateConnector>)
  bool hasBackground() const override { return false; }
  void StartState(const StartParameterPtr& parameter) override;
};

class AfterTutorialPopUpStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> returnButton;
  DESCRIBE(AfterTutorialPopUpStateConnector, UIConnector, returnButton)
  REQUIRED(returnButton)
};

/// Follows the first catch. The fishing game opens it, and is told that it was seen.
class AfterTutorialPopUpState : public PellmorUIState<AfterTutorialPopUpStateConnector> {
 public:
  DESCRIBE(AfterTutorialPopUpState, PellmorUIState<AfterTutorialPopUpStateConnector>)
  bool hasBackground() const override { return false; }
  void StartState(const StartParameterPtr& parameter) override;
  engine::Button* WayOut() const override { return connector()->returnButton; }
};

class MultiPageTutorialStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Image> image;
  engine::Ref<TranslateText> text;
  engine::Ref<engine::Button> leftButton, rightButton, closeButton;
  engine::Ref<engine::Object> keys;         // where the caps are shown
  engine::Ref<engine::Object> cap, button;  // switched off, and copied from there
  DESCRIBE(MultiPageTutorialStateConnector, UIConnector, image, text, leftButton, rightButton,
           closeButton, keys, cap, button)
  REQUIRED(image, text, leftButton, rightButton, closeButton, keys, cap, button)
};

/// Pages with pictures. They open once by themselves, in the first quiet moment of a new player.
class MultiPageTutorialState : public PellmorUIState<MultiPageTutorialStateConnector>,
                               public Visitor {
 public:
  struct TutorialPage {
    std::shared_ptr<engine::Sprite> image;
    std::string defaultText, translationKey;
    std::vector<std::string> keys;                         // as they stand on the keyboard
    std::vector<std::shared_ptr<engine::Sprite>> buttons;  // of the mouse, as pictures
    /// Replaces the text on a touch screen, if not empty. Its key is `translationKey` + ".touch".
    std::string touchText;
    DESCRIBE(TutorialPage, void, image, defaultText, translationKey, keys, buttons, touchText)
    REQUIRED(image, defaultText, translationKey)
  };
  std::vector<TutorialPage> pages;
  bool opensAtOnce = false;  // for a game whose goal nothing else tells
  DESCRIBE(MultiPageTutorialState, PellmorUIState<MultiPageTutorialStateConnector>, pages,
           opensAtOnce)
  REQUIRED(pages)

  bool hasBackground() const override { return false; }
  void StartState(const StartParameterPtr& parameter) override;
  engine::Button* WayOut() const override { return connector()->closeButton; }
  bool WantsToOpen(Moment moment) override;

  int page() const { return page_; }
  void OnPreviousPage() { SetPage(page_ - 1); }
  /// After the last one it closes.
  void OnNextPage();

 private:
  void SetPage(int page);
  void ShowKeys(const TutorialPage& page) const;

  int page_ = 0;
};

}  // namespace States
