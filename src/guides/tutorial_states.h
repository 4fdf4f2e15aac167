// Tutorial screens that close with a press.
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
  engine::Ref<TranslateText> text;
  /// Replaces the text on a touch screen, as TutorialPage::touchText does.
  std::string touchText;
  DESCRIBE(TutorialStateConnector, UIConnector, playButton, text, touchText)
  REQUIRED(playButton, text)
};

/// A one-page introduction to a game mode, such as the monster nights.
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

/// The screen that lists all key bindings.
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

/// The popup after the first fish is caught. It tells the fishing game that it was seen.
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
  engine::Ref<engine::Object> keys;         // the parent of a page's key caps
  engine::Ref<engine::Object> cap, button;  // inactive templates: a key cap, a mouse button
  DESCRIBE(MultiPageTutorialStateConnector, UIConnector, image, text, leftButton, rightButton,
           closeButton, keys, cap, button)
  REQUIRED(image, text, leftButton, rightButton, closeButton, keys, cap, button)
};

/// A tutorial of several illustrated pages. It opens by itself once, as a new player's play begins.
class MultiPageTutorialState : public PellmorUIState<MultiPageTutorialStateConnector>,
                               public Visitor {
 public:
  struct TutorialPage {
    std::shared_ptr<engine::Sprite> image;
    std::string defaultText, translationKey;
    std::vector<std::string> keys;                         // labels of the key caps
    std::vector<std::shared_ptr<engine::Sprite>> buttons;  // pictures of mouse buttons
    /// Replaces the page's text on a touch screen, if not empty. Its translation key is
    /// `translationKey` + ".touch".
    std::string touchText;
    DESCRIBE(TutorialPage, void, image, defaultText, translationKey, keys, buttons, touchText)
    REQUIRED(image, defaultText, translationKey)
  };
  std::vector<TutorialPage> pages;
  DESCRIBE(MultiPageTutorialState, PellmorUIState<MultiPageTutorialStateConnector>, pages)
  REQUIRED(pages)

  bool hasBackground() const override { return false; }
  void StartState(const StartParameterPtr& parameter) override;
  engine::Button* WayOut() const override { return connector()->closeButton; }
  bool WantsToOpen(Moment moment) override;

  int page() const { return page_; }
  void OnPreviousPage() { SetPage(page_ - 1); }
  /// Turns the page, or closes the screen on the last one.
  void OnNextPage();

 private:
  void SetPage(int page);
  void ShowKeys(const TutorialPage& page) const;

  int page_ = 0;
};

}  // namespace States
