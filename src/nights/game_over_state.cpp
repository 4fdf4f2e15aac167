/*
 * Fills in the screen shown after the player's death and carries out his choice. StartState
 * connects the buttons, then sets the texts and panels according to the screen's flags. The
 * survived time and the score are put in by visitors that rework the label's text. Giving up and
 * restarting discard progress, so they go through Ask and act only once its popup is accepted,
 * while retrying the night acts at once.
 */
#include "nights/game_over_state.h"

#include "combat/survival/survival_rank_manager.h"
#include "common/core/fill_in.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"
#include "framework/stats/stats_manager.h"
#include "nights/survival_manager.h"
#include "screens/popups/generic_popup_state.h"
#include "worlds/storage/saved_world_manager.h"

namespace States {

using namespace Common::Managers;
using Gameplay::SurvivalManager;
using Popup = GenericPopupStateStartParameter;

REGISTER_COMPONENT(GameOverStateConnector)
REGISTER_COMPONENT(GameOverState)

namespace {
// Replaces only the first occurrence of the placeholder. A text without it comes back unchanged,
// so a label may leave a placeholder out.
std::string Replace(std::string text, std::string_view placeholder, const std::string& value) {
  if (const auto position = text.find(placeholder); position != text.npos)
    text.replace(position, placeholder.size(), value);
  return text;
}

// Pushes the popup on top of the current screen. The cancel button gets no action here; whatever
// the question leads to has to be in the callback that `accept` carries.
void Ask(Popup::TextConfiguration title, Popup::TextConfiguration message,
         Popup::ButtonConfiguration accept) {
  auto question = std::make_shared<Popup>();
  question->configureTitle = std::move(title);
  question->configureMessage = std::move(message);
  question->configureLeftButton = Popup::Button("internet.cancel", "Cancel");
  question->configureRightButton = std::move(accept);
  Manager::Get<StateMachineManager>().PushState<GenericPopupTitleState>(question);
}
}  // namespace

void GameOverState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  auto& view = *connector();
  view.returnToMenuButton->clicked.Add(*this, OnReturn);
  view.loadLastSaveButton->clicked.Add(*this, OnLoadLastSave);
  view.restartGameButton->clicked.Add(*this, OnRestart);
  for (auto& button : {view.returnToMenuButton, view.loadLastSaveButton, view.restartGameButton})
    WaitForPause(*button);  // the player may still shoot
  Gameplay::Audio::MixersManager::Play(Gameplay::Audio::GameSound::PLAYER_DIE);
  view.loadLastSaveButton->Owner().SetActive(showLoadSave);
  // A parameter that is null or of another type fails the cast, and the headline then keeps the
  // text it already has.
  if (const auto* death = dynamic_cast<const GameOverStartParameter*>(parameter.get()))
    view.causeOfDeath->text = death->causeOfDeath;
  ShowSurvivedTime();
  ShowScore();
  ShowQuote();
  // The statistics get whole days only: 2.75 days are reported as 2.
  Manager::Get<StatsManager>().PellmorPlayerDeath(int(Survival::get().survivedTime()));
}

void GameOverState::ShowSurvivedTime() const {
  connector()->survived->Owner().SetActive(showSurvivalTime);
  const float time = Survival::get().survivedTime();
  // The time is counted in days, and its fraction becomes whole hours, both rounded down. For
  // example, 2.75 gives 2 days and 0.75 * 24 = 18 hours.
  const int days = int(time), hours = int((time - float(days)) * 24);
  // The numbers are captured by value because the visitor stays with the label after this method
  // has returned.
  connector()->survived->AddVisitor([days, hours](const std::string& text) {
    using Common::Utils::FillIn;
    const auto inDays =
        FillIn(TranslationsManager::GetText("gameover.days", "{0} {day|days}"), days);
    const auto inHours =
        FillIn(TranslationsManager::GetText("gameover.hours", "{0} {hour|hours}"), hours);
    // The label's {1} takes the finished phrase for the days and {2} the one for the hours.
    return Replace(Replace(text, "{1}", inDays), "{2}", inHours);
  });
  connector()->survived->ForceRefresh();
}

void GameOverState::ShowScore() const {
  TranslateText& score = *connector()->score;
  score.Owner().SetActive(showScore && Manager::Contains<SurvivalRankManager>());
  // Reads back the flag set just above. Leaving here also keeps the code below from asking for a
  // rank manager that doesn't exist.
  if (!score.Owner().ActiveSelf()) return;
  engine::Log::Info("Showing score");
  const std::string points = std::to_string(Manager::Get<SurvivalRankManager>().LastPoints());
  score.AddVisitor([points](const std::string& text) {
    // A label without a placeholder gets the points at its end, so "Score: " with 120 points
    // becomes "Score: 120".
    return text.find("{0}") == text.npos ? text + points : Replace(text, "{0}", points);
  });
  score.ForceRefresh();
}

void GameOverState::ShowQuote() const {
  // An empty list counts as having no quote to show, so the index below is drawn only from a list
  // with entries.
  const bool showsQuote = showMotivationalQuotes && !quotes.empty();
  auto& view = *connector();
  view.titlePanel->SetActive(!showsQuote);
  view.motivationalPanel->SetActive(showsQuote);
  if (!showsQuote) return;
  const int index = engine::Random::Range(0, int(quotes.size()));
  const auto& [text, author] = quotes[index];
  // The quote's index is part of its translation keys: with the default key, quote 3 uses
  // "motivational.quote.3" and "motivational.quote.author.3". Reordering the list therefore means
  // renumbering the translations.
  view.motivationalQuote->text =
      '"' + TranslationsManager::GetText(engine::Join(key, ".", index), text) + '"';
  view.motivationalQuoteAuthor->text =
      "- " + TranslationsManager::GetText(engine::Join(key, ".author.", index), author);
}

void GameOverState::OnReturn() {
  Ask(Popup::Text("gameover.give.up.title", "Back to day 1?"),
      Popup::Text("gameover.give.up.message",
                  "You begin again with the first fight.\nWhat you built stays."),
      Popup::DestructiveButton("gameover.give.up.yes", "Give up", [] {
        Manager::Get<SurvivalManager>().RestartAtDayOne();
        Manager::Get<SavedWorldManager>().OnReturnToTitleScreen();
      }));
}

void GameOverState::OnLoadLastSave() {
  // The night is set up again before this screen is popped and the state below it takes over.
  Manager::Get<SurvivalManager>().RestartNight();
  Manager::Get<StateMachineManager>().PopState();
}

void GameOverState::OnRestart() {
  Ask(Popup::Text("gameover.restart.title", "Begin from nothing?"),
      Popup::Text("gameover.restart.message",
                  "This land will be as it was on the first day. All that you built here goes."),
      Popup::DestructiveButton("gameover.restart", "Restart",
                               [] { Manager::Get<SavedWorldManager>().RestartCurrentWorld(); }));
}

}  // namespace States
