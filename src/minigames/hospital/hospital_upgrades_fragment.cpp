/*
 * Runs the screen where the player buys and upgrades the doctor's equipment and collects free
 * coins. Init makes one row for each entry of HospitalManager::upgrades, and a row's index is also
 * the index of its equipment. A click goes to BuyUpgrade, which leaves the decision to
 * HospitalManager::Buy, reports the outcome and then redraws all rows and figures. Levels, prices
 * and coins stay in the manager, so the screen must be refreshed after a change. Two small
 * components at the end instead ask the manager on each OnGui, to show the coins and to mark the
 * doctor's button.
 */
#include "minigames/hospital/hospital_upgrades_fragment.h"

#include "common/core/fill_in.h"
#include "economy/free_reward.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/core/log.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "minigames/hospital/hospital_module.h"
#include "player/progress/progress_manager.h"
#include "screens/popups/generic_popup_state.h"
#include "screens/popups/toast_manager.h"

REGISTER_COMPONENT(HospitalUpgradeItem)
REGISTER_COMPONENT(HospitalUpgradesFragment)
REGISTER_COMPONENT(PatientUnlockedNotification)

using namespace Common::Managers;
using Common::Utils::FillIn;
using Popup = States::GenericPopupStateStartParameter;

namespace {

// The RewardWait component of this screen must have the same name.
constexpr auto CoinsReward = "HospitalCoins";

/// Shows a popup once, when the player owns all equipment.
void CongratulateOnAll() {
  // The flag is kept in the store, so later upgrades, which also come through here, don't bring
  // the popup back, not even after a restart.
  constexpr auto Shown = "hospital.fully.upgraded.popup";
  if (!HospitalManager::get()->AllUpgradesUnlocked() || engine::Store::GetInt(Shown)) return;
  engine::Store::Set(Shown, 1);
  auto popup = std::make_shared<Popup>();
  popup->configureMessage =
      Popup::Text("hospital.popup.fully.upgraded",
                  "Congratulations! You're a well-equipped doctor! Now you can upgrade your kit, "
                  "and your patients bring you more experience and coins!");
  popup->configureLeftButton = Popup::NoButton();
  popup->configureRightButton = Popup::Button("pets.popup.button.ok", "ok");
  Manager::Get<StateMachineManager>().PushState<States::GenericPopupState>(popup);
}
}  // namespace

// Owned equipment can't be upgraded until the player has all of it: with three of four pieces the
// three are BOUGHT, and buying the fourth turns all four UPGRADEABLE. UNLOCKED speaks of the
// player's level alone; whether the coins suffice and the previous piece is owned is checked by
// Buy.
HospitalUpgradeItem::ItemState HospitalUpgradeItem::StateOf(int index) {
  const auto& hospital = *HospitalManager::get();
  const auto& item = hospital.upgrades[index];
  if (item.level > 0)
    return hospital.AllUpgradesUnlocked() ? ItemState::UPGRADEABLE : ItemState::BOUGHT;
  return Manager::Get<ProgressManager>().level() < item.prestigeRequirement ? ItemState::LOCKED
                                                                            : ItemState::UNLOCKED;
}

void HospitalUpgradeItem::UpdateItem(int index) {
  using enum ItemState;
  const auto& hospital = *HospitalManager::get();
  const auto& item = hospital.upgrades[index];
  const ItemState state = StateOf(index);
  itemIcon->sprite = item.icon;
  itemIcon->color = item.level > 0 ? engine::Color(1) : lockedColor;
  itemName->translationKey = item.nameTranslationKey;
  itemName->defaultText = item.name;
  itemName->ForceRefresh();
  // With a bonus setting of 0.1, level 3 gives 100 * 0.1 * 2 = 20, shown as "+20 %". Level 1 gives
  // 0 and equipment not yet owned gives -10, and both leave the text empty.
  const int bonus = engine::RoundToInt(100 * HospitalModule::Current().GetItemUpgradeBonus() *
                                       float(item.level - 1));
  itemLevel->text = bonus > 0 ? engine::Join("+", bonus, " %") : "";
  // Both labels can share one price, because at most one of the two buttons is visible at a time.
  itemUnlockPriceText->text = itemUpgradePriceText->text = std::to_string(hospital.PriceOf(index));
  itemPrestigeRequirementText->text = FillIn(
      TranslationsManager::GetText("hospital.level.needed", "Level {0}"), item.prestigeRequirement);
  // StateOf returns a single state, so exactly one of these four parts is shown.
  itemUnlockButton->Owner().SetActive(state == UNLOCKED);
  itemUpgradeButton->Owner().SetActive(state == UPGRADEABLE);
  boughtPanel->SetActive(state == BOUGHT);
  itemLockedPanel->SetActive(state == LOCKED);
}

// At level 4 with the setting at 50, the offer is 200 coins. The amount grows with the player's
// level, so AddCoins captures it when it makes the offer.
int HospitalUpgradesFragment::FreeCoins() {
  return Manager::Get<ProgressManager>().level() *
         HospitalModule::Current().GetBaseCoinsFromRewardedAd();
}

void HospitalUpgradesFragment::Init(std::shared_ptr<States::FragmentStartParameter> parameter) {
  Fragment::Init(std::move(parameter));
  for (int i = 0; i < std::ssize(HospitalManager::get()->upgrades); ++i) {
    engine::Object& row =
        engine::Instantiate(hospitalUpgradeItemTemplate->Owner(), upgradesContentPanel);
    // HospitalTutorial looks up parts of the rows by these names, for example item0/picture.
    row.SetName(engine::Join("item", i));
    row.SetActive(true);
    auto& item = *row.Get<HospitalUpgradeItem>();
    // Both buttons lead to the same call, since Buy handles the first purchase as well as the
    // upgrades.
    for (auto* button : {item.itemUnlockButton.Get(), item.itemUpgradeButton.Get()})
      button->clicked.Add(*this, [this, i] { BuyUpgrade(i); });
    // The rows are added in the order of the equipment; UpdateFragment relies on this when it
    // passes the position in the list as the equipment's index.
    upgradesList_.emplace_back(item);
  }
  coinsButton->clicked.Add(*this, [this] { AddCoins(); });
  UpdateFragment();
}

void HospitalUpgradesFragment::UpdateFragment() {
  // One purchase can change other rows too: the last missing piece makes all of them upgradeable,
  // and a higher player level unlocks further ones. So every row is redrawn, not just the clicked
  // one.
  for (int i = 0; i < std::ssize(upgradesList_); ++i) upgradesList_[i]->UpdateItem(i);
  UpdateHospitalStats();
}

void HospitalUpgradesFragment::UpdateHospitalStats() {
  const auto& hospital = *HospitalManager::get();
  curedPatientsText->text = std::to_string(hospital.curedPatients());
  curedStarsText->text = std::to_string(hospital.curedStars());
  hospitalPrestigeText->text = std::to_string(hospital.hospitalPrestige());
  coinsCountText->text = std::to_string(hospital.coins());
  freeCoinsText->text = engine::Join("+", FreeCoins());
}

void HospitalUpgradesFragment::BuyUpgrade(int index) {
  using enum HospitalManager::Purchase;
  auto& hospital = *HospitalManager::get();
  // Both values must be read before Buy, which raises the level: afterwards the piece would no
  // longer count as new, and PriceOf would be asked about the next level.
  const bool isNew = hospital.upgrades[index].level == 0;
  const int price = hospital.PriceOf(index);
  switch (hospital.Buy(index)) {
    case Done:
      Gameplay::Audio::MixersManager::Play("craft");
      if (isNew) {
        engine::Input::ViewChanged();  // or a double click would also buy the next level
        ShowPatientUnlockedNotification(hospital.upgrades[index].icon);
      }
      PlayCoinsAnimator(-price);
      CongratulateOnAll();
      break;
    case TooFewCoins:
      // If the free coins are ready, they are offered in place of the message. Returning early
      // skips the redraw, which isn't needed because nothing was bought.
      if (FreeReward::UpdateFilled(CoinsReward) == 1) return AddCoins();
      // At a price of 120 with 90 coins, the message asks for 30 more.
      Manager::Get<ToastManager>().ShowToast(
          FillIn(TranslationsManager::GetText("hospital.too.few.coins",
                                              "You need {0} more coins. Heal somebody!"),
                 price - hospital.coins()));
      break;
    // This can happen on a row that looks available, because StateOf doesn't look at the previous
    // piece.
    case PreviousIsMissing: {
      auto popup = std::make_shared<Popup>();
      popup->configureMessage = Popup::Text("hospital.popup.unlock.prev.item",
                                            "You have to buy all previous items to buy that one!");
      popup->configureLeftButton = Popup::Button("pets.popup.button.back", "back");
      popup->configureRightButton = Popup::NoButton();
      Manager::Get<StateMachineManager>().PushState<States::GenericPopupState>(popup);
      break;
    }
    // A row whose level requirement isn't met shows its locked panel with the needed level in
    // place of the buttons, so there is no message here.
    case TooLowLevel:
      break;
  }
  UpdateFragment();
}

void HospitalUpgradesFragment::AddCoins() {
  auto offer = std::make_shared<States::WatchXAdsPopUpStateStartParameter>();
  offer->reason = StatsManager::AdReason::PELLMOR_CURRENCY;
  offer->translationKey = "hospital.popup.get.coins";
  offer->description = "Do you want to get {0} coins?";
  // Here the field carries the number of coins, to match the {0} in the question, and not a number
  // of ads.
  offer->numberOfAdsNeeded = FreeCoins();
  offer->configWatchButton = [](TranslateText& text) {
    text.translationKey = "menu.get";
    text.defaultText = "Get";
  };
  // The answer comes later, when this panel may be gone, so the callback holds a Ref and checks
  // it. The coins are captured now, so the player gets the amount that was offered even if his
  // level has changed since.
  offer->onSuccess = [panel = engine::Ref<HospitalUpgradesFragment>(*this),
                      coins = FreeCoins()](bool granted) {
    auto give = [coins] { HospitalManager::get()->AddCoins(coins); };
    // The order matters: Give runs only after a granted offer, and before the check of the panel.
    // A closed panel therefore costs the player the animation but not the coins.
    if (!granted || !FreeReward::Give(CoinsReward, give) || !panel) return;
    panel->PlayCoinsAnimator(coins);
    panel->UpdateHospitalStats();
  };
  Manager::Get<StateMachineManager>().PushState<States::WatchXAdsPopUpState>(offer);
}

void HospitalUpgradesFragment::PlayCoinsAnimator(int amount) {
  constexpr engine::Color Red{0.88f, 0.22f, 0.18f, 1}, Green{0.18f, 0.62f, 0.13f, 1};
  auto& text = *coinsAnimator->Owner().GetInChildren<engine::Text>();
  // The sign is written separately and the amount without its own, so -120 appears as "-120" in
  // red and 50 as "+50" in green.
  text.text = engine::Join(amount > 0 ? "+" : "-", std::abs(amount));
  text.color = amount > 0 ? Green : Red;
  coinsAnimator->SetTrigger("Show");
}

void HospitalUpgradesFragment::ShowPatientUnlockedNotification(
    std::shared_ptr<engine::Sprite> icon) {
  constexpr float Seconds = 1.5f;
  constexpr bool OverTheMenu = true;
  // In a scene without this notification the purchase still stands, just without the message.
  if (auto* notice = engine::FindFirst<PatientUnlockedNotification>())
    notice->Tell(TranslationsManager::GetText("hospital.unlocked", "Now you can heal more!"),
                 std::move(icon), Seconds, OverTheMenu);
}

namespace {
/// Shows the number of the hospital's coins in the Text of the same object.
class HospitalCoins : public engine::Component {
 public:
  DESCRIBE(HospitalCoins, engine::Component)
  void OnGui() override {
    const int coins = HospitalManager::get()->coins();
    // The exchange remembers the new number and returns the old one, so the text is rebuilt only
    // when the coins have changed.
    if (std::exchange(shown_, coins) != coins)
      Owner().Get<engine::Text>()->text = std::to_string(coins);
  }

 private:
  // No count of coins equals this start value as long as coins don't go below 0, so the first pass
  // writes the text even for 0 coins.
  int shown_ = -1;
};
REGISTER_COMPONENT(HospitalCoins)

/// Shows a mark on the doctor's button while his coins suffice for new equipment.
class EquipmentMark : public engine::Component {
 public:
  // Its state is set anew on each OnGui, so the mark follows earned coins, purchases and new
  // levels without being told of them.
  engine::Ref<engine::Object> mark;
  DESCRIBE(EquipmentMark, engine::Component, mark)
  REQUIRED(mark)
  void OnGui() override { mark->SetActive(HospitalManager::get()->IsNewEquipmentAffordable()); }
};
REGISTER_COMPONENT(EquipmentMark)
}  // namespace
