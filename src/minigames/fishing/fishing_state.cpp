/*
 * Runs the fishing screen around a single button. Each update turns the button's state into
 * presses and holds, offers a press to the tutorial first, and passes it on with the elapsed time
 * to `FishingManager` unless the tutorial stops the game. The labels, the fight's bar and the
 * lesson are then redrawn from the manager's state. The manager holds the catch and the fight,
 * while the screen holds the lesson, the pause after a catch and the player's fishing figure,
 * which it makes on starting and destroys on finishing.
 */
#include "minigames/fishing/fishing_state.h"

#include "combat/health.h"
#include "combat/weapons/armed_player.h"
#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "guides/tutorial_states.h"
#include "minigames/fishing/fishing_module.h"
#include "minigames/fishing/lake_navigator.h"
#include "player/player.h"
#include "ports/survival.h"
#include "screens/play/play.h"
#include "sky/sun_controller.h"

REGISTER_COMPONENT(FishingNotification)

void FishingNotification::OnCreated() {
  button->clicked.Add(*this, [] {
    // The fishing screen closes first, because parts of the menu expect the play screen below it.
    Common::Managers::Manager::Get<Common::Managers::StateMachineManager>().PopState();
    States::OpenMenu("Collections");
  });
}

namespace States {

REGISTER_COMPONENT(FishingStateConnector)
REGISTER_COMPONENT(FishingState)

using Common::Managers::FishingModule;
using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

namespace {
// Both members only refer to their text, so a label must not outlive the strings it was made from.
struct Label {
  std::string_view key;
  const std::string& english;
};
void SetLabel(TranslateText& text, const Label& label) {
  // The labels are set in each update, so an unchanged key ends here without a refresh. A new
  // default text under the same key is therefore not picked up.
  if (text.translationKey == label.key) return;
  text.translationKey = label.key;
  text.defaultText = label.english;
  text.ForceRefresh();
}
}  // namespace

void FishingState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  connector()->returnButton->clicked.Add(*this, [this] { OnReturn(); });
  connector()->fishCatchedStats->HideFishStats();
  const auto* start = dynamic_cast<FishingStateStartParameter*>(parameter.get());
  engine::Camera* camera = CameraHandle::Main();
  // Without a player or a camera no figure is made, and `CanStay()` then ends the screen in the
  // next update.
  if (const Player* player = Player::get(); player && camera) {
    // If no start parameter of the right type was given, the float lands 5 units in front of the
    // player.
    const engine::vec3 water =
        start ? start->water : player->Feet() + player->Owner().Forward() * 5.0f;
    body_ = engine::Instantiate(angler)->Get<PlayerFishingController>();
    body_->StartFishing(water, *camera);
    // The kind of lake is set before the line is thrown below. Without a navigator, the manager
    // keeps its earlier value.
    if (auto* lakes = engine::FindFirst<LakeNavigator>())
      Manager::Get<FishingManager>().water = lakes->GetCurrentLakeBatch(water);
  }
  held_ = catchShown_ = false;
  pressCooldown_ = 0;
  lesson_ = Manager::Get<FishingManager>().isTutorialFinished() ? Lesson::None : Lesson::Hello;
  ShowLesson();
  Manager::Get<FishingManager>().FishingButtonClicked();  // throws the line
}

void FishingState::FinishState() {
  Manager::Get<FishingManager>().EndFishing();
  // The rod and the hands hang from the camera, but the controller removes them itself when its
  // owner is destroyed.
  if (body_) engine::Destroy(&body_->Owner());
  PellmorScreen::FinishState();
}

void FishingState::FreezeState() {
  connector()->notification->HideImmediately();
  PellmorScreen::FreezeState();
}

// The return button and `UpdateState()` both leave through here, so the popup can follow either
// way of ending.
void FishingState::OnReturn() {
  Manager::Get<StateMachineManager>().PopState();
  auto& game = Manager::Get<FishingManager>();
  if (game.isTutorialFinished() && !game.isTutorialPopupFinished())
    StartRoutine(ShowPopupAfterTutorial());
}

/// Opens the popup that follows the fishing tutorial, a moment after the fishing screen has closed.
engine::Routine FishingState::ShowPopupAfterTutorial() {
  co_await engine::RealSeconds(0.7);
  auto& screens = Manager::Get<StateMachineManager>();
  // Tested after the wait, because the answers can change during it.
  if (IsPlaying() && screens.ContainsState(engine::Type::Of<AfterTutorialPopUpState>()))
    screens.PushState<AfterTutorialPopUpState>();
}

void FishingState::UpdateState() {
  // Presses are ignored for this many seconds, so that the player sees his catch.
  constexpr float CatchPause = 1;
  PellmorScreen::UpdateState();
  // `body_` is used without a check further down, so this test has to come first.
  if (!CanStay()) return OnReturn();
  const float seconds = engine::Clock::Delta();
  const bool holds = connector()->fightFishingButton->pressed();
  // A press counts only in the first update of a hold. One made during the pause still sets
  // `held_`: if the button goes down 0.4 seconds after a catch and stays down, nothing happens at
  // 1 second, and the player must release it first.
  const bool pressed = holds && !std::exchange(held_, holds) && pressCooldown_ <= 0;
  // The exchange above is skipped when the button is up, so a release is recorded here.
  held_ = holds;
  pressCooldown_ -= seconds;
  FishingManager& game = Manager::Get<FishingManager>();
  // The tutorial sees the state left by the previous update, so a bite that happens in `Pass()`
  // changes the lesson one update later.
  if (!Teach(pressed)) {
    if (pressed) game.FishingButtonClicked();
    // The pause blocks presses only; a held button still counts here.
    game.Pass(seconds, holds);
  }
  // Read after `Pass()`, which may have ended the fight.
  body_->pulls = holds && game.fight();
  const bool caught = game.status() == FishingManager::SUCCESS;
  // True only in the update in which a catch begins or ends, so the panel and the notifications
  // are not repeated while the catch lasts.
  if (std::exchange(catchShown_, caught) != caught) {
    if (caught) {
      pressCooldown_ = CatchPause;
      connector()->fishCatchedStats->ShowFishStats(game);
      AnnounceCatch();
    } else {
      connector()->fishCatchedStats->HideFishStats();
    }
  }
  ShowStatus();
  ShowLesson();
}

bool FishingState::CanStay() const {
  const Player* player = Player::get();
  if (!player || !body_ || !body_->IsNearWater()) return false;
  const auto* health = player->Owner().Get<Health>();
  // A player without a `Health` component counts as alive.
  return !Survival::get().isTimeToFight() && !(health && health->IsDead());
}

// Display

void FishingState::AnnounceCatch() {
  using Common::Managers::TranslationsManager;
  const auto& caught = Manager::Get<FishingManager>().fishConfigOnHook();
  const Fish& fish = *caught.fish;
  if (caught.isNew)
    ShowFishNotification(
        fish.Title() + TranslationsManager::GetText("fish.notice.unlocked", " Unlocked!"),
        fish.Icon());
  // A first catch passes both tests and is announced twice, first as unlocked and then as a
  // record.
  if (caught.isNew || caught.isRecord)
    ShowFishNotification(
        fish.Title() + TranslationsManager::GetText("fish.notice.record", " New Record!"),
        fish.Icon());
}

void FishingState::ShowFishNotification(std::string text, std::shared_ptr<engine::Sprite> icon) {
  // The notification about a fish is shown for this many seconds.
  constexpr float DisplayTime = 3;
  connector()->notification->Tell(std::move(text), std::move(icon), DisplayTime);
}

void FishingState::ShowStatus() {
  auto& view = *connector();
  const FishingManager& game = Manager::Get<FishingManager>();
  const auto& rules = Gameplay::ModelManager::Of<FishingModule>();
  const Label pull{"fishing.status.pull", rules.FishingStatusPull()},
      wait{"fishing.status.wait", rules.FishingStatusWait()},
      fight{"fishing.status.fight", rules.FishingStatusFight()},
      again{"fishing.status.throw", rules.FishingStatusThrow()},
      success{"fishing.status.success", rules.FishingStatusSuccess()},
      trashCaught{"fishing.status.success.trash", rules.FishingStatusSuccessTrash()},
      trashLost{"fishing.status.break.trash", rules.FishingStatusBreakTrash()},
      tooStrong{"fishing.status.too.strong", rules.FishingStatusTooStrong()},
      lost{"fishing.status.break", rules.FishingStatusBreak()},
      next{"fishing.tutorial.next", rules.FishingTutorialNext()};
  // `AskToHold` also stops the game, but the press that ends it goes on to the fight, so the
  // button keeps its usual label there.
  const bool lessonWaits = lesson_ == Lesson::ExplainBar || lesson_ == Lesson::Caught;
  auto say = [&](const Label& button, const Label& state) {
    SetLabel(*view.fishingButtonText, lessonWaits ? next : button);
    SetLabel(*view.fishingStateText, state);
  };
  // The pointer is followed only for a catch, an escape or a fight, not while waiting or at a
  // bite.
  const Fish* hooked = game.fishConfigOnHook().fish;
  // The first test that holds decides, so outcomes come before the fight, and the fight before a
  // bite.
  if (game.status() == FishingManager::SUCCESS)
    say(again, hooked->IsTrash() ? trashCaught : success);
  else if (game.fishBreaks())
    say(again, hooked->IsTrash()                               ? trashLost
               : game.rod() < hooked->minimalRodRequirements() ? tooStrong
                                                               : lost);
  else if (game.fight())
    say(fight, game.rod() < hooked->minimalRodRequirements() ? tooStrong : fight);
  else if (game.fishOnHook())
    say(pull, pull);
  else
    say(wait, wait);

  if (const bool isAsked = game.fishOnHook() || lessonWaits; isAsked != view.pullPulse->Enabled())
    view.pullPulse->SetEnabled(isAsked);
  view.miniGamePanel->SetActive(game.fight());
  if (game.fight()) ShowFight(*game.fight());
}

void FishingState::ShowFight(const BarFight& fight) {
  auto& view = *connector();
  // Anchors are fractions of the track: a middle of 0.5 and a width of 0.2 give 0.4 to 0.6.
  // Nothing is clamped here.
  auto moveHandle = [](engine::Area& handle, float middle, float width) {
    handle.anchor = {{middle - width / 2, 0}, {middle + width / 2, 1}};
  };
  moveHandle(*view.miniGameRodHandle, fight.Bar(), fight.rules().bar);
  moveHandle(*view.miniGameFishHandle, fight.Mark(), fight.rules().mark);
  view.miniGameRodHandleImage->color = fight.IsOnMark() ? view.RodNearColor : view.RodFarColor;
  view.progress->fillAmount = fight.Progress() / 100;
  // A kind of fish that was never caught has a neutral icon.
  const Fish& fish = *Manager::Get<FishingManager>().fishConfigOnHook().fish;
  // The neutral icon is the widget's initial sprite, so it must be saved before the first
  // overwrite.
  if (!unknownFish_) unknownFish_ = view.miniGameFishIcon->sprite;
  view.miniGameFishIcon->sprite =
      Manager::Get<FishingManager>().IsCatched(fish) ? fish.Icon() : unknownFish_;
}

// The tutorial

bool FishingState::Teach(bool pressed) {
  using enum Lesson;
  FishingManager& game = Manager::Get<FishingManager>();
  // One call advances by at most one lesson, so a single press cannot skip a text.
  switch (lesson_) {
    case Hello:
      if (game.fishOnHook()) lesson_ = Strike;
      return false;
    case Strike:
      if (game.fight()) lesson_ = ExplainBar;
      return false;
    case ExplainBar:
      if (pressed) lesson_ = AskToHold;
      return true;
    case AskToHold:
      if (pressed) lesson_ = Fight;
      // The press that ends this lesson is passed on, and the game resumes in the same update.
      return !pressed;
    case Fight:
      // If the fish escapes, the lesson stays at `Fight` until a later catch.
      if (game.status() == FishingManager::SUCCESS) {
        game.FinishTutorial();
        lesson_ = Caught;
      }
      return false;
    case Caught:
      if (pressed) lesson_ = MoreFish;
      return true;
    case MoreFish:
      if (pressed) lesson_ = None;
      // The press that closes the last text also reaches the game.
      return false;
    case None:
      break;
  }
  return false;
}

void FishingState::ShowLesson() {
  auto& view = *connector();
  view.tutorialContent->SetActive(lesson_ != Lesson::None);
  const auto& rules = Gameplay::ModelManager::Of<FishingModule>();
  const std::array texts{&rules.FishingTutorial1Title, &rules.FishingTutorial2Title,
                         &rules.FishingTutorial3Title, &rules.FishingTutorial4Title,
                         &rules.FishingTutorial5Title, &rules.FishingTutorial6Title,
                         &rules.FishingTutorial7Title};
  // `None` is 0 and has no text, so it must not reach the index `number - 1`.
  if (lesson_ == Lesson::None) return;
  const BarFight* fight = Manager::Get<FishingManager>().fight();
  // While the bar is off the mark, the lesson `Fight` (5) shows the text of `AskToHold` (4), which
  // is `texts[3]`, and returns to its own once the bar is back.
  const bool isOffMark = lesson_ == Lesson::Fight && fight && !fight->IsOnMark();
  const auto number = std::size_t(isOffMark ? Lesson::AskToHold : lesson_);
  const std::string key = "fishing.tutorial.popup." + std::to_string(number);
  SetLabel(*view.tutorialText, {key, (*texts[number - 1])()});
}

}  // namespace States
