#pragma once

#include "common/core/port.h"

namespace Common::Managers {

/// Saves the blocks of the loaded world. GameCallbacksManager calls it.
struct BlocksSaver : Port<BlocksSaver> {
  virtual ~BlocksSaver() = default;
  /// Writes the changed chunks to the store, so that they survive a crash. The changes are still
  /// discarded if the player leaves the world without saving.
  virtual void KeepChanges() {}
  /// Saves all changed chunks, spread over several frames.
  virtual void SaveWorld() {}
  /// Saves all changed chunks before it returns.
  virtual void SaveWorldInstant() {}
};

/// Saves the records that features keep for the loaded world. GameCallbacksManager calls it.
struct WorldSettingsSaver : Port<WorldSettingsSaver> {
  virtual ~WorldSettingsSaver() = default;
  /// Writes the world's changed records to the store, so that they survive a crash. The changes are
  /// still discarded if the player leaves the world without saving.
  virtual void KeepChanges() {}
  virtual void SaveWorldSettings() {}
};

}  // namespace Common::Managers
