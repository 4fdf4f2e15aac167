#include "nights/hunger.h"

#include "combat/health.h"
#include "engine/core/clock.h"
#include "framework/config/translations_manager.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"

REGISTER_COMPONENT(Hunger)

void Hunger::Set(float feed) {
  const int before = int(stomach_->feed);
  stomach_->feed = std::clamp(feed, 0.0f, maxFeed);
  if (int(stomach_->feed) != before) stomach_.Save();
}

void Hunger::Feed(int quantity) { Set(feedLevel() + float(quantity) * DEFAULT_FOOD_VALUE); }
void Hunger::WakeUp() { Set(std::max(feedLevel(), maxFeed / 2)); }

void Hunger::Warn() {
  using namespace Common::Managers;
  constexpr float Seconds = 4;
  Manager::Get<ToastManager>().ShowToast(
      TranslationsManager::GetText("hunger.warning",
                                   "You are hungry! By day apples fall from the trees."),
      Seconds);
}

void Hunger::OnFrame() {
  constexpr float HP_LOSS_PER_SECOND = 0.1f, HP_LOSS_INTERVAL = 5, LITTLE = 20;
  if (!States::IsPlaying()) return;
  const float before = feedLevel();
  Set(before - lossPerSecond * engine::Clock::Delta());
  if (before >= LITTLE && feedLevel() < LITTLE) Warn();
  starves_ = feedLevel() > 0 ? 0 : starves_ + engine::Clock::Delta();
  if (starves_ < HP_LOSS_INTERVAL) return;
  starves_ = 0;
  if (auto* health = Owner().GetInParents<Health>())
    health->OnHit(HP_LOSS_PER_SECOND * HP_LOSS_INTERVAL);
}
