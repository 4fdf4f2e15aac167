#include <set>

#include "common/core/fill_in.h"
#include "engine/core/clock.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"
#include "interactive/interactive_object.h"
#include "interactive/pickups.h"
#include "minigames/fair/at_machine.h"
#include "minigames/fair/slots.h"
#include "player/inventory/tickets_manager.h"
#include "player/progress/progress_counter.h"
#include "screens/popups/toast_manager.h"

using engine::vec3;
using Gameplay::Audio::GameSound;

/// Turns reels, each with the symbols around its axis, and stops one after another.
class SpinableMachineController : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Object>> slotsReal;  // the first symbol looks ahead
  RewardsConfig rewardsConfig;
  WinType winType = WinType::AlwaysMax;
  float animationDuration = 1;  // seconds before the first stops
  DESCRIBE(SpinableMachineController, engine::Component, slotsReal, rewardsConfig, winType,
           animationDuration)
  REQUIRED(slotsReal, rewardsConfig)

  std::function<void(const Spin&)> onSpinDone;
  bool isSpinning() const { return isSpinning_; }

  void Start() {
    if (isSpinning_ || rewardsConfig.slotsCount() < 2) return;
    isSpinning_ = true;
    StartRoutine(Turn(RandomSlots(rewardsConfig, winType, static_cast<int>(slotsReal.size()))));
  }

  void OnFrame() override {
    for (std::size_t reel = stopped_; isSpinning_ && reel < slotsReal.size(); ++reel) {
      const float angle = engine::Clock::Time() * -900 - 47.0f * static_cast<float>(reel);
      slotsReal[reel]->SetLocalAngles({std::fmod(angle, 360.0f), 0, 0});
    }
  }

 private:
  engine::Routine Turn(Spin spin) {
    stopped_ = 0;
    co_await engine::Seconds(animationDuration);
    for (std::size_t reel = 0; reel < slotsReal.size(); ++reel) {
      co_await engine::Seconds(0.2f);
      const float markAngle = 360.0f / static_cast<float>(rewardsConfig.slotsCount());
      slotsReal[reel]->SetLocalAngles({markAngle * static_cast<float>(spin.symbols[reel]), 0, 0});
      stopped_ = reel + 1;
      Gameplay::Audio::MixersManager::Play(GameSound::HIT_DIRT);
    }
    co_await engine::Seconds(0.3f);
    isSpinning_ = false;
    if (onSpinDone) onSpinDone(spin);
  }

  bool isSpinning_ = false;
  std::size_t stopped_ = 0;  // reels
};
REGISTER_COMPONENT(SpinableMachineController)

/// The player sits down at it and pays for each spin. It tells him his chances first.
class SpinableMachine : public InteractiveObject {
 public:
  engine::Ref<SpinableMachineController> machine;
  engine::Ref<engine::Object> playerPosition;  // of his eyes
  DESCRIBE(SpinableMachine, InteractiveObject, machine, playerPosition)
  REQUIRED(machine, playerPosition)

  void OnStart() override {
    machine->onSpinDone = [this](const Spin& spin) { OnSpinDone(spin); };
  }

  void OnFrame() override {
    if (seated_ && !player_) Quit();
  }

  void OnUse() override {
    if (machine->isSpinning()) return;
    if (!player_) {
      if (!player_.Take(*playerPosition, [this] { Quit(); })) return;
      seated_ = true;
      multiplier_ = 1;
      Say("slotmachine.chances", "Of 20 spins 5 win, 3 of them a full row", 4);
    } else {
      TicketsManager::TakeEntranceFeeIfPossible(
          [self = engine::Ref<SpinableMachine>(*this)] {
            if (!self) return;
            Owed().insert(self->Place());
            self->machine->Start();
            if (std::exchange(self->hasPaid_, true)) self->TellTickets();
          },
          !hasPaid_);
    }
  }

 private:
  static void Say(const char* key, const char* fallback, float seconds = 2) {
    using Common::Managers::Manager, Common::Managers::TranslationsManager;
    Manager::Get<ToastManager>().ShowToast(TranslationsManager::GetText(key, fallback), seconds);
  }

  static void TellTickets() {
    using Common::Managers::Manager, Common::Managers::TranslationsManager, Common::Utils::FillIn;
    if (!Manager::Contains<TicketsManager>()) return;
    const auto words = TranslationsManager::GetText("slotmachine.tickets", "Tickets left: {0}");
    Manager::Get<ToastManager>().ShowToast(
        FillIn(words, Manager::Get<TicketsManager>().ownedTickets()), 1);
  }

  /// A paid spin ends, even if the machine is made anew meanwhile, since blocks around it change.
  void Init() override {
    if (Owed().contains(Place())) machine->Start();
  }
  static std::set<std::string>& Owed() {
    static std::set<std::string> cells;
    return cells;
  }
  std::string Place() const { return voxelInfo.GetGlobalIndex(); }

  void OnSpinDone(const Spin& spin) {
    Owed().erase(Place());
    const RewardsConfig& rewards = machine->rewardsConfig;
    ProgressCounter::get()->Increment(Countables::MINIGAMES_PLAYED);
    if (!spin.win) {
      multiplier_ = 1;
      return Say("slotmachine.lost", "Not this time!");
    }
    Gameplay::Audio::MixersManager::Play(GameSound::DANCE_CHEER);
    const RewardSettings& reward = rewards.resourcesId[spin.symbol];
    if (reward.rewardType == RewardSettings::RewardType::Multiplier) {
      multiplier_ *= reward.rewardId;
      return Say("slotmachine.multiplier", "Nice! Spin again for a higher reward!");
    }
    const int count =
        rewards.WinCount(machine->winType, spin.count) * std::exchange(multiplier_, 1);
    for (int i = 0; i < count; ++i)
      Pickups::Drop(ResourcePickup(reward.rewardId), Owner().Position() - Owner().Right(),
                    vec3(0, 3, 0));
    Say("slotmachine.win", "You've won!");
  }

  void Quit() {
    seated_ = hasPaid_ = false;
    player_.LetGo();
  }

  AtMachine player_;
  bool seated_ = false, hasPaid_ = false;
  int multiplier_ = 1;
};
REGISTER_COMPONENT(SpinableMachine)
