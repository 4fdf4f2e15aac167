#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "common/core/stored_record.h"

/// The times for which something was paid: days, or seconds. However the clock is set, none is paid
/// twice, and a time that was set by mistake keeps nobody waiting.
class PaidTimes {
 public:
  /// At least so many must lie between two payments.
  PaidTimes(const std::string& key, std::int64_t interval) : times_(key), interval_(interval) {}
  void SetInterval(std::int64_t interval) { interval_ = std::max<std::int64_t>(interval, 1); }

  /// The first time from now on that can be paid. Ask for it now and then: who sets the clock back
  /// behind the last payment begins to wait anew.
  std::int64_t Next(std::int64_t now) {
    if (!times_->empty() && now < times_->back()) Add(now);
    for (std::int64_t next = now;;) {
      auto near = std::ranges::find_if(
          *times_, [&](std::int64_t paid) { return std::abs(next - paid) < interval_; });
      if (near == times_->end()) return next;
      next = *near + interval_;
    }
  }
  bool Any() const { return !times_->empty(); }
  bool Has(std::int64_t time) const { return std::ranges::count(*times_, time) > 0; }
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
