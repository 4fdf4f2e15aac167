#include "nights/hunger.h"

#include "combat/health.h"
#include "engine/core/clock.h"
#include "screens/play/play.h"

REGISTER_COMPONENT(Hunger)

void Hunger::Set(float feed) {
  const int before = int(stomach_->feed);
  stomach_->feed = std::clamp(feed, 0.0f, maxFeed);
  if (int(stomach_->feed) != before) stomach_.Save();
}

void Hunger::Feed(int quantity) { Set(feedLevel() + float(quantity) * DEFAULT_FOOD_VALUE); }
void Hunger::WakeUp() { Set(std::max(feedLevel(), maxFeed / 2)); }

void Hunger::OnFrame() {
  constexpr float HP_LOSS_PER_SECOND = 0.1f, HP_LOSS_INTERVAL = 5;
  if (!States::IsPlaying()) return;
  Set(feedLevel() - lossPerSecond * engine::Clock::Delta());
  starves_ = feedLevel() > 0 ? 0 : starves_ + engine::Clock::Delta();
  if (starves_ < HP_LOSS_INTERVAL) return;
  starves_ = 0;
  if (auto* health = Owner().GetInParents<Health>())
    health->OnHit(HP_LOSS_PER_SECOND * HP_LOSS_INTERVAL);
}
