#pragma once

#include <functional>

#include "framework/managers/manager.h"

/// The player's tickets, which unlock blueprints, finish them at once, and pay for the fair's
/// machines. They are kept in the inventory as a resource that is never found in the world.
class TicketsManager : public Common::Managers::Manager {
 public:
  using Action = std::function<void()>;

  int ticketResourceId = 11;  // the id that tickets have in the catalogue of resources
  DESCRIBE(TicketsManager, Manager, ticketResourceId)

  int ownedTickets() const;
  /// Adds tickets to the inventory, or removes them if `change` is negative.
  void AddTickets(int change);
  /// Takes the price and calls `onPaid`, storing both changes together. Returns false, and does
  /// nothing, if the player has too few.
  bool Spend(int price, const Action& onPaid);
  /// Like Spend, but a player with too few tickets is offered the missing ones and then pays.
  void SpendOrOffer(int price, const Action& onPaid);

  /// Opens the popup that offers more tickets. `then` is called after the player got them.
  void OnAddTickets(Action then = {});
  /// Charges the fee of a machine and calls `onSuccess` once it is paid. A player with too few
  /// tickets is offered more, the first time for free. With `asks` false, no confirmation is shown.
  void TakeEntranceFee(Action onSuccess, bool asks = true);
  /// Calls TakeEntranceFee, or `useAction` at once in an edition without tickets.
  static void TakeEntranceFeeIfPossible(Action useAction, bool asks = true);

  void Init() override {}

 private:
  struct Offer {
    int tickets = 0;
    int coins = 0;  // the price; with 0 the tickets are the reward for a video instead
    Action then;    // called after the player got the tickets; may be empty
  };
  /// Makes an offer of as many bundles as it takes to reach `price` tickets.
  Offer OfferToReach(int price, Action then) const;
  void Show(const Offer& offer);
  void Buy(const Offer& offer);
  void ConfirmFee(int fee, Action onSuccess);
};
