/*
 * Derives the stock of free packages from two stored values: the refill times and the number left.
 * GetVideoInformation works out both numbers, and ViewVideoForCurrency takes one package from that
 * result.
 */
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
  const std::int64_t now = Now(), wait = Rules().TimeToResetCounter();
  refills_.SetInterval(wait);
  // The list holds refill times, which lie one wait ahead, so now is shifted by the same wait.
  // With a refill at 1600 and a wait of 600, at 1200 UpdateNext(1800) gives 2200, so 400 seconds
  // are left.
  const std::int64_t secondsLeft = refills_.UpdateNext(now + wait) - (now + wait);
  const int all = Rules().GetMaxNumberOfAds();
  return {static_cast<int>(secondsLeft), secondsLeft > 0 ? Store::GetInt(VideosLeftKey, all) : all};
}

bool PlayerPurchases::ViewVideoForCurrency(int coins) {
  const VideoTime stock = GetVideoInformation();
  if (stock.numberOfAds < 1) return false;
  Store::Transaction([&] {
    if (stock.seconds == 0) refills_.Add(Now() + Rules().TimeToResetCounter());
    Store::Set(VideosLeftKey, stock.numberOfAds - 1);
    SoftCurrency::get().OnSoftCurrencyChange(coins);
  });
  return true;
}
