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
constexpr const char* PresentTaken = "tickets.present.taken";

const TicketsModule& Numbers() { return Gameplay::ModelManager::Of<TicketsModule>(); }
}  // namespace

int TicketsManager::ownedTickets() const {
  return PlayerData::get().playerItems.GetResourcesCount(ticketResourceId);
}

void TicketsManager::AddTickets(int change) {
  PlayerData::get().playerItems.AddResource(ticketResourceId, change);
}

bool TicketsManager::Spend(int price, const std::function<void()>& onPaid) {
  if (ownedTickets() < price) return false;
  engine::Store::Together([&] {
    AddTickets(-price);
    onPaid();
  });
  return true;
}

void TicketsManager::SpendOrOffer(int price, const std::function<void()>& onPaid) {
  if (Spend(price, onPaid)) return;
  const int atOnce = std::max(Numbers().GetTicketsForAd(), 1), missing = price - ownedTickets();
  Offer(
      Numbers().GetCoinsForTickets(), [this, price, onPaid] { SpendOrOffer(price, onPaid); },
      (missing + atOnce - 1) / atOnce);
}

void TicketsManager::OnAddTickets(std::function<void()> then) {
  Offer(Numbers().GetCoinsForTickets(), std::move(then));
}

void TicketsManager::Offer(int price, std::function<void()> then, int times) {
  const int each = std::exchange(price, price * times);
  const int tickets = Numbers().GetTicketsForAd() * times;
  auto offer = std::make_shared<States::WatchXAdsPopUpStateStartParameter>();
  constexpr int MostPictures = 5;
  offer->voxelSpritesToUnlock.assign(std::min(tickets, MostPictures),
                                     engine::Load<engine::Sprite>("widgets/icons/ticket"));
  offer->reason = Common::Managers::StatsManager::AdReason::PELLMOR_CURRENCY;
  offer->rewardedTag = "Rewarded";
  offer->translationKey = price ? "tickets.for.coins" : "watch.ad.get.tickets";
  offer->description =
      price ? "These tickets cost {0} {coin|coins}" : "{0} {ticket|tickets} for you!";
  offer->numberOfAdsNeeded = price ? price : tickets;
  offer->configWatchButton = Popup::Text("menu.get", "Get");
  offer->costsCoins = price > 0;
  offer->onSuccess = [this, tickets, price, each, times, then = std::move(then)](bool granted) {
    if (!granted) return;
    bool bought = false;
    SoftCurrency::get().TryToBuySomething(
        price,
        [&] {
          AddTickets(tickets);
          if (price == 0) engine::Store::Set(PresentTaken, 1);
          bought = true;
        },
        {}, [this, each, then, times] { Offer(each, then, times); });
    if (bought && then) then();
  };
  Get<StateMachineManager>().PushState<States::WatchXAdsPopUpState>(offer);
}

void TicketsManager::TakeEntranceFee(std::function<void()> onSuccess, bool asks) {
  const int fee = Numbers().GetTicketsForEntrance();
  if (ownedTickets() < fee)
    return Offer(engine::Store::GetInt(PresentTaken) ? Numbers().GetCoinsForTickets() : 0,
                 [this, onSuccess] { TakeEntranceFee(onSuccess); });
  if (!asks) return void(Spend(fee, onSuccess));
  auto question = std::make_shared<Popup>();
  question->configureMessage = Popup::Text(
      "", FillIn(TranslationsManager::GetText("tickets.entrance.fee.message",
                                              "Pay {0} {ticket|tickets} to use this machine"),
                 fee));
  question->configureLeftButton = Popup::Button("menu.cancel", "Cancel");
  question->configureRightButton =
      Popup::Button("menu.ok", "OK", [this, fee, onSuccess = std::move(onSuccess)] {
        Get<StateMachineManager>().PopState();
        Spend(fee, onSuccess);
      });
  Get<StateMachineManager>().PushState<States::GenericPopupState>(question);
}

void TicketsManager::TakeEntranceFeeIfPossible(std::function<void()> useAction, bool asks) {
  if (Contains<TicketsManager>())
    Get<TicketsManager>().TakeEntranceFee(std::move(useAction), asks);
  else
    useAction();
}
