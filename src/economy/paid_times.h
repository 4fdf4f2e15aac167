#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "common/core/stored_record.h"

/// A stored list of the times at which a reward was paid, in any one unit such as days or seconds.
/// It keeps the reward from being paid twice when the clock is set back and forth, and a clock that
/// was far in the future by mistake doesn't block later rewards.
class PaidTimes {
 public:
  /// `key` is the store key of the list; `interval` is the least time between two payments.
  PaidTimes(const std::string& key, std::int64_t interval) : times_(key), interval_(interval) {}
  void SetInterval(std::int64_t interval) { interval_ = std::max<std::int64_t>(interval, 1); }

  /// Returns the earliest time, from `now` on, at which the reward can be paid. If the clock was
  /// set back behind the last payment, it records `now` as paid, so the wait begins again.
  std::int64_t UpdateNext(std::int64_t now) {
    if (!times_->empty() && now < times_->back()) Add(now);
    for (std::int64_t next = now;;) {
      auto near = std::ranges::find_if(
          *times_, [&](std::int64_t paid) { return std::abs(next - paid) < interval_; });
      if (near == times_->end()) return next;
      next = *near + interval_;
    }
  }
  bool Has(std::int64_t time) const { return std::ranges::count(*times_, time) > 0; }
  /// Records and stores that the reward was paid at `now`. Only the last 100 times are kept.
  void Add(std::int64_t now) {
    constexpr std::size_t Remembered = 100;
    times_->push_back(now);
    if (times_->size() > Remembered) times_->erase(times_->begin());
    times_.Save();
  }

 private:
  Common::Utils::StoredRecord<std::vector<std::int64_t>> times_;
  std::int64_t interval_;
};
