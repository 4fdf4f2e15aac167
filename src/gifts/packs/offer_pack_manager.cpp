#include "gifts/packs/offer_pack_manager.h"

#include "engine/core/clock.h"
#include "framework/config/model_manager.h"
#include "framework/managers/total_playtime_manager.h"
#include "framework/stats/stats_manager.h"
#include "gifts/packs/offer_settings_module.h"

REGISTER_COMPONENT(OfferPackManager)

using Common::Managers::OfferSettingsModule, Common::Managers::StatsManager;
using Common::Managers::TotalPlaytimeManager;

namespace {
constexpr auto CurrentPack = "offerpack.current";  // the surprise that waits

const OfferSettingsModule& Rules() { return Gameplay::ModelManager::Of<OfferSettingsModule>(); }
std::int64_t Now() { return static_cast<std::int64_t>(engine::Clock::UtcNow()); }
std::int64_t ValidTime(int number) {
  return number == OfferPackManager::Surprise
             ? Rules().GetOfferPackValidTime()
             : Rules().GetDynamicStarterPackAvaliabilityTime(number);
}
int MostShows(int number) {
  return number == OfferPackManager::Surprise ? 1 : Rules().GetDynamicStarterPackMaxShows(number);
}
}  // namespace

void OfferPackManager::Init() {
  // Earlier versions counted the packs that a player had taken.
  constexpr auto Taken = "currentdynamicstarterpack";
  const int count = std::min(engine::Store::GetInt(Taken), Rules().GetNrOfDynamicStarterPacks());
  if (count <= 0) return;
  for (int pack = 0; pack < count; ++pack) waiting_->taken.push_back(pack);
  waiting_.Save();
  engine::Store::Delete(Taken);
}

int OfferPackManager::NextFrom(int number) const {
  const int count = Rules().GetNrOfDynamicStarterPacks();
  for (int i = 0; i < count; ++i) {
    const int next = (std::max(number, 0) + i) % count;
    if (!std::ranges::count(waiting_->taken, next) &&
        OfferPackDefinition(Rules().GetActiveStarterPack(next)).IsValid())
      return next;
  }
  return Surprise;
}

void OfferPackManager::Wait(int number, std::int64_t since) {
  waiting_->number = number;
  waiting_->since = since;
  waiting_.Save();
  engine::Store::Delete(CurrentPack);
}

std::optional<OfferPackManager::Offer> OfferPackManager::GetCurrentOffer() {
  if (!Rules().AreStarterPacksEnabled() ||
      TotalPlaytimeManager::GetTotalPlaytime() < Rules().GetStarterPackShowDelay())
    return {};
  const std::int64_t now = Now();
  int number = NextFrom(waiting_->number);
  taken_.SetInterval(number == Surprise ? Rules().GetOfferPackShowDelayBetween()
                                        : Rules().GetDynamicStarterPackDelay(number));
  if (taken_.Next(now) != now) return {};
  if (waiting_->since == 0 || number != waiting_->number) {
    Wait(number, now);
  } else if (now < waiting_->since) {  // the clock was set back: it has its whole time again
    waiting_->since = now;
    waiting_.Save();
  } else if (GetSecondsToEnd() == 0) {
    Wait(number = NextFrom(number + 1), now);
  }
  if (number != Surprise)
    return Offer{number, OfferPackDefinition(Rules().GetActiveStarterPack(number)),
                 PackPrice(Rules().GetStarterPackPrice(number))};
  if (!Rules().AreOfferPacksEnabled()) return {};
  Offer offer{Surprise, CurrentSurprise(), {}};
  return offer.pack.packItems.empty() ? std::nullopt : std::optional(std::move(offer));
}

std::int64_t OfferPackManager::GetSecondsToEnd() const {
  return std::max<std::int64_t>(waiting_->since + ValidTime(waiting_->number) - Now(), 0);
}

OfferPackDefinition OfferPackManager::CurrentSurprise() {
  OfferPackDefinition pack(engine::Store::GetText(CurrentPack));
  // What was in it may have been bought meanwhile.
  if (pack.IsValid()) return pack;
  using enum PackItemType;
  pack = OfferPackDefinition::FillWithPseudoRandom(
      {WorldItem, Clothes, Blocks, SoftCurrency, AditionalBlocks});
  engine::Store::Set(CurrentPack, pack.ToParsable());
  return pack;
}

bool OfferPackManager::ShouldShowOfferPack() {
  const auto offer = GetCurrentOffer();
  return offer && std::ranges::count(waiting_->shown, offer->number) < MostShows(offer->number);
}
void OfferPackManager::OnOfferPackShown(int number) {
  if (std::ranges::count(waiting_->shown, number) >= MostShows(number)) return;
  waiting_->shown.push_back(number);
  waiting_.Save();
}

Gifts OfferPackManager::GrantPack(const Offer& offer) {
  Gifts gifts;
  engine::Store::Together([&] {
    for (const auto& item : offer.pack.packItems) {
      const Gifts pictures = item->Pictures();
      gifts.insert(gifts.end(), pictures.begin(), pictures.end());
      item->GrantItem();
    }
    taken_.Add(Now());
    std::erase(waiting_->shown, offer.number);
    if (offer.number != Surprise) waiting_->taken.push_back(offer.number);
    Wait(NextFrom(offer.number + 1), 0);
  });
  engine::Store::WriteSoon();
  if (Contains<StatsManager>()) Get<StatsManager>().OfferPackBought(std::to_string(offer.number));
  return gifts;
}
