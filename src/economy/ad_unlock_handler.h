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
  /// Sets the flag, and stores it.
  void SetNoAds(bool free);
  /// Reads the flag from the store, as far as the payment method allows. Returns true if the game
  /// is ads-free by that method.
  bool UpdateAdsUnlock();
  /// Opens the screen that removes ads for watching videos, if that is the payment method.
  void TryToUnlockAds();
  /// Adds to the stored total of videos that were watched to remove ads or earned on an offer wall.
  static void CountWatchedVideos(int videos);

  std::vector<const engine::Type*> GetDependencies() override;
  void Init() override { UpdateAdsUnlock(); }
};
DESCRIBE_ENUM_IN(AdUnlockHandler, EPaymentsMethod, simpleIaps, advancedIaps, unlockForAds)
