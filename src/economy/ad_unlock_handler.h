#pragma once

#include "framework/managers/manager.h"

/// Remembers from run to run that the player was given the whole game: then many modules of the
/// configuration answer generously.
class AdUnlockHandler : public Common::Managers::Manager {
 public:
  DESCRIBE(AdUnlockHandler, Manager)

  bool IsAdsFree() const;
  void SetNoAds(bool free);
  /// Offers to end all advertisements for some rewards that are asked for: "ads.adsleft" of them.
  void TryToUnlockAds();

  std::vector<const engine::Type*> GetDependencies() override;
  void Init() override;
};
