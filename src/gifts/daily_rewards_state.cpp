/*
 * Shows the calendar, lets the player open today's box and then closes itself. ShowDays rebuilds
 * all the tiles, and AddDay keeps the tile that can be claimed in today_, which decides whether
 * the claim button is shown. Claim gives the reward first and only then starts the Open routine,
 * which plays the animation, launches the gifts and pops the screen.
 */
#include "gifts/daily_rewards_state.h"

#include "common/core/calendar.h"
#include "common/core/fill_in.h"
#include "common/scene/any_press.h"
#include "engine/animation/animator.h"
#include "engine/canvas/canvas.h"
#include "engine/core/log.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "gifts/new_player.h"
#include "gifts/whats_new_pop_up_state.h"

REGISTER_COMPONENT(DailyRewardsItem)

namespace States {

REGISTER_COMPONENT(DailyRewardsStateConnector)
REGISTER_COMPONENT(DailyRewardsState)

using Common::Managers::Manager, Common::Managers::StateMachineManager;
using Common::Managers::TranslationsManager, Common::Utils::FillIn;

namespace {
constexpr auto LastShown =
    "DRLastShown";  // store key: the day on which the calendar was last opened

DailyRewardsManager& Days() { return Manager::Get<DailyRewardsManager>(); }
}  // namespace

// ShowDays stores LastShown however the calendar was opened, so opening it by hand also prevents
// an automatic opening on that day. Contains is checked before Days(), which needs the manager.
bool DailyRewardsState::WantsToOpen(Moment moment) {
  if (IsNewPlayer() || engine::Store::GetInt(LastShown) == Today() ||
      !Manager::Contains<DailyRewardsManager>() || !Days().hasRewardToday())
    return false;
  if (moment != Moment::Arrival) return moment == Moment::Rest;
  return !Manager::Get<StateMachineManager>().GetStateInstance<WhatsNewPopUpState>().wasOpen();
}

void DailyRewardsState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  connector()->claimButton->clicked.Add(*this, [this] { Claim(); });
  ShowDays();
}

void DailyRewardsState::UpdateState() {
  PellmorScreen::UpdateState();
  // A rebuild during the opening would destroy the tile that Open is still using.
  if (shownOn_ != Today() && !opening_) ShowDays();  // a new day began
}

void DailyRewardsState::ShowDays() {
  shownOn_ = Today();
  engine::Store::Set(LastShown, static_cast<int>(shownOn_));
  opening_ = false;
  // AddDay sets this again only if a reward waits today.
  today_ = {};
  DailyRewardsStateConnector& view = *connector();
  // All children are destroyed, so the tile that serves as the pattern must not be a child of
  // `days`.
  for (engine::Object* tile : view.days->Children()) engine::Destroy(tile);
  for (const auto& box : Days().FiltredRewardConfigs()) AddDay(box);
  view.claimButton->Owner().SetActive(today_);
}

void DailyRewardsState::AddDay(const DailyRewardsManager::RewardConfig& box) {
  DailyRewardsStateConnector& view = *connector();
  engine::Object& copy = engine::Instantiate(view.dayTile->Owner(), view.days.Get());
  copy.SetName(engine::Join("day", box.day));
  copy.SetActive(true);
  auto& tile = *copy.Get<DailyRewardsItem>();
  tile.dayText->text =
      FillIn(TranslationsManager::GetText("daily.rewards.day", "Day {0}"), box.day);
  tile.contentText->text = std::to_string(box.count);
  // The icons begin with kind 1, so kind 6 takes index 5. A kind beyond the list gets the last
  // icon.
  tile.contentSprite->sprite =
      rewardsSprites[std::clamp<int>(box.id, 1, rewardsSprites.size()) - 1];
  // With 5 colours, day 6 gets the first one again.
  tile.paper->color = tile.lidPaper->color = boxColors[(box.day - 1) % boxColors.size()];
  const bool taken = Days().WasClaimed(box);
  // The day alone is not enough: it still matches after the claim, when there is nothing left to
  // open.
  const bool today = box.day == Days().todayRewardConfig().day && Days().hasRewardToday();
  tile.selectedOk->SetActive(taken);
  tile.glow->SetActive(today);
  copy.Find("box/lid")->SetActive(!taken);
  constexpr float MissedAlpha = 0.35f;
  // On day 4, an unclaimed day 3 is dimmed, while days 4 and 5 stay fully visible.
  if (!taken && box.day < Days().daysInRowWrapped())
    copy.Get<engine::CanvasGroup>()->alpha = MissedAlpha;
  if (!today) return;
  today_ = tile;
  copy.GetInChildren<engine::Animator>()->SetBool("waiting", true);
  copy.Get<engine::Button>()->clicked.Add(*this, [this] { Claim(); });
}

void DailyRewardsState::Claim() {
  // The reward is given before the animation starts, so closing the screen early does not lose it.
  // A second press gets an empty list and starts no second routine.
  if (Gifts gifts = Days().Claim(); !gifts.empty()) StartRoutine(Open(std::move(gifts)));
}

// The gifts are taken by value, so that they live in the routine across its waits.
engine::Routine DailyRewardsState::Open(Gifts gifts) {
  opening_ = true;
  connector()->claimButton->Owner().SetActive(false);
  today_->Owner().GetInChildren<engine::Animator>()->SetTrigger("Open");
  Gameplay::Audio::MixersManager::Play("chest_open");
  co_await engine::RealSeconds(0.2);
  if (!today_) co_return;  // the player closed the screen
  ShowGifts(gifts, *today_->Owner().Get<engine::Area>());
  co_await engine::RealSeconds(1.2);
  co_await AnyPress::Pause();  // a player who still clicks would dig in the land
  auto& screens = Manager::Get<StateMachineManager>();
  // The calendar may have been closed or covered during the waits; without this check, another
  // screen could be popped.
  if (today_ && screens.currentState() == this) screens.PopState();
}

}  // namespace States
