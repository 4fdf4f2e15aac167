#pragma once

#include "framework/managers/game_callbacks.h"

namespace Common::Managers {

/// Saves now and then while the player is in the world, and at once when the game is closed there.
/// What a killed game finds is newer: land, bag, purse and quests as they were at the store's last
/// writing, all of the same moment.
class AutoSavingManager : public Manager {
 public:
  static constexpr float FREQUENT_SAVE_INTERVAL = 120,
                         INFREQUENT_SAVE_INTERVAL_AND = 299;  // game s
  DESCRIBE(AutoSavingManager, Manager)

  static constexpr float infrequentSaveInterval() { return INFREQUENT_SAVE_INTERVAL_AND; }

  void Init() override;
  void OnFrame() override;
  void OnQuit() override;

 private:
  /// The player learns once that the disk refuses.
  void TellWhetherItIsSaved();

  double nextFrequentSaveTime_ = 0, nextInfrequentSaveTime_ = 0;
  bool failed_ = false;  // the last time
};

}  // namespace Common::Managers
