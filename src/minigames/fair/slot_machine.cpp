/*
 * Runs a slot machine in two parts: one turns the reels and drops the winnings, the other seats
 * the player, takes the fee and carries a multiplier from spin to spin. The first use seats the
 * player, and each further use asks for a fee and then spins. The result is drawn before the reels
 * move and returns through a callback once they have stopped, when it is paid out. Until then the
 * spin stays listed as owed, so that a recreated machine can repeat it.
 */
#include "minigames/fair/slot_machine.h"

#include <set>

#include "common/core/fill_in.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"
#include "interactive/pickups.h"
#include "player/inventory/tickets_manager.h"
#include "player/progress/progress_counter.h"
#include "screens/popups/toast_manager.h"

REGISTER_COMPONENT(SpinableMachineController)
REGISTER_COMPONENT(SpinableMachine)

using Common::Managers::Manager, Common::Managers::TranslationsManager, Common::Utils::FillIn;
using engine::vec3;
using Gameplay::Audio::GameSound, Gameplay::Audio::MixersManager;

namespace {
bool WinsMultiplier(const RewardsConfig& rewards, const SpinResult& spin) {
  // `symbol` is looked up without a check, so callers test `spin.win` first.
  return rewards.resourcesId[spin.symbol].rewardType == RewardSettings::RewardType::Multiplier;
}

/// Shows a toast at once in place of the current one. Queued toasts would lag behind fast spins.
void ReplaceToast(const std::string& text, float seconds = 2) {
  auto& toasts = Manager::Get<ToastManager>();
  toasts.HideNotificationImmediately();
  if (!text.empty()) toasts.ShowToast(text, seconds);
}

/// The positions of the machines with a spin that the player has paid for and that hasn't ended. A
/// machine can't store this itself, because it is recreated whenever the blocks around it change.
std::set<std::string>& OwedSpins() {
  static std::set<std::string> cells;
  return cells;
}
}  // namespace

// The reels

void SpinableMachineController::Spin(OnSpinDone onSpinDone) {
  if (isSpinning_ || rewardsConfig.slotsCount() < 2) return;
  isSpinning_ = true;
  StartRoutine(
      Turn(RandomSlots(rewardsConfig, winType, int(slotsReal.size())), std::move(onSpinDone)));
}

engine::Routine SpinableMachineController::Turn(SpinResult spin, OnSpinDone onSpinDone) {
  const float markAngle = 360.0f / float(rewardsConfig.slotsCount());
  for (std::size_t reel = 0; reel < slotsReal.size(); ++reel) ShowSpinning(reel, true);
  co_await engine::Seconds(animationDuratuion);
  for (std::size_t reel = 0; reel < slotsReal.size(); ++reel) {
    co_await engine::Seconds(0.2f);
    ShowSpinning(reel, false);
    vec3 angles(0);
    angles[int(rotateAxis)] = markAngle * float(spin.symbols[reel]);
    slotsReal[reel]->SetLocalAngles(angles);
    MixersManager::Play(GameSound::HIT_DIRT);
  }
  co_await engine::Seconds(0.3f);
  // Cleared before the callback, so that code run from there finds the reels free again.
  isSpinning_ = false;
  onSpinDone(spin);
}

void SpinableMachineController::ShowSpinning(std::size_t reel, bool spinning) {
  // The lists of blurred reels and animators may be shorter than the list of real reels. A reel
  // without a blurred twin stays visible while it spins.
  if (reel < slotsBlured.size()) {
    slotsBlured[reel]->SetActive(spinning);
    slotsReal[reel]->SetActive(!spinning);
  }
  if (reel < slotsAnimators.size()) slotsAnimators[reel]->SetBool("Spin", spinning);
}

// Returns the multiplier for the next spin. For a multiplier symbol, `rewardId` is the factor
// itself: wins of 2 and then 3 give 6, and a following win of 4 resources drops 24. That win, like
// any loss, sets the multiplier back to 1.
int SpinableMachineController::PayOut(const SpinResult& spin, int multiplier) const {
  if (!spin.win) return 1;
  MixersManager::Play(GameSound::DANCE_CHEER);
  const int rewardId = rewardsConfig.resourcesId[spin.symbol].rewardId;
  if (WinsMultiplier(rewardsConfig, spin)) return multiplier * rewardId;
  const int count = rewardsConfig.WinCount(winType, spin.count) * multiplier;
  for (int i = 0; i < count; ++i)
    Pickups::Drop(ResourcePickup(rewardId), Owner().Position() - Owner().Right(), vec3(0, 3, 0));
  return 1;
}

// The machine

void SpinableMachine::Init() {
  // Repeats a paid spin that was cut short, without a new fee. Its result is drawn afresh.
  if (OwedSpins().contains(voxelInfo.GetGlobalIndex())) Spin();
}

void SpinableMachine::OnFrame() {
  if (seated_ && !player_) Quit();
}

void SpinableMachine::OnUse() {
  if (machine->isSpinning()) return;
  if (!player_) return SitDown();
  TicketsManager::TakeEntranceFeeIfPossible(
      [self = engine::Ref<SpinableMachine>(*this)] {
        if (!self) return;
        self->Spin();
        // The first paid spin of a sitting just clears the message about the chances. Later ones
        // show the remaining tickets.
        if (!std::exchange(self->hasPaid_, true) || !Manager::Contains<TicketsManager>())
          return ReplaceToast("");
        ReplaceToast(
            FillIn(TranslationsManager::GetText("slotmachine.tickets", "Tickets left: {0}"),
                   Manager::Get<TicketsManager>().ownedTickets()),
            1);
      },
      !hasPaid_);
}

void SpinableMachine::SitDown() {
  if (!player_.Take(*playerPosition, [this] { Quit(); })) return;
  seated_ = true;
  multiplier_ = 1;
  const SpinChances chances = machine->Chances();
  ReplaceToast(FillIn(TranslationsManager::GetText("slotmachine.chances", "Of 100 spins {0} win."),
                      engine::RoundToInt(100 * chances.win)) +
                   " " +
                   FillIn(TranslationsManager::GetText("slotmachine.chances.full",
                                                       "{0} of them are a full row."),
                          engine::RoundToInt(100 * chances.fullRow)),
               4);
}

void SpinableMachine::Spin() {
  // Listed before the reels start, and removed only in `OnSpinDone`.
  OwedSpins().insert(voxelInfo.GetGlobalIndex());
  machine->Spin([self = engine::Ref<SpinableMachine>(*this)](const SpinResult& spin) {
    if (self) self->OnSpinDone(spin);
  });
}

void SpinableMachine::OnSpinDone(const SpinResult& spin) {
  OwedSpins().erase(voxelInfo.GetGlobalIndex());
  ProgressCounter::get()->Increment(Countables::MINIGAMES_PLAYED);
  multiplier_ = machine->PayOut(spin, multiplier_);
  if (!spin.win)
    ReplaceToast(TranslationsManager::GetText("slotmachine.lost", "Not this time!"));
  else if (WinsMultiplier(machine->rewardsConfig, spin))
    ReplaceToast(TranslationsManager::GetText("slotmachine.multiplier",
                                              "Nice! Spin again for a higher reward!"));
  else
    ReplaceToast(TranslationsManager::GetText("slotmachine.win", "You've won!"));
}

// A spin under way isn't cancelled: it still ends and pays out with the current multiplier, which
// is reset only on sitting down.
void SpinableMachine::Quit() {
  seated_ = hasPaid_ = false;
  player_.LetGo();
}
