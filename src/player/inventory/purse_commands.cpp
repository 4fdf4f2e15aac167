// Test-script commands and a developer button for coins and tickets.
#include "common/core/conversions.h"
#include "economy/abstract_soft_currency_manager.h"
#include "economy/currency_shop_state.h"
#include "engine/walkthrough/command.h"
#include "framework/devtools/dev_fragment.h"
#include "player/inventory/tickets_manager.h"
#include "ports/soft_currency.h"

namespace {
using Common::Managers::Manager;

// Both currency commands apply the optional change before they read the balance, so the returned
// number includes it: with 3 tickets, "tickets 4" returns "7". Without a word after the name, they
// only read.
const engine::Command commands[] = {
    {"coins", "tells how many coins the player has; or: CHANGE, adds or removes coins first",
     [](const engine::Words& words) {
       if (words.Count()) SoftCurrency::get().OnSoftCurrencyChange(ToInt(words[0], 0));
       return std::to_string(SoftCurrency::get().GetSoftCurrency());
     }},
    {"tickets", "tells how many tickets the player has; or: CHANGE, adds or removes tickets first",
     [](const engine::Words& words) {
       auto& tickets = Manager::Get<TicketsManager>();
       // AddTickets has no lower limit, unlike Spend, so a removal larger than the balance leaves
       // a count below 0.
       if (words.Count()) tickets.AddTickets(ToInt(words[0], 0));
       return std::to_string(tickets.ownedTickets());
     }},
    {"machine", "asks the player to pay the fee for a machine",
     [](const engine::Words&) {
       // The empty action stands for using the machine, so only the payment runs. `asks` keeps its
       // default, true, so a player with enough tickets is asked to confirm.
       TicketsManager::TakeEntranceFeeIfPossible([] {});
       return "";
     }},
    {"shop", "opens the coin shop",
     [](const engine::Words&) {
       Manager::Get<Common::Managers::StateMachineManager>().PushState<States::CurrencyShopState>();
       return "";
     }},
};

const States::DevButton purse{111, [] { return "Add geld (20k)"; },
                              [] { SoftCurrency::get().OnSoftCurrencyChange(20000); },
                              [] { return Manager::Contains<AbstractSoftCurrencyManager>(); }};
}  // namespace
