/*
 * Keeps the ticket balance as a resource count in the player's inventory, and runs the steps that
 * spend it or top it up. A payment first compares price and balance. If tickets are short, an
 * offer is worked out, shown in a popup and bought, and the function stored in the offer then
 * resumes the payment. A purchase for no coins also sets a stored flag, which TakeEntranceFee
 * reads to decide whether its next offer is free.
 */
#include "player/inventory/tickets_manager.h"

#include "common/core/fill_in.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "player/inventory/player_data.h"
#include "player/inventory/tickets_module.h"
#include "ports/soft_currency.h"
#include "screens/popups/generic_popup_state.h"

REGISTER_COMPONENT(TicketsManager)

using Common::Managers::StateMachineManager;
using Common::Managers::TicketsModule;
using Common::Managers::TranslationsManager;
using Common::Utils::FillIn;
using Popup = States::GenericPopupStateStartParameter;

namespace {
/// The store key that is set once the player has received free tickets.
constexpr const char* FreeTicketsTaken = "tickets.present.taken";

const TicketsModule& Settings() { return Gameplay::ModelManager::Of<TicketsModule>(); }
}  // namespace

int TicketsManager::ownedTickets() const {
  return PlayerData::get().playerItems.GetResourcesCount(ticketResourceId);
}

void TicketsManager::AddTickets(int change) {
  PlayerData::get().playerItems.AddResource(ticketResourceId, change);
}

bool TicketsManager::Spend(int price, const Action& onPaid) {
  // A price equal to the balance is accepted. The check comes before the transaction, so a refused
  // payment changes nothing.
  if (ownedTickets() < price) return false;
  engine::Store::Transaction([&] {
    // The tickets are gone before `onPaid` runs, so it sees the reduced balance. Work that
    // `onPaid` puts off until later isn't part of this transaction.
    AddTickets(-price);
    onPaid();
  });
  return true;
}

void TicketsManager::SpendOrOffer(int price, const Action& onPaid) {
  // The offer calls Spend again rather than just removing tickets, so the balance is checked once
  // more after the purchase. It copies `price` and `onPaid` because the popup outlasts this call.
  if (!Spend(price, onPaid))
    Show(OfferToReach(price, [this, price, onPaid] { Spend(price, onPaid); }));
}

void TicketsManager::OnAddTickets(Action then) {
  Show({Settings().GetTicketsForAd(), Settings().GetCoinsForTickets(), std::move(then)});
}

TicketsManager::Offer TicketsManager::OfferToReach(int price, Action then) const {
  // At least 1, since a setting of 0 would make the next line divide by zero.
  const int bundle = std::max(Settings().GetTicketsForAd(), 1);
  // Rounds up to whole bundles. With a price of 45, 3 tickets owned and bundles of 20, (42 + 19) /
  // 20 gives 3 bundles, so 60 tickets. Callers come here only when the balance is below the price,
  // so the result is at least 1.
  const int bundles = (price - ownedTickets() + bundle - 1) / bundle;
  return {bundles * bundle, bundles * Settings().GetCoinsForTickets(), std::move(then)};
}

void TicketsManager::Show(const Offer& offer) {
  auto popup = std::make_shared<States::WatchXAdsPopUpStateStartParameter>();
  constexpr int MaxPictures = 5;
  popup->voxelSpritesToUnlock.assign(std::min(offer.tickets, MaxPictures),
                                     engine::Load<engine::Sprite>("widgets/icons/ticket"));
  popup->reason = Common::Managers::StatsManager::AdReason::PELLMOR_CURRENCY;
  popup->rewardedTag = "Rewarded";
  popup->costsCoins = offer.coins > 0;
  popup->translationKey = popup->costsCoins ? "tickets.for.coins" : "watch.ad.get.tickets";
  popup->description =
      popup->costsCoins ? "These tickets cost {0} {coin|coins}" : "{0} {ticket|tickets} for you!";
  // Holds the number that the description counts: coins for a paid offer, otherwise tickets.
  popup->numberOfAdsNeeded = popup->costsCoins ? offer.coins : offer.tickets;
  popup->configWatchButton = Popup::Text(
      "", engine::Join(TranslationsManager::GetText("menu.get", "Get"), ' ', offer.tickets));
  popup->onSuccess = [this, offer](bool granted) {
    if (granted) Buy(offer);
  };
  Get<StateMachineManager>().PushState<States::WatchXAdsPopUpState>(popup);
}

void TicketsManager::Buy(const Offer& offer) {
  bool bought = false;
  const auto give = [&] {
    AddTickets(offer.tickets);
    // Set here and not when the offer is shown, so closing the popup doesn't use up the free
    // tickets.
    if (offer.coins == 0) engine::Store::Set(FreeTicketsTaken, 1);
    bought = true;
  };
  // Returning from the coin shop shows the same offer again instead of buying at once. The offer
  // is copied, while `give` refers to locals and so must run before Buy returns.
  const auto backFromShop = [this, offer] { Show(offer); };
  SoftCurrency::get().TryToBuySomething(offer.coins, give, {}, backFromShop);
  if (bought && offer.then) offer.then();
}

void TicketsManager::TakeEntranceFee(Action onSuccess, bool asks) {
  const int fee = Settings().GetTicketsForEntrance();
  if (ownedTickets() < fee) {
    // This leads to ConfirmFee, so a player who had to get tickets first is asked to confirm even
    // if `asks` is false.
    Offer offer = OfferToReach(fee, [this, fee, onSuccess] { ConfirmFee(fee, onSuccess); });
    if (!engine::Store::GetInt(FreeTicketsTaken)) offer.coins = 0;
    Show(offer);
  } else if (asks) {
    ConfirmFee(fee, std::move(onSuccess));
  } else {
    Spend(fee, onSuccess);
  }
}

void TicketsManager::ConfirmFee(int fee, Action onSuccess) {
  auto question = std::make_shared<Popup>();
  question->configureMessage = Popup::Text(
      "", FillIn(TranslationsManager::GetText("tickets.entrance.fee.message",
                                              "Pay {0} {ticket|tickets} to use this machine"),
                 fee));
  question->configureLeftButton = Popup::Button("menu.cancel", "Cancel");
  question->configureRightButton =
      Popup::Button("menu.ok", "OK", [this, fee, onSuccess = std::move(onSuccess)] {
        // Closes the question before paying, so that a screen opened by `onSuccess` isn't the one
        // that gets popped.
        Get<StateMachineManager>().PopState();
        Spend(fee, onSuccess);
      });
  Get<StateMachineManager>().PushState<States::GenericPopupState>(question);
}

void TicketsManager::TakeEntranceFeeIfPossible(Action useAction, bool asks) {
  if (Contains<TicketsManager>())
    Get<TicketsManager>().TakeEntranceFee(std::move(useAction), asks);
  else
    useAction();
}
