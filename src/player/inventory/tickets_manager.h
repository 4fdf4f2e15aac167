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
  /// Takes `price` tickets and calls `onPaid`, storing both changes together. Returns false, and
  /// does nothing, if the player has too few.
  bool Spend(int price, const Action& onPaid);
  /// Takes `price` tickets and calls `onPaid`. A player with too few is first offered more, and
  /// pays only after getting them.
  void SpendOrOffer(int price, const Action& onPaid);

  /// Opens the popup that offers more tickets. `then` is called after the player got them.
  void OnAddTickets(Action then = {});
  /// Charges a machine's fee in tickets and calls `onSuccess` once it is paid. A player with too
  /// few is offered more, the first time for no coins. With `asks` false, a player who has enough
  /// pays without confirming.
  void TakeEntranceFee(Action onSuccess, bool asks = true);
  /// Charges a machine's fee as TakeEntranceFee does, and calls `useAction` once it is paid. In an
  /// edition without tickets it calls `useAction` at once.
  static void TakeEntranceFeeIfPossible(Action useAction, bool asks = true);

  void Init() override {}

 private:
  struct Offer {
    int tickets = 0;
    int coins = 0;  // the price of the tickets; 0 means they are the reward for watching a video
    Action then;    // called after the player got the tickets; may be empty
  };
  /// Returns an offer of as many bundles as the player needs in order to own `price` tickets.
  Offer OfferToReach(int price, Action then) const;
  void Show(const Offer& offer);
  void Buy(const Offer& offer);
  void ConfirmFee(int fee, Action onSuccess);
};
