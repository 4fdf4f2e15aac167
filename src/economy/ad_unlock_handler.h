#pragma once

#include "framework/managers/manager.h"

/// Keeps the ads-free flag from run to run. While it is set, no ads are shown, and many settings
/// modules lift their limits: all blocks are free, for example.
class AdUnlockHandler : public Common::Managers::Manager {
 public:
  /// How the player gets rid of ads. Only `unlockForAds`, by watching videos, is offered by the
  /// game itself; with the other two, a phone's shop must set the flag in each run.
  enum class EPaymentsMethod { simpleIaps, advancedIaps, unlockForAds };
  EPaymentsMethod paymentMethod = EPaymentsMethod::unlockForAds;
  DESCRIBE(AdUnlockHandler, Manager, paymentMethod)

  bool IsAdsFree() const;
  /// Makes the game ads-free, or with false brings the ads back, and stores that.
  void SetNoAds(bool free);
  /// Restores the ads-free flag from the store, if videos are the payment method or the edition
  /// never has ads. Returns true if the game is ads-free, but never for a purchase by
  /// `advancedIaps`.
  bool UpdateAdsUnlock();
  /// Opens the screen that removes ads for watching videos, if that is the payment method.
  void TryToUnlockAds();
  /// Adds to the stored total of videos that were watched to remove ads or earned on an offer wall.
  static void CountWatchedVideos(int videos);

  std::vector<const engine::Type*> GetDependencies() override;
  void Init() override { UpdateAdsUnlock(); }
};
DESCRIBE_ENUM_IN(AdUnlockHandler, EPaymentsMethod, simpleIaps, advancedIaps, unlockForAds)
