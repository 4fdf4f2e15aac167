#pragma once

#include <cstdint>

#include "engine/core/clock.h"
#include "engine/store/store.h"

/// A moment that is kept in the store as whole seconds since 1970; 0 means never.
struct StoredTime {
  const char* key;

  static std::int64_t Now() { return static_cast<std::int64_t>(engine::Clock::UtcNow()); }

  /// Reads the store's 32 bits as unsigned, which lasts beyond the year 2038.
  std::int64_t Get() const { return static_cast<std::uint32_t>(engine::Store::GetInt(key)); }
  void Set(std::int64_t time) const { engine::Store::Set(key, static_cast<int>(time)); }
  void SetToNow() const { Set(Now()); }
  /// Returns the seconds since that moment. If the clock was set back behind it, the moment is
  /// moved to now, so that no wait ever lasts longer than its full length.
  std::int64_t Elapsed() const {
    if (Get() > Now()) SetToNow();
    return Now() - Get();
  }
};
