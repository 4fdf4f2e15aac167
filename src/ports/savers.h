#pragma once

#include "common/core/port.h"

namespace Common::Managers {

/// Whoever keeps the blocks of the world.
struct BlocksSaver : Port<BlocksSaver> {
  virtual ~BlocksSaver() = default;
  /// Hands what changed to the store. The world can still be left unsaved.
  virtual void KeepChanges() {}
  /// Stores every changed chunk, spread over some time.
  virtual void SaveWorld() {}
  /// The same before the call returns.
  virtual void SaveWorldInstant() {}
};

/// Whoever keeps what features remember of the world.
struct WorldSettingsSaver : Port<WorldSettingsSaver> {
  virtual ~WorldSettingsSaver() = default;
  /// As with the blocks.
  virtual void KeepChanges() {}
  virtual void SaveWorldSettings() {}
};

}  // namespace Common::Managers
