#include "gifts/packs/offer_pack_manager.h"

#include "engine/core/clock.h"
#include "framework/config/model_manager.h"
#include "framework/managers/connection_info_manager.h"
#include "framework/stats/stats_manager.h"
#include "gifts/packs/offer_settings_module.h"

REGISTER_COMPONENT(OfferPackManager)

using Common::Managers::ConnectionInfoManager, Common::Managers::OfferSettingsModule;
using Common::Managers::StatsManager;

namespace {
constexpr auto Number = "currentdynamicstarterpack",  // of the pack that comes next, from 0
    Shown = "currentdynamicstarterpacktimesshown",    // how often it opened by itself
    CurrentPack = "offerpack.current";                // the surprise that waits

const OfferSettingsModule& Rules() { return Gameplay::ModelManager::Of<OfferSettingsModule>(); }
std::int64_t Now() { return static_cast<std::int64_t>(engine::Clock::UtcNow()); }
int Next() { return engine::Store::GetInt(Number); }
bool IsPlanned() { return Next() < Rules().GetNrOfDynamicStarterPacks(); }
}  // namespace

void OfferPackManager::Init() {
  if (!taken_.Any()) taken_.Add(Now());
}

std::optional<OfferPackDefinition> OfferPackManager::GetCurrentOffer() {
  if (!Rules().AreStarterPacksEnabled() || (!IsPlanned() && !Rules().AreOfferPacksEnabled()))
    return {};
  taken_.SetInterval(IsPlanned() ? Rules().GetDynamicStarterPackDelay(Next())
                                 : Rules().GetOfferPackShowDelayBetween());
  const std::int64_t now = Now();
  if (taken_.Next(now) != now) return {};
  auto pack = IsPlanned() ? OfferPackDefinition(Rules().GetActiveStarterPack(Next())) : Surprise();
  return pack.packItems.empty() ? std::nullopt : std::optional(std::move(pack));
}

OfferPackDefinition OfferPackManager::Surprise() {
  OfferPackDefinition pack(engine::Store::GetText(CurrentPack));
  // What was in it may have been bought meanwhile.
  if (!pack.packItems.empty() &&
      std::ranges::all_of(pack.packItems, [](const auto& item) { return item->IsValid(); }))
    return pack;
  using enum PackItemType;
  pack = OfferPackDefinition::FillWithPseudoRandom(
      {WorldItem, Clothes, Blocks, SoftCurrency, AditionalBlocks});
  engine::Store::Set(CurrentPack, pack.ToParsable());
  return pack;
}

bool OfferPackManager::ShouldShowOfferPack() {
  const int shows = IsPlanned() ? Rules().GetDynamicStarterPackMaxShows(Next()) : 1;
  return engine::Store::GetInt(Shown) < shows && GetCurrentOffer();
}
void OfferPackManager::OnOfferPackShown() {
  engine::Store::Set(Shown, engine::Store::GetInt(Shown) + 1);
}

std::shared_ptr<engine::Sprite> OfferPackManager::GetBanner() const {
  constexpr int Banners = 3;
  return engine::Load<engine::Sprite>(engine::Join(Get<ConnectionInfoManager>().gameName,
                                                   "/dynamicOfferPack/banner", Next() % Banners));
}

Gifts OfferPackManager::GrantCurrentPack() {
  auto pack = GetCurrentOffer();
  if (!pack) return {};
  Gifts gifts;
  engine::Store::Together([&] {
    for (const auto& item : pack->packItems) {
      const Gifts pictures = item->Pictures();
      gifts.insert(gifts.end(), pictures.begin(), pictures.end());
      item->GrantItem();
    }
    taken_.Add(Now());
    engine::Store::Set(Number, Next() + 1);
    engine::Store::Delete(Shown);
    engine::Store::Delete(CurrentPack);
  });
  engine::Store::WriteSoon();
  if (Contains<StatsManager>()) Get<StatsManager>().OfferPackBought(std::to_string(Next() - 1));
  return gifts;
}
