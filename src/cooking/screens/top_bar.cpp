/*
 * Keeps the money and prestige display in step with the kitchen by reading its data anew at each
 * GUI pass, and offers coins for watching ads. The offer only describes the deal to a popup; the
 * coins are paid in its success callback.
 */
#include "cooking/screens/top_bar.h"

#include "common/core/fill_in.h"
#include "cooking/work_controller.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "framework/config/translations_manager.h"
#include "screens/popups/toast_manager.h"

void FillIn(TranslateText& words, const std::string& value) {
  // Without this, each call would add one more visitor, and an older one could fill in its
  // outdated value.
  words.ClearVisitors();
  words.AddVisitor([value](const std::string& text) { return Common::Utils::FillIn(text, value); });
  words.ForceRefresh();
}

namespace GameUI {

REGISTER_COMPONENT(CookingTopBar)

using Cooking::WorkController;

void CookingTopBar::OnCreated() {
  watchAdButton->clicked.Add(*this, [] { OnWatchAd(); });
  FillIn(*watchAdText, std::to_string(Cooking::Settings().MoneyPerAd()));
  InitVariables();
}

void CookingTopBar::InitVariables() {
  if (!WorkController::Exists()) return;
  auto& kitchen = WorkController::Current();
  const auto& data = kitchen.workData;
  prestigeLevel->text = std::to_string(data.prestigeLevel());
  // The cast keeps the fraction: 30 of 120 gives 0.25, where a whole-number division would give 0.
  prestigeProgress->Set(data.prestige() / static_cast<float>(data.prestigeToLevelUp()));
  gold->text = std::to_string(data.money());
  // A restock that costs exactly the money at hand is affordable, so it doesn't bring up the
  // offer.
  watchAdButton->Owner().SetActive(!data.HadCoinsToday() &&
                                   kitchen.CalculateRestockPrice() > data.money());
}

void CookingTopBar::OnWatchAd() {
  using Common::Managers::Manager, Common::Managers::TranslationsManager;
  if (WorkController::Current().workData.HadCoinsToday())
    return Manager::Get<ToastManager>().ShowToast(TranslationsManager::GetText(
        "cooking.no.more.coins", "Tomorrow there is a free refill again"));
  auto offer = std::make_shared<States::WatchXAdsPopUpStateStartParameter>();
  offer->reason = Common::Managers::StatsManager::AdReason::COOKING_CURRENCY;
  offer->rewardedTag = "Cookingcurrency";
  offer->translationKey = "cooking.coins";
  offer->description = "The larder is empty, and so is your purse? Here are {0} coins.";
  offer->numberOfAdsNeeded = Cooking::Settings().MoneyPerAd();
  offer->configWatchButton = [](TranslateText& text) {
    text.translationKey = "menu.get";
    text.defaultText = "Get";
  };
  offer->onSuccess = [](bool granted) {
    // The kitchen may be gone when the popup reports back, so it is looked up again here.
    if (!granted || !WorkController::Exists()) return;
    WorkController::Current().workData.GiveCoinsToday(Cooking::Settings().MoneyPerAd());
  };
  Common::Managers::Manager::Get<Common::Managers::StateMachineManager>()
      .PushState<States::WatchXAdsPopUpState>(offer);
}

}  // namespace GameUI
