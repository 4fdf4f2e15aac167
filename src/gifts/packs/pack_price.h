#pragma once

#include <functional>
#include <string_view>

#include "engine/core/describe.h"

/// The price of a pack. Its text form is "Coins:250", "Tickets:5", or "Video:1" for a rewarded
/// video.
struct PackPrice {
  enum class Kind { Free, Coins, Tickets, Video };
  Kind kind = Kind::Free;
  int count = 0;

  PackPrice() = default;
  /// Parses a price such as "Coins:250". An empty text means free. So does a malformed one, which
  /// is logged as an error.
  explicit PackPrice(std::string_view text);

  /// True if the player pays with coins or tickets.
  bool IsPaid() const { return kind == Kind::Coins || kind == Kind::Tickets; }
  /// Takes the price and calls `give`, for a video only once it was watched. A player who can't pay
  /// is shown the coin shop or the offer of tickets instead.
  void Pay(const std::function<void()>& give) const;
};
DESCRIBE_ENUM_IN(PackPrice, Kind, Free, Coins, Tickets, Video)
