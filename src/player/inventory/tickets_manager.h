#pragma once

#include <functional>

#include "framework/managers/manager.h"

/// The player's tickets: they open plans, build them at once, and pay for the machines of the fair.
/// They lie in the inventory, as a resource that is never found in the world.
class TicketsManager : public Common::Managers::Manager {
 public:
  static constexpr int ticketResourceId = 20;
  DESCRIBE(TicketsManager, Manager)

  int ownedTickets() const;
  /// Some earned, or lost if it is below 0.
  void AddTickets(int change);
  /// Takes the price and calls `onPaid`; what both store is stored together. False, and nothing
  /// happens, if the player has too few.
  bool Spend(int price, const std::function<void()>& onPaid);

  /// The same, but who has too few is offered as many as he lacks, and pays at once.
  void SpendOrOffer(int price, const std::function<void()>& onPaid);

  /// Offers the player more of them. `then` leads back to what he needs them for, once he has some.
  void OnAddTickets(std::function<void()> then = {});
  /// Asks the player for the fee of a machine and calls `onSuccess` when it is paid. Who has too
  /// little is offered more; the first ones are a present, so that nobody makes a machine in vain.
  /// Who has just paid and goes on needn't be asked again.
  void TakeEntranceFee(std::function<void()> onSuccess, bool asks = true);
  /// The same; in a game without tickets the machines are free.
  static void TakeEntranceFeeIfPossible(std::function<void()> useAction, bool asks = true);

  void Init() override {}

 private:
  /// So many times the usual number, for so many coins each time.
  void Offer(int price, std::function<void()> then, int times = 1);
};
