#pragma once

#include <algorithm>
#include <cstdint>

#include "engine/core/clock.h"
#include "engine/store/store.h"

/// A moment that is kept in the store as whole seconds since 1970; 0 means never.
struct StoredTime {
  const char* key;

  static std::int64_t Now() { return static_cast<std::int64_t>(engine::Clock::UtcNow()); }

  /// Returns the stored time in seconds since 1970, or 0 if it was never set. It is read as
  /// unsigned, so it lasts beyond the year 2038.
  std::int64_t Get() const { return static_cast<std::uint32_t>(engine::Store::GetInt(key)); }
  void Set(std::int64_t time) const { engine::Store::Set(key, static_cast<int>(time)); }
  void SetToNow() const { Set(Now()); }
  /// Returns the seconds since the stored moment, or since 1970 if it was never set; 0 if the clock
  /// was set back behind it.
  std::int64_t Elapsed() const { return std::max<std::int64_t>(Now() - Get(), 0); }
  /// The same, but a moment that the clock was set back behind is moved to now first, so that no
  /// wait exceeds its length.
  std::int64_t UpdateElapsed() const {
    if (Get() > Now()) SetToNow();
    return Elapsed();
  }
};
