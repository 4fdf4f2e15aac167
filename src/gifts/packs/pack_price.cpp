#include "gifts/packs/pack_price.h"

#include "common/core/conversions.h"
#include "economy/publisher/rm.h"
#include "engine/core/log.h"
#include "player/inventory/tickets_manager.h"
#include "ports/soft_currency.h"

PackPrice::PackPrice(std::string_view text) {
  if (text.empty()) return;
  const auto colon = text.find(':');
  const int read = colon == text.npos ? 0 : ToInt(text.substr(colon + 1), 0);
  for (const auto& [name, value] : NamedValues(Kind()))
    if (read > 0 && EqualIgnoringCase(name, Trimmed(text.substr(0, colon)))) {
      kind = value;
      count = read;
      return;
    }
  engine::Log::Error("\"", text, "\" is no price of a pack");
}

void PackPrice::Pay(const std::function<void()>& give) const {
  using Common::Managers::Manager;
  switch (kind) {
    case Kind::Coins:
      return SoftCurrency::get().TryToBuySomething(count, give);
    case Kind::Video:
      return RM::PostReward("Pack", [give](bool granted) {
        if (granted) give();
      });
    case Kind::Tickets:
      if (!Manager::Contains<TicketsManager>()) return give();
      if (auto& tickets = Manager::Get<TicketsManager>(); !tickets.Spend(count, give))
        tickets.OnAddTickets();
      return;
    case Kind::Free:
      return give();
  }
}
