/*
 * Runs the screen on which the player sees a pack and takes it. StartState fetches the offer
 * through OpenPack, keeps it in offer_ and fills the view from it, while UpdateState refreshes the
 * remaining time. A press on the button goes through OnBuy and the price's Pay to OnBuySuccess,
 * which grants the pack, starts the gift animation and closes the screen. The buying and closing
 * steps check offer_ first and leave the pack alone if it is empty.
 */
#include "gifts/packs/offer_pack_state.h"

#include "common/core/calendar.h"
#include "common/core/fill_in.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"
#include "framework/managers/connection_info_manager.h"
#include "gifts/new_player.h"

REGISTER_COMPONENT(SimpleOfferItem)

namespace States {

REGISTER_COMPONENT(OfferPackStateConnector)
REGISTER_COMPONENT(OfferPackState)

using namespace Common::Managers;

namespace {
constexpr int Banners = 3;
}

// Number 4 gives banner 4 % 3 = 1. The remainder of a negative number isn't positive in C++, so
// Surprise (-1) must not be passed.
std::shared_ptr<engine::Sprite> OfferPackState::Banner(int number) {
  return engine::Load<engine::Sprite>(engine::Join(Manager::Get<ConnectionInfoManager>().gameName,
                                                   "/dynamicOfferPack/banner", number % Banners));
}

// IsDue comes last because it needs the manager, which a scene may lack, and because asking it can
// start a pack's countdown.
bool OfferPackState::WantsToOpen(Moment moment) {
  return moment == Moment::Rest && !IsFirstRun() && Manager::Contains<OfferPackManager>() &&
         IsDue();
}

std::optional<OfferPackManager::Offer> OfferPackState::OpenPack() {
  auto offer = Packs().GetCurrentOffer();
  // A call that finds no offer must not count as a show, since shows decide when a screen opens
  // again.
  if (offer) Packs().OnOfferPackShown();
  return offer;
}

void OfferPackState::Decorate(int /*number*/) {
  connector()->packBackground->sprite = Banner(Banners - 1);
  if (!offer_->price.IsPaid()) return;
  TranslateText& title = *connector()->titleText;
  title.translationKey = "pack.sale";
  title.defaultText = "For sale today!";
  title.ForceRefresh();
}

void OfferPackState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  offer_ = OpenPack();
  if (!offer_) return Manager::Get<StateMachineManager>().PopState();
  Decorate(offer_->number);
  for (const auto& item : offer_->pack.packItems) AddItem(*item);
  ShowPrice(offer_->price);
  connector()->buyPackButton->clicked.Add(*this, [this] { OnBuy(); });
}

void OfferPackState::AddItem(const PackItemData& item) {
  const OfferPackStateConnector& view = *connector();
  engine::Object& copy = engine::Instantiate(view.itemTemplate->Owner(), view.items.Get());
  copy.SetActive(true);
  auto& tile = *copy.Get<SimpleOfferItem>();
  tile.text->text = item.Title();
  engine::Object& first = tile.image->Owner();
  const Gifts pictures = item.Pictures();
  for (std::size_t i = 0; i < pictures.size(); ++i) {
    // The row's own image takes the first picture, and each further one gets a copy beside it, so
    // three pictures need two copies.
    engine::Object& picture = i == 0 ? first : engine::Instantiate(first, first.Parent());
    picture.Get<engine::Image>()->sprite = pictures[i].picture;
    // Without a sprite there is no shape to measure, so the area keeps its size.
    if (!pictures[i].picture) continue;
    const engine::vec2 shape = pictures[i].picture->Size();
    engine::vec2& size = picture.Get<engine::Area>()->size;
    // At a height of 100, a 300 by 200 picture becomes 150 wide, while a 100 by 200 one gets a
    // square area, as its ratio of 0.5 is raised to 1.
    size.x = size.y * std::max(shape.x / shape.y, 1.0f);  // pictures of worlds are wider than high
  }
}

void OfferPackState::ShowPrice(const PackPrice& price) {
  using enum PackPrice::Kind;
  const OfferPackStateConnector& view = *connector();
  const bool counted = price.IsPaid();
  view.purse->SetActive(price.kind == Coins);
  view.priceImage->Owner().SetActive(counted);
  if (price.kind == Free) return;
  view.priceText->text =
      counted ? std::to_string(price.count) : TranslationsManager::GetText("menu.get", "Get");
  if (!counted) return;
  view.priceImage->sprite = engine::Load<engine::Sprite>(
      price.kind == Coins ? "widgets/icons/coin" : "widgets/icons/ticket");
  // It must not look like a gift.
  view.buyPackButton->Owner().Get<engine::Image>()->sprite =
      engine::Load<engine::Sprite>("widgets/button-orange");
}

void OfferPackState::UpdateState() {
  PellmorScreen::UpdateState();
  // At 0 only the time disappears; offer_ is kept, so a pack that runs out while its screen is
  // open can still be taken.
  const std::int64_t left = Packs().GetSecondsToEnd();
  connector()->timeText->Owner().SetActive(left > 0);
  connector()->timeText->text = Common::Utils::FillIn(
      TranslationsManager::GetText("offerpack.timevalid", "Still here for {0}"),
      HoursMinutesAndSeconds(left));
}

void OfferPackState::FinishState() {
  // After a purchase offer_ is already empty, so no closing is reported.
  if (offer_) Packs().OnPackClosed(offer_->number);
  offer_.reset();
  PellmorScreen::FinishState();
}

void OfferPackState::OnBuy() {
  if (offer_) offer_->price.Pay([this] { OnBuySuccess(); });
}

void OfferPackState::OnBuySuccess() {
  // Emptying offer_ before anything is granted means that a second call finds no offer and can't
  // give the items twice.
  const auto offer = std::exchange(offer_, {});
  if (!offer) return;
  const Gifts gifts = Packs().GrantPack(*offer);
  const std::string id = Manager::Get<ConnectionInfoManager>().gameName + "." + ItemId();
  Manager::Get<StatsManager>().ItemBought(id, 1);
  engine::Log::Info("Buy success: ", id);
  Gameplay::Audio::MixersManager::Play("chest_open");
  ShowGifts(gifts, *connector()->packBackground->Owner().Get<engine::Area>());
  Manager::Get<StateMachineManager>().PopState();
}

}  // namespace States
