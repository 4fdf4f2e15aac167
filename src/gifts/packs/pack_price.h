#pragma once

#include <functional>
#include <string_view>

#include "engine/core/describe.h"

/// What the player gives for a pack: "Coins:250", "Tickets:5", or "Video:1" for a reward of the
/// publisher's. Most are gifts.
struct PackPrice {
  enum class Kind { Free, Coins, Tickets, Video };
  Kind kind = Kind::Free;
  int count = 0;

  PackPrice() = default;
  /// What can't be read is free.
  explicit PackPrice(std::string_view text);

  /// Takes it and calls `give`, perhaps later; what both store is stored together. Who has too
  /// little keeps it, and is shown where there is more.
  void Pay(const std::function<void()>& give) const;
};
DESCRIBE_ENUM_IN(PackPrice, Kind, Free, Coins, Tickets, Video)
