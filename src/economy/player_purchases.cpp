#include "economy/player_purchases.h"

#include "economy/video_package_module.h"
#include "engine/core/clock.h"
#include "framework/config/model_manager.h"
#include "ports/soft_currency.h"

namespace Store = engine::Store;

namespace {
constexpr auto VideosLeftKey = "video.current.videos";

const Common::Managers::VideoPackageModule& Rules() {
  return Gameplay::ModelManager::Of<Common::Managers::VideoPackageModule>();
}
std::int64_t Now() { return static_cast<std::int64_t>(engine::Clock::UtcNow()); }
}  // namespace

PlayerPurchases::VideoTime PlayerPurchases::GetVideoInformation() {
  const std::int64_t now = Now(), whole = Rules().TimeToResetCounter();
  auto& times = *timesOfRestores_;
  if (!times.empty() && times.front() <= now) {
    times.clear();
    timesOfRestores_.Save();
  }
  const int all = Rules().GetMaxNumberOfAds();
  if (times.empty()) return {0, all};
  // Nobody waits longer than the whole time when the clock was set back.
  if (times.front() > now + whole) {
    times = {now + whole};
    timesOfRestores_.Save();
  }
  return {static_cast<int>(times.front() - now), Store::GetInt(VideosLeftKey, all)};
}

bool PlayerPurchases::ViewVideoForCurrency(int coins) {
  const int stored = GetVideoInformation().numberOfAds;
  if (stored < 1) return false;
  Store::Together([&] {
    Store::Set(VideosLeftKey, stored - 1);
    const std::int64_t last = timesOfRestores_->empty() ? Now() : timesOfRestores_->back();
    timesOfRestores_->push_back(last + Rules().TimeToResetCounter());
    timesOfRestores_.Save();
    SoftCurrency::get().OnSoftCurrencyChange(coins);
  });
  return true;
}
