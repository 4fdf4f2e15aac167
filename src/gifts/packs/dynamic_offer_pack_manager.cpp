#include "gifts/packs/dynamic_offer_pack_manager.h"

#include <climits>

#include "framework/config/model_manager.h"
#include "gifts/packs/stored_time.h"

REGISTER_COMPONENT(DynamicOfferPackManager)

namespace Store = engine::Store;

namespace {
/// The current pack's index in the sequence. The surprise pack comes after the last configured
/// pack.
constexpr auto CurrentIndex = "currentdynamicstarterpack";
constexpr auto TimesShown = "currentdynamicstarterpacktimesshown";
/// Set to 1 when a pack is offered, and to 0 when the player takes it.
constexpr auto NotTakenYet = "dynamicstarterpack.shouldShowButton";
constexpr auto RoundRepeats = "dynamicstarterpack.repeats";
constexpr auto SkippedOnFirstRun = "dynamicstarterpack.skippedOnFirstRun";
constexpr StoredTime CountdownStart{"currentdynamicstarterpacktimestamp"};
constexpr StoredTime LastTimeShown{"lastTimeShown"};

std::string BoughtKey(int number) { return engine::Join("pack", number, "bought"); }
bool WasShownSinceOffered() { return LastTimeShown.Get() >= CountdownStart.Get(); }

/// For how many seconds a pack is offered, after how many seconds the next one can follow, and how
/// often the pack's screen is shown.
struct Timing {
  int validTime, delay, maxShows;
};
Timing TimingOf(int number) {
  const auto& rules = Gameplay::ModelManager::Of<Common::Managers::OfferSettingsModule>();
  if (number == OfferPackManager::Surprise)
    return {rules.GetOfferPackValidTime(), rules.GetOfferPackShowDelayBetween(), 0};
  return {rules.GetDynamicStarterPackAvaliabilityTime(number),
          rules.GetDynamicStarterPackDelay(number), rules.GetDynamicStarterPackMaxShows(number)};
}
}  // namespace

void DynamicOfferPackManager::Init() {
  skipShowing_ = skipShowingOnFirstRun && !Store::Has(SkippedOnFirstRun);
  if (skipShowing_) Store::Set(SkippedOnFirstRun, 0);
}

int DynamicOfferPackManager::LoadCurrentDynamicStarterPack() {
  const int index = std::max(Store::GetInt(CurrentIndex), 0);
  return index < Rules().GetNrOfDynamicStarterPacks() ? index : Surprise;
}

bool DynamicOfferPackManager::CanOffer(int number) {
  if (number == Surprise) return Rules().AreOfferPacksEnabled();
  return Store::GetInt(BoughtKey(number)) != 1 && ConfiguredPack(number).pack.IsValid();
}

bool DynamicOfferPackManager::UpdateCurrentPack() {
  const int packs = std::max(Rules().GetNrOfDynamicStarterPacks(), 0);
  const int current = std::clamp(Store::GetInt(CurrentIndex), 0, packs);
  for (int step = 1; step <= packs + 1; ++step) {
    const int index = (current + step) % (packs + 1);
    if (!CanOffer(index < packs ? index : Surprise)) continue;
    if (index <= current) Store::Set(RoundRepeats, 1);
    Store::Set(CurrentIndex, index);
    Store::Set(TimesShown, 0);
    return true;
  }
  return false;
}

bool DynamicOfferPackManager::IsScheduleRunning() const {
  return Rules().AreDynamicStarterPacksEnabled() && !skipShowing_ && HasPlayedEnough();
}

bool DynamicOfferPackManager::IsCountdownRunning() {
  return Store::GetInt(NotTakenYet) &&
         CountdownStart.Elapsed() < TimingOf(LoadCurrentDynamicStarterPack()).validTime;
}

std::optional<int> DynamicOfferPackManager::PackOnOffer() const {
  const int number = LoadCurrentDynamicStarterPack();
  if (!IsScheduleRunning() || !IsCountdownRunning() || !CanOffer(number)) return {};
  return number;
}

void DynamicOfferPackManager::StartNextPackIfDue() {
  if (!IsScheduleRunning()) return;
  const std::int64_t now = StoredTime::Now(), elapsed = CountdownStart.UpdateElapsed();
  if (PackOnOffer()) return;
  const int number = LoadCurrentDynamicStarterPack();
  const auto [validTime, delay, maxShows] = TimingOf(number);
  // If the player already owns the pack's contents, the next pack is offered without a pause.
  if (!IsCountdownRunning() && elapsed < std::max(validTime, delay)) return;
  taken_.SetInterval(delay);
  if (taken_.UpdateNext(now) != now) return;

  // When all packs have been offered, they are offered again, but their screens no longer open by
  // themselves. So each pack is then offered once, instead of until its screen was shown `maxShows`
  // times.
  const bool silent = Store::GetInt(RoundRepeats) && maxShows != INT_MAX;
  const bool wasOffered = CountdownStart.Get() && (silent || Store::GetInt(TimesShown) >= maxShows);
  if ((wasOffered || !CanOffer(number)) && !UpdateCurrentPack()) return;
  if (LoadCurrentDynamicStarterPack() == Surprise) GenerateOfferPack();
  CountdownStart.SetToNow();
  // If the clock was set back, the last show seems to be later than the start of the new pack,
  // which must still count as not shown.
  if (WasShownSinceOffered()) LastTimeShown.Set(now - 1);
  Store::Set(NotTakenYet, 1);
}

std::optional<DynamicOfferPackManager::Offer> DynamicOfferPackManager::GetStarterPack() {
  StartNextPackIfDue();
  const auto number = PackOnOffer();
  if (!number || number == Surprise) return {};
  return ConfiguredPack(*number);
}

std::optional<DynamicOfferPackManager::Offer> DynamicOfferPackManager::GetCurrentOffer() {
  StartNextPackIfDue();
  if (PackOnOffer() != Surprise) return {};
  return LoadOfferPack();
}

std::int64_t DynamicOfferPackManager::GetSecondsToEnd() {
  const int validTime = TimingOf(LoadCurrentDynamicStarterPack()).validTime;
  return std::max<std::int64_t>(validTime - CountdownStart.Elapsed(), 0);
}

bool DynamicOfferPackManager::ShouldShowPackButton() {
  StartNextPackIfDue();
  const auto number = PackOnOffer();
  return number && Rules().GetDynamicStarterPackMaxShowsRaw(*number) != -1;
}

bool DynamicOfferPackManager::ShouldShowStarterPack() {
  return GetStarterPack() && !WasShownSinceOffered() &&
         (!Store::GetInt(RoundRepeats) || !ShouldShowPackButton());
}

bool DynamicOfferPackManager::ShouldShowOfferPack() {
  return GetCurrentOffer() && !WasShownSinceOffered();
}

void DynamicOfferPackManager::UpdateTimesShown() {
  Store::Set(TimesShown, Store::GetInt(TimesShown) + 1);
  LastTimeShown.SetToNow();
}

void DynamicOfferPackManager::OnPackGranted(int number) {
  Store::Set(NotTakenYet, 0);
  if (number != Surprise) Store::Set(BoughtKey(number), 1);
  taken_.Add(StoredTime::Now());
}
