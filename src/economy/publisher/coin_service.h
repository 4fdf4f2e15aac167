// A server may keep the player's coins, so that he has one purse wherever he plays. Who brings one
// derives from CoinService. Without it, as on a desktop, the purse is on this machine alone.
#pragma once

#include <functional>
#include <optional>

#include "common/core/port.h"
#include "engine/core/object.h"

/// Coins that the player earned, or spent if it is below 0.
struct CurrencyDiff {
  int id = 0;  // counted from 0 on each machine
  int change = 0;
  int timestamp = 0;  // UTC, when the first of them changed hands
  DESCRIBE(CurrencyDiff, void, id, change, timestamp)
};

struct CoinService : Common::Port<CoinService> {
  /// How many the player has now, all reported changes counted; none if the answer doesn't tell.
  using Confirmed = std::function<void(std::optional<int> coins)>;
  virtual ~CoinService() = default;

  virtual bool IsThere() { return false; }
  /// A change is reported again until it is confirmed, after the next start, too. It always has the
  /// same id then, and counts once. Number 0 is what was in the purse before there was a service.
  virtual void Report(const CurrencyDiff& /*change*/, const Confirmed& /*confirmed*/) {}
};

/// Stands beside the purse and reports what changes in it, one after the other. A change is told
/// only when it is on the disk: a killed game never earns twice what the service knows already.
class CoinQueue : public engine::Component {
 public:
  static constexpr double SecondsToAnswer = 30;
  DESCRIBE(CoinQueue, engine::Component)

  void OnCreated() override;
  /// Nothing is remembered before the first contact with a service.
  void Add(int change);
  void OnFrame() override;

 private:
  void OnInformSuccess(int id, std::optional<int> coins);

  int firstOfThisRun_ = 0;  // earlier changes may have been reported by a killed game
  int growing_ = -1;        // the change that still takes others in; those of earlier runs don't
  bool writing_ = false;
  double next_ = 0;  // when to look at it again
};
