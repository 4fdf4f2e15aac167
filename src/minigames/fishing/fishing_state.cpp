#include "minigames/fishing/fishing_state.h"

#include "combat/health.h"
#include "combat/weapons/armed_player.h"
#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "framework/config/model_manager.h"
#include "guides/tutorial_states.h"
#include "minigames/fishing/fishing_module.h"
#include "minigames/fishing/lake_navigator.h"
#include "player/player.h"
#include "ports/survival.h"
#include "screens/play/play.h"
#include "sky/sun_controller.h"

namespace States {

REGISTER_COMPONENT(FishingStateConnector)
REGISTER_COMPONENT(FishingState)

using Common::Managers::FishingModule;
using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

namespace {
struct Words {
  std::string_view key;
  const std::string& english;
};
void Say(TranslateText& text, const Words& words) {
  if (text.translationKey == words.key) return;
  text.translationKey = words.key;
  text.defaultText = words.english;
  text.ForceRefresh();
}
}  // namespace

void FishingState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  connector()->returnButton->clicked.Add(*this, [this] { OnReturn(); });
  connector()->fishCatchedStats->HideFishStats();
  const auto* place = dynamic_cast<FishingStateStartParameter*>(parameter.get());
  engine::Camera* camera = CameraHandle::Main();
  if (const Player* player = Player::get(); player && camera) {
    const engine::vec3 water =
        place ? place->water : player->Feet() + player->Owner().Forward() * 5.0f;
    body_ = engine::Instantiate(angler)->Get<PlayerFishingController>();
    body_->StartFishing(water, *camera);
    if (auto* lakes = engine::FindFirst<LakeNavigator>())
      Manager::Get<FishingManager>().water = lakes->GetCurrentLakeBatch(water);
  }
  held_ = shown_ = false;
  untilPress_ = 0;
  ShowLesson(Manager::Get<FishingManager>().isTutorialFinished() ? 0 : 1);
  Manager::Get<FishingManager>().FishingButtonClicked();  // throws
}

void FishingState::FinishState() {
  Manager::Get<FishingManager>().EndFishing();
  if (body_) engine::Destroy(&body_->Owner());
  PellmorScreen::FinishState();
}

void FishingState::OnReturn() {
  Manager::Get<StateMachineManager>().PopState();
  auto& game = Manager::Get<FishingManager>();
  if (game.isTutorialFinished() && !game.isTutorialPopupFinished()) StartRoutine(TellMore());
}

/// He first finds himself back on the shore.
engine::Routine FishingState::TellMore() {
  co_await engine::RealSeconds(0.7);
  auto& screens = Manager::Get<StateMachineManager>();
  if (IsPlaying() && screens.ContainsState(engine::Type::Of<AfterTutorialPopUpState>()))
    screens.PushState<AfterTutorialPopUpState>();
}

void FishingState::UpdateState() {
  constexpr float TimeToLook = 1;  // seconds
  PellmorScreen::UpdateState();
  if (!CanStay()) return OnReturn();
  const float seconds = engine::Clock::Delta();
  const bool holds = connector()->fightFishingButton->pressed();
  const bool pressed = holds && !std::exchange(held_, holds) && untilPress_ <= 0;
  held_ = holds;
  untilPress_ -= seconds;
  FishingManager& game = Manager::Get<FishingManager>();
  if (!Teach(pressed)) {
    if (pressed) game.FishingButtonClicked();
    game.Pass(seconds, holds);
  }
  body_->pulls = holds && game.fight();
  const bool caught = game.status() == FishingManager::SUCCESS;
  if (std::exchange(shown_, caught) != caught) {
    if (caught) {
      untilPress_ = TimeToLook;
      connector()->fishCatchedStats->ShowFishStats(game);
    } else {
      connector()->fishCatchedStats->HideFishStats();
    }
  }
  ShowStatus();
}

bool FishingState::CanStay() const {
  const Player* player = Player::get();
  if (!player || !body_ || !body_->IsNearWater()) return false;
  const auto* health = player->Owner().Get<Health>();
  return !Survival::get().isTimeToFight() && !(health && health->IsDead());
}

// What is seen

void FishingState::ShowStatus() {
  auto& view = *connector();
  const FishingManager& game = Manager::Get<FishingManager>();
  const auto& words = Gameplay::ModelManager::Of<FishingModule>();
  const Words pull{"fishing.status.pull", words.FishingStatusPull()},
      wait{"fishing.status.wait", words.FishingStatusWait()},
      fight{"fishing.status.fight", words.FishingStatusFight()},
      again{"fishing.status.throw", words.FishingStatusThrow()},
      success{"fishing.status.success", words.FishingStatusSuccess()},
      trashCaught{"fishing.status.success.trash", words.FishingStatusSuccessTrash()},
      trashLost{"fishing.status.break.trash", words.FishingStatusBreakTrash()},
      tooStrong{"fishing.status.too.strong", words.FishingStatusTooStrong()},
      lost{"fishing.status.break", words.FishingStatusBreak()};
  auto say = [&](const Words& button, const Words& state) {
    Say(*view.fishingButtonText, button);
    Say(*view.fishingStateText, state);
  };
  const Fish* hooked = game.fishConfigOnHook().fish;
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

  if (const bool bites = game.fishOnHook(); bites != view.pullPulse->Enabled())
    view.pullPulse->SetEnabled(bites);
  view.miniGamePanel->SetActive(game.fight());
  if (game.fight()) ShowFight(*game.fight());
}

void FishingState::ShowFight(const BarFight& fight) {
  auto& view = *connector();
  auto place = [](engine::Area& handle, float middle, float width) {
    handle.anchor = {{middle - width / 2, 0}, {middle + width / 2, 1}};
  };
  place(*view.miniGameRodHandle, fight.Bar(), fight.rules().bar);
  place(*view.miniGameFishHandle, fight.Mark(), fight.rules().mark);
  view.miniGameRodHandleImage->color = fight.IsOnMark() ? view.RodNearColor : view.RodFarColor;
  view.progress->fillAmount = fight.Progress() / 100;
  // Who was never caught stays a secret.
  const Fish& fish = *Manager::Get<FishingManager>().fishConfigOnHook().fish;
  if (!unknownFish_) unknownFish_ = view.miniGameFishIcon->sprite;
  view.miniGameFishIcon->sprite =
      Manager::Get<FishingManager>().IsCatched(fish) ? fish.Icon() : unknownFish_;
}

// The lesson

bool FishingState::Teach(bool pressed) {
  enum { None, Hello, Strike, Bar, Pull, Green, Caught, More };
  const FishingManager& game = Manager::Get<FishingManager>();
  auto next = [&](bool when) {
    if (when) ShowLesson(lesson_ == More ? None : lesson_ + 1);
  };
  switch (lesson_) {
    case Hello:
      next(game.fishOnHook());
      return false;
    case Strike:
      next(game.fight());
      return false;
    case Bar:
      next(pressed);
      return true;
    case Pull:
      next(pressed);
      return !pressed;
    case Green:
      if (game.status() == FishingManager::SUCCESS) {
        Manager::Get<FishingManager>().FinishTutorial();
        next(true);
      }
      return false;
    case Caught:
      next(pressed);
      return true;
    case More:
      next(pressed);
      return false;
    default:
      return false;
  }
}

void FishingState::ShowLesson(int lesson) {
  lesson_ = lesson;
  auto& view = *connector();
  view.tutorialContent->SetActive(lesson > 0);
  const auto& words = Gameplay::ModelManager::Of<FishingModule>();
  const std::array texts{&words.FishingTutorial1Title, &words.FishingTutorial2Title,
                         &words.FishingTutorial3Title, &words.FishingTutorial4Title,
                         &words.FishingTutorial5Title, &words.FishingTutorial6Title,
                         &words.FishingTutorial7Title};
  if (lesson == 0) return;
  const std::string key = "fishing.tutorial.popup." + std::to_string(lesson);
  Say(*view.tutorialText, {key, (*texts[std::size_t(lesson) - 1])()});
}

}  // namespace States
