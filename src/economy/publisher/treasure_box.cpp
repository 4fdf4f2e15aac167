/*
 * Runs a small pressing game for a daily reward: presses push a slider up while OnFrame drains it,
 * and reaching a random mark sends a request through RM. isFinish_ freezes both the presses and
 * the drain while an answer is awaited. A payout leads to Open, which leaves the box finished; any
 * other answer leads to Close, which deals a new round.
 */
#include "economy/publisher/treasure_box.h"

#include "common/core/calendar.h"
#include "economy/paid_times.h"
#include "economy/publisher/rm.h"
#include "engine/core/math.h"
#include "framework/audio/mixers_manager.h"
#include "ports/daily_chest.h"
#include "ports/soft_currency.h"

REGISTER_COMPONENT(TreasureBoxManager)

namespace {
PaidTimes OpenedDays() { return {"treasure.box.opened", 1}; }

bool UpdateAvailable() {
  return DailyChest::get().GetCurrentReward() > 0 && OpenedDays().UpdateNext(Today()) == Today();
}
}  // namespace

void TreasureBoxManager::OnStart() {
  if (!UpdateAvailable()) return Owner().SetActive(false);
  button->clicked.Add(*this, [this] { OnClickOpenBox(); });
  Close();
}

void TreasureBoxManager::Close() {
  isFinish_ = false;
  BoxSlider->max = MaxValue;
  BoxSlider->Set(0);
  // With MaxValue 12, a press adds 0.6 to 3.6 and the mark lies between 3.6 and 8.4. Both stay
  // fixed until the next Close.
  randomIncrement_ = engine::Random::Range(0.05f, 0.3f) * MaxValue;
  triggerValue_ = engine::Random::Range(0.3f, 0.7f) * MaxValue;
  mark->anchor.min.x = mark->anchor.max.x = triggerValue_ / MaxValue;
}

void TreasureBoxManager::OnFrame() {
  if (!isFinish_) BoxSlider->Set(BoxSlider->value - engine::Clock::UnscaledDelta() * LostSpeed);
}

void TreasureBoxManager::OnClickOpenBox() {
  if (isFinish_) return;
  BoxSlider->Set(BoxSlider->value + randomIncrement_);
  if (BoxSlider->value < triggerValue_) return;
  isFinish_ = true;
  // The callback holds a Ref, because the shop may be closed before the answer comes.
  RM::PostReward(
      "TreasureBox",
      [self = engine::Ref<TreasureBoxManager>(this)](bool granted) {
        // The day is checked again because it may have been used up since the request was made.
        const int coins = granted && UpdateAvailable() ? DailyChest::get().GetCurrentReward() : 0;
        // Paying and marking the day share one transaction, and run even if the box is gone.
        if (coins > 0)
          engine::Store::Transaction([&] {
            SoftCurrency::get().OnSoftCurrencyChange(coins);
            OpenedDays().Add(Today());
          });
        if (!self) return;
        if (coins > 0)
          self->Open(coins);
        else
          self->Close();
      },
      [this] { Close(); });
}

void TreasureBoxManager::Open(int coins) {
  prize->text = "+" + std::to_string(coins);
  box->SetTrigger("Open");
  Gameplay::Audio::MixersManager::Play("chest_open");
  for (engine::Object* used : {&BoxSlider->Owner(), &button->Owner()}) used->SetActive(false);
  tomorrow->SetActive(true);
}
