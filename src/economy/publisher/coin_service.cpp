#include "economy/publisher/coin_service.h"

#include "common/core/stored_record.h"
#include "economy/craft_soft_currency_manager.h"
#include "engine/core/clock.h"

REGISTER_COMPONENT(CoinQueue)

namespace Store = engine::Store;

namespace {
constexpr auto NextId = "diff_id_generator";

/// The queue of coin changes that the server hasn't confirmed. It is loaded from the store each
/// time, because a failed transaction restores the store, but no variables.
using Queue = Common::Utils::StoredRecord<std::vector<CurrencyDiff>>;
Queue Changes() { return Queue("queue_currency_diffs", Common::Utils::RecordForm::OneLine); }

int Append(Queue& changes, int change) {
  const int id = Store::GetInt(NextId);
  Store::Set(NextId, id + 1);
  changes->push_back({id, change, static_cast<int>(engine::Clock::UtcNow())});
  return id;
}
}  // namespace

void CoinQueue::OnCreated() { firstOfThisRun_ = Store::GetInt(NextId); }

void CoinQueue::Add(int change) {
  if (change == 0 || !Store::Has(NextId)) return;
  Queue changes = Changes();
  if (!changes->empty() && changes->back().id == openChangeId_)
    changes->back().change += change;
  else
    openChangeId_ = Append(changes, change);
  changes.Save();
}

void CoinQueue::OnFrame() {
  const double now = engine::Clock::SinceStart();
  if (writing_ || now < nextCheckAt_ || !CoinService::get().IsThere()) return;
  nextCheckAt_ = now + 1;
  Queue changes = Changes();
  if (!Store::Has(NextId)) {
    openChangeId_ = Append(changes, Owner().Get<CraftSoftCurrencyManager>()->GetSoftCurrency());
    changes.Save();
  }
  if (changes->empty()) return;
  const CurrencyDiff first = changes->front();
  if (first.id == openChangeId_) {
    openChangeId_ = -1;
    writing_ = true;
    return Store::WhenWritten([self = engine::Ref(*this)] {
      if (!self) return;
      self->writing_ = false;
      self->nextCheckAt_ = 0;
    });
  }
  nextCheckAt_ = now + SecondsToAnswer;
  CoinService::get().Report(first,
                            [self = engine::Ref(*this), id = first.id](std::optional<int> coins) {
                              if (self) self->OnInformSuccess(id, coins);
                            });
}

void CoinQueue::OnInformSuccess(int id, std::optional<int> coins) {
  Queue changes = Changes();
  // If the server has already confirmed this change, its repeated answer is out of date.
  if (std::erase_if(*changes, [&](const CurrencyDiff& change) { return change.id == id; }) == 0)
    return;
  Store::Transaction([&] {
    changes.Save();
    // The server's balance may already include changes from an earlier run of the game that are
    // still queued here. The balance is only taken over once all of these are confirmed.
    if (!coins || (!changes->empty() && changes->front().id < firstOfThisRun_)) return;
    for (const CurrencyDiff& unreported : *changes) *coins += unreported.change;
    Owner().Get<CraftSoftCurrencyManager>()->SaveSoftCurrency(*coins);
  });
  nextCheckAt_ = 0;
}
