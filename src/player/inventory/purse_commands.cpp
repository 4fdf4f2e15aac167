// How a walkthrough and developers look into the player's purse, and fill it.
#include "common/core/conversions.h"
#include "economy/abstract_soft_currency_manager.h"
#include "economy/currency_shop_state.h"
#include "engine/walkthrough/command.h"
#include "framework/devtools/dev_fragment.h"
#include "player/inventory/tickets_manager.h"
#include "ports/soft_currency.h"

namespace {
using Common::Managers::Manager;

const engine::Command commands[] = {
    {"coins", "that the player has; or CHANGE: earns as many, or loses them",
     [](const engine::Words& words) {
       if (words.Count()) SoftCurrency::get().OnSoftCurrencyChange(ToInt(words[0], 0));
       return std::to_string(SoftCurrency::get().GetSoftCurrency());
     }},
    {"tickets", "the same for tickets",
     [](const engine::Words& words) {
       auto& tickets = Manager::Get<TicketsManager>();
       if (words.Count()) tickets.AddTickets(ToInt(words[0], 0));
       return std::to_string(tickets.ownedTickets());
     }},
    {"machine", "asks for the fee of a machine, as at a fair",
     [](const engine::Words&) {
       TicketsManager::TakeEntranceFeeIfPossible([] {});
       return "";
     }},
    {"shop", "opens the shop of coins",
     [](const engine::Words&) {
       Manager::Get<Common::Managers::StateMachineManager>().PushState<States::CurrencyShopState>();
       return "";
     }},
};

const States::DevButton purse{111, [] { return "Add geld (20k)"; },
                              [] { SoftCurrency::get().OnSoftCurrencyChange(20000); },
                              [] { return Manager::Contains<AbstractSoftCurrencyManager>(); }};
}  // namespace
