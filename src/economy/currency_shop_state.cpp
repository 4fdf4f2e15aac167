/*
 * Runs the coin shop, where coins come from watching videos or from payments. StartState fills the
 * screen with tiles copied from two templates, one for each kind of package. A video goes through
 * WatchXAdsPopUpState and is credited here when its answer arrives, while a payment is merely
 * started here, so UpdateState watches the balance for its coins. If the shop was opened for lack
 * of coins, `closesAtBalance_` holds the price, and both ways end in LeaveIfEnough, which closes
 * the shop once the balance reaches it.
 */
#include "economy/currency_shop_state.h"

#include "common/core/calendar.h"
#include "common/core/conversions.h"
#include "common/core/fill_in.h"
#include "economy/product_model.h"
#include "economy/publisher/platform.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "framework/config/translations_manager.h"
#include "ports/soft_currency.h"
#include "screens/popups/generic_popup_state.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using Common::Managers::TranslationsManager;
using Common::Utils::FillIn;

REGISTER_COMPONENT(CurrencyPackage)
REGISTER_COMPONENT(CurrencyShopConnector)
REGISTER_COMPONENT(CurrencyShopState)

namespace {
StateMachineManager& Screens() { return Manager::Get<StateMachineManager>(); }

/// Makes the button on its object open the coin shop.
class CurrencyButton : public engine::Component {
 public:
  DESCRIBE(CurrencyButton, engine::Component)
  void OnStart() override {
    Owner().Get<engine::Button>()->clicked.Add(*this,
                                               [] { Screens().PushState<CurrencyShopState>(); });
  }
};
REGISTER_COMPONENT(CurrencyButton)
}  // namespace

std::shared_ptr<engine::Sprite> CurrencyShopConnector::GetSpriteOfName(
    std::string_view name) const {
  for (const Picture& picture : packagesTextures)
    if (EqualIgnoringCase(picture.name, name)) return picture.sprite;
  return nullptr;
}

void CurrencyShopState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  asking_ = paying_ = false;
  // A null parameter or one of another type gives null here, and the shop then opens without a
  // target balance or a cancel callback.
  const auto* asked = dynamic_cast<CurrencyShopParameter*>(parameter.get());
  closesAtBalance_ = asked ? asked->price : 0;
  CurrencyShopConnector& view = *connector();
  if (asked && asked->noMoneyResponse) {
    view.title->translationKey = "shop.soft.title.noMoney";
    view.title->defaultText = "You need more coins";
    view.title->ForceRefresh();
  }
  view.returnButton->clicked.Add(*this, [onCancel = asked ? asked->onCancel : nullptr] {
    // The shop is popped first, so a screen that `onCancel` opens isn't the one removed.
    Screens().PopState();
    if (onCancel) onCancel();
  });
  for (const PackageData& package : ZantheCraftModelDownloader::get().GetIapPackages()) {
    if (!package.isCostVideo()) {
      AddPaidPackage(package);
      continue;
    }
    AddPackage(package, *view.packageTemplate, view.packageHolder)
        .buyButton->clicked.Add(*this, [this, coins = package.currencyCount] { OnVideo(coins); });
  }
}

CurrencyPackage& CurrencyShopState::AddPackage(const PackageData& package,
                                               const CurrencyPackage& tile,
                                               engine::Object* holder) {
  // The template is inactive, so the copy stays hidden until its fields are filled and it is
  // switched on below.
  auto& object = engine::Instantiate(tile.Owner(), holder);
  auto& copy = *object.Get<CurrencyPackage>();
  copy.titleText->translationKey = package.packageTitle;
  copy.titleText->ForceRefresh();
  copy.currencyCountText->text = std::to_string(package.currencyCount);
  copy.mainImage->sprite = connector()->GetSpriteOfName(package.imageName);
  copy.mainImage->Owner().SetActive(copy.mainImage->sprite != nullptr);
  object.SetActive(true);
  return copy;
}

void CurrencyShopState::AddPaidPackage(const PackageData& package) {
  const std::string price = Tolvane::IPlatform::get().PriceOf(package.iapIdentifier);
  // A product without a price gets no tile. If that holds for all of them, the paid section isn't
  // switched on and the hint about quests isn't hidden here.
  if (price.empty()) return;
  CurrencyShopConnector& view = *connector();
  view.paidHolder->SetActive(true);
  view.elsewhere->SetActive(false);
  CurrencyPackage& tile = AddPackage(package, *view.paidTemplate, view.paidHolder);
  tile.priceText->text = price;
  tile.labelText->translationKey = package.labelText;
  tile.labelText->ForceRefresh();
  // Switches the label's parent, so the whole ribbon goes when the package has no label or "none".
  tile.labelText->Owner().Parent()->SetActive(!package.labelText.empty() &&
                                              package.labelText != "none");
  tile.buyButton->clicked.Add(
      *this, [this, product = package.iapIdentifier] { OnPackageTryToBuy(product); });
}

/// Only starts the payment. The coins come later, through NativeMsgReceiver::OnPaid.
void CurrencyShopState::OnPackageTryToBuy(const std::string& product) {
  onPackageCliked(product);
  paying_ = Tolvane::IPlatform::get().Buy(product);
  if (!paying_)
    Screens().PushState<GenericPopupState>(GenericPopupStateStartParameter::OnPaymentError());
}

void CurrencyShopState::UpdateState() {
  PellmorScreen::UpdateState();
  // The coins of a payment arrive outside this screen, so the balance is checked on each update
  // once a payment has started.
  if (paying_) LeaveIfEnough();
  CurrencyShopConnector& view = *connector();
  const auto [seconds, left] = purchases_.GetVideoInformation();
  view.videosLeft->text =
      FillIn(TranslationsManager::GetText("currency.videos.left", "{0} left"), left);
  view.nextVideo->Owner().SetActive(seconds > 0);
  view.nextVideo->text = FillIn(TranslationsManager::GetText("currency.videos.time", "More in {0}"),
                                HoursMinutesAndSeconds(seconds));
  // While `left` is 0 the free tiles can't be pressed; the paid tiles sit in another holder and
  // aren't affected.
  for (auto* tile : view.packageHolder->GetAllInChildren<CurrencyPackage>())
    tile->buyButton->interactable = left > 0;
}

/// Closes the shop as soon as the player can pay for the purchase that opened it.
void CurrencyShopState::LeaveIfEnough() {
  // With a price of 50 and 30 coins, a package of 10 keeps the shop open, and a second one closes
  // it at 50.
  if (closesAtBalance_ <= 0 || SoftCurrency::get().GetSoftCurrency() < closesAtBalance_) return;
  // Cleared first, so that another update before the screen is gone doesn't leave twice.
  closesAtBalance_ = 0;
  Leave();
}

void CurrencyShopState::OnVideo(int coins) {
  if (asking_ || !purchases_.CanWatchAdd()) return;
  asking_ = true;
  auto request = std::make_shared<WatchXAdsPopUpStateStartParameter>();
  request->reason = Common::Managers::StatsManager::AdReason::PELLMOR_CURRENCY;
  request->immediatelyAd = true;
  request->rewardedTag = "Currency";
  request->onSuccess = [this, coins](bool granted) { OnTryToViewVideo(coins, granted); };
  Screens().PushState<WatchXAdsPopUpState>(request);
}

void CurrencyShopState::OnTryToViewVideo(int coins, bool granted) {
  // Cleared on failure too; otherwise the retry below would return at once in OnVideo.
  asking_ = false;
  if (granted) {
    purchases_.ViewVideoForCurrency(coins);
    return LeaveIfEnough();
  }
  Screens().PushState<GenericPopupTitleState>(
      GenericPopupStateStartParameter::OnAdShowError([] { Screens().PopState(); },
                                                     [this, coins] {
                                                       // The error popup goes first, because OnVideo pushes
                                                       // a new screen that this call would otherwise
                                                       // remove.
                                                       Screens().PopState();
                                                       OnVideo(coins);
                                                     }));
}

}  // namespace States
