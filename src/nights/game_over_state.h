#pragma once

#include "engine/canvas/button.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

class GameOverStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> returnToMenuButton, loadLastSaveButton, restartGameButton;
  engine::Ref<engine::Text> causeOfDeath;
  engine::Ref<TranslateText> survived, score;
  engine::Ref<engine::Object> titlePanel, motivationalPanel;  // only one of the two is shown
  engine::Ref<engine::Text> motivationalQuote, motivationalQuoteAuthor;
  DESCRIBE(GameOverStateConnector, UIConnector, returnToMenuButton, loadLastSaveButton,
           restartGameButton, causeOfDeath, survived, score, titlePanel, motivationalPanel,
           motivationalQuote, motivationalQuoteAuthor)
  REQUIRED(returnToMenuButton, loadLastSaveButton, restartGameButton, causeOfDeath, survived, score,
           titlePanel, motivationalPanel, motivationalQuote, motivationalQuoteAuthor)
};

struct GameOverStartParameter : StartParameter {
  std::string causeOfDeath;  // the translated headline that says how the player died
};

/// The screen after the player's death. It offers to try the night again, to go back to day 1, and
/// to reset the whole world.
class GameOverState : public PellmorUIState<GameOverStateConnector> {
 public:
  struct Quote {
    std::string words, author;
    DESCRIBE(Quote, void, words, author)
  };
  bool showMotivationalQuotes = false;  // shows a random quote instead of titlePanel
  bool showSurvivalTime = true, showScore = false, showLoadSave = true;
  std::vector<Quote> quotes;
  /// The prefix of the quotes' translation keys, as in "<key>.0" and "<key>.author.0".
  std::string key = "motivational.quote";
  DESCRIBE(GameOverState, PellmorUIState<GameOverStateConnector>, showMotivationalQuotes,
           showSurvivalTime, showScore, showLoadSave, quotes, key)

  bool hasBackground() const override { return false; }
  void StartState(const StartParameterPtr& parameter) override;
  engine::Button* WayOut() const override {
    return showLoadSave ? connector()->loadLastSaveButton : connector()->returnToMenuButton;
  }

 private:
  void ShowSurvivedTime() const;
  void ShowScore() const;
  void ShowQuote() const;
  static void OnReturn();
  static void OnLoadLastSave();
  static void OnRestart();
};

}  // namespace States
