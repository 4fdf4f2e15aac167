#pragma once

#include "framework/managers/game_callbacks.h"

namespace Common::Managers {

/// Saves at intervals while a world is open, and when the game is closed. Between saves the store
/// keeps a consistent snapshot of land, inventory, coins and quests, from which a killed game
/// resumes.
class AutoSavingManager : public Manager {
 public:
  static constexpr float FREQUENT_SAVE_INTERVAL = 120,
                         INFREQUENT_SAVE_INTERVAL_AND = 299;  // game seconds between autosaves
  DESCRIBE(AutoSavingManager, Manager)

  static constexpr float infrequentSaveInterval() { return INFREQUENT_SAVE_INTERVAL_AND; }

  void Init() override;
  void OnFrame() override;
  void OnQuit() override;
  /// Warns the player again if saving is still failing. Call it after giving them something.
  void ResetSaveWarning() { failed_ = false; }

 private:
  /// Warns the player once when writing to the disk starts to fail.
  void WarnIfNotSaved();

  double nextFrequentSaveTime_ = 0, nextInfrequentSaveTime_ = 0;
  bool failed_ = false;  // whether the last write of the saved game to the disk failed
};

}  // namespace Common::Managers
