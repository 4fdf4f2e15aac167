// A server can keep the player's coins, so that the balance is the same on all devices. The client
// of such a server derives from CoinService. Without one, as on a desktop, the coins are only kept
// locally.
#pragma once

#include <functional>
#include <optional>

#include "common/core/port.h"
#include "engine/core/object.h"

/// A change of the balance: positive for coins earned, negative for coins spent.
struct CurrencyDiff {
  int id = 0;  // the balance change's running number, from 0 on each machine
  int change = 0;
  /// When the first coins of this balance change were counted, in seconds since 1970.
  int timestamp = 0;
  DESCRIBE(CurrencyDiff, void, id, change, timestamp)
};

/// The port to a server that keeps the player's coins.
struct CoinService : Common::Port<CoinService> {
  /// The callback for the server's answer. `coins` is the balance after all reported changes, or
  /// empty if the answer doesn't include it.
  using Confirmed = std::function<void(std::optional<int> coins)>;
  virtual ~CoinService() = default;

  virtual bool IsThere() { return false; }
  /// Sends a change to the server. The game repeats it, also in later runs, until `confirmed` is
  /// called; the server must count each id once. Change 0 is the balance from before the first
  /// contact.
  virtual void Report(const CurrencyDiff& /*change*/, const Confirmed& /*confirmed*/) {}
};

/// Queues the changes of the balance and reports them to the CoinService, one at a time. A change
/// is reported only after it is on disk, so that a killed game can't earn it a second time. It sits
/// on the object of CraftSoftCurrencyManager.
class CoinQueue : public engine::Component {
 public:
  static constexpr double SecondsToAnswer = 30;
  DESCRIBE(CoinQueue, engine::Component)

  void OnCreated() override;
  /// Queues a change of the balance for the server. Does nothing if no CoinService has ever been
  /// there, in this or an earlier run.
  void Add(int change);
  void OnFrame() override;

 private:
  void OnInformSuccess(int id, std::optional<int> coins);

  /// The first balance change id of this run; lower ids may have been reported by an earlier run.
  int firstOfThisRun_ = 0;
  /// The id of the unsent balance change that new changes are merged into; -1 if there is none.
  int openChangeId_ = -1;
  bool writing_ = false;
  double nextCheckAt_ = 0;  // when the coin queue is next checked, in real seconds
};
