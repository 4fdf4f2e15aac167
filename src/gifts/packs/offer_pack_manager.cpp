/*
 * Works out from stored times, total play time and the settings which pack the player can have
 * now. CheckStarterEnd is the switch: while it returns false, GetStarterPack can give the starter
 * pack, and once it returns true, GetCurrentOffer can give a surprise pack. The screens report
 * back through OnStarterShow, OnOfferPackShown and OnPackClosed, whose times feed the waits and
 * the starter pack's countdown. GrantPack hands out the items and has OnPackGranted record that
 * the pack is gone.
 */
#include "gifts/packs/offer_pack_manager.h"

#include "framework/config/model_manager.h"
#include "framework/managers/total_playtime_manager.h"
#include "gifts/packs/stored_time.h"

REGISTER_COMPONENT(OfferPackManager)

using Common::Managers::OfferSettingsModule, Common::Managers::TotalPlaytimeManager;

namespace {
// For StarterFirstShow and OfferLastShown, a stored time of 0 means that it hasn't happened yet.
constexpr StoredTime StarterFirstShow{"starterpack.firstshow"};
constexpr StoredTime StarterLastShown{"starterpack.lasttimeshown"};
constexpr StoredTime StarterEndedTime{"starterpack.endedtime"};
constexpr StoredTime OfferCreated{"offerpack.timecreated"};
constexpr StoredTime OfferLastShown{"offerpack.lasttimeshown"};
constexpr auto StarterEnded = "starterpack.ended", CurrentOfferPack = "offerpack.current";

void EndStarterPack() {
  engine::Store::Set(StarterEnded, 1);
  StarterEndedTime.SetToNow();
}
}  // namespace

const OfferSettingsModule& OfferPackManager::Rules() {
  return Gameplay::ModelManager::Of<OfferSettingsModule>();
}

bool OfferPackManager::HasPlayedEnough() {
  return TotalPlaytimeManager::GetTotalPlaytime() > Rules().GetStarterPackShowDelay();
}

OfferPackManager::Offer OfferPackManager::ConfiguredPack(int number) {
  return {number, OfferPackDefinition(Rules().GetActiveStarterPack(number)),
          PackPrice(Rules().GetStarterPackPrice(number))};
}

// The starter pack

bool OfferPackManager::CheckStarterEnd() {
  if (engine::Store::GetInt(StarterEnded) == 1 || !Rules().AreStarterPacksEnabled()) return true;
  const OfferPackDefinition pack = ConfiguredPack(Rules().GetActiveStarterIndex()).pack;
  // A pack without items counts as over, but StarterEnded stays unset, so a pack that the settings
  // name later can still be offered.
  if (pack.packItems.empty()) return true;
  if (!pack.IsValid()) {  // for example, the player bought the pack's world in the shop
    EndStarterPack();
    return true;
  }
  // The starter pack expires only if surprise packs are enabled to follow it.
  if (!Rules().AreOfferPacksEnabled() || !StarterFirstShow.Get() ||
      StarterFirstShow.UpdateElapsed() < Rules().GetStarterPackValidTime())
    return false;
  engine::Store::Set(StarterEnded, 1);
  return true;
}

std::optional<OfferPackManager::Offer> OfferPackManager::GetStarterPack() {
  if (!HasPlayedEnough() || CheckStarterEnd()) return {};
  return ConfiguredPack(Rules().GetActiveStarterIndex());
}

bool OfferPackManager::ShouldShowStarterPack() {
  return GetStarterPack() &&
         StarterLastShown.UpdateElapsed() > Rules().GetStarterPackShowDelayBetween();
}

void OfferPackManager::OnStarterShow() {
  // Only the first show starts the countdown that CheckStarterEnd reads; setting it at each show
  // would keep extending the offer.
  if (!StarterFirstShow.Get()) StarterFirstShow.SetToNow();
  StarterLastShown.SetToNow();
}

// Surprise packs

void OfferPackManager::GenerateOfferPack() {
  engine::Store::Delete(CurrentOfferPack);
  OfferCreated.SetToNow();
}

OfferPackManager::Offer OfferPackManager::LoadOfferPack() {
  OfferPackDefinition pack(engine::Store::GetText(CurrentOfferPack));
  if (!pack.IsValid()) {
    using enum PackItemType;
    pack = OfferPackDefinition::FillWithPseudoRandom(
        {WorldItem, Clothes, Blocks, SoftCurrency, AditionalBlocks});
    // Stored at once, so that later calls return the same items. OfferCreated isn't touched, so
    // new contents drawn during a countdown don't lengthen it.
    engine::Store::Set(CurrentOfferPack, pack.ToParsable());
  }
  return {Surprise, std::move(pack), {}};
}

std::optional<OfferPackManager::Offer> OfferPackManager::GetCurrentOffer() {
  if (!Rules().AreOfferPacksEnabled() || !HasPlayedEnough() || !CheckStarterEnd()) return {};
  const std::int64_t now = StoredTime::Now(), validTime = Rules().GetOfferPackValidTime();
  taken_.SetInterval(validTime);
  // This comes before the countdown check, so no new pack is generated while the last one taken
  // still blocks the offer.
  if (taken_.UpdateNext(now) != now) return {};
  if (OfferCreated.UpdateElapsed() >= validTime) GenerateOfferPack();
  return LoadOfferPack();
}

bool OfferPackManager::ShouldShowOfferPack() {
  if (!GetCurrentOffer()) return false;
  if (OfferLastShown.Get())
    return OfferLastShown.UpdateElapsed() > Rules().GetOfferPackShowDelayBetween();
  // Play time counts towards the wait: with a delay of 300, a starter pack taken 200 seconds ago
  // and 150 seconds played give 350, so the screen is due.
  return StarterEndedTime.UpdateElapsed() + TotalPlaytimeManager::GetTotalPlaytime() >
         Rules().GetOfferPackShowDelay();
}

void OfferPackManager::OnOfferPackShown() { OfferLastShown.SetToNow(); }

// The starter pack and the surprise packs

std::int64_t OfferPackManager::GetSecondsToEnd() {
  if (CheckStarterEnd())
    return std::max<std::int64_t>(Rules().GetOfferPackValidTime() - OfferCreated.UpdateElapsed(),
                                  0);
  // Before the first show, the whole time is left. With surprise packs disabled, the starter pack
  // stays on offer even after this has reached 0.
  const std::int64_t used = StarterFirstShow.Get() ? StarterFirstShow.UpdateElapsed() : 0;
  return std::max<std::int64_t>(Rules().GetStarterPackValidTime() - used, 0);
}

bool OfferPackManager::ShouldShowPackButton() {
  return GetStarterPack() ? StarterFirstShow.Get() != 0 : GetCurrentOffer().has_value();
}

void OfferPackManager::OnPackClosed(int number) {
  (number == Surprise ? OfferLastShown : StarterLastShown).SetToNow();
}

Gifts OfferPackManager::GrantPack(const Offer& offer) {
  Gifts gifts;
  // OnPackGranted runs inside too, so that the items and the record of the taken pack are stored
  // together, and a pack whose items were given can't stay on offer.
  engine::Store::Transaction([&] {
    for (const auto& item : offer.pack.packItems) {
      const Gifts pictures = item->Pictures();
      gifts.insert(gifts.end(), pictures.begin(), pictures.end());
      item->GrantItem();
    }
    OnPackGranted(offer.number);
  });
  engine::Store::WriteSoon();
  return gifts;
}

void OfferPackManager::OnPackGranted(int number) {
  if (number == Surprise)
    taken_.Add(StoredTime::Now());
  else
    EndStarterPack();
}
