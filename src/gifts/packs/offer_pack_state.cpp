#include "gifts/packs/offer_pack_state.h"

#include "framework/audio/mixers_manager.h"
#include "gifts/new_player.h"

REGISTER_COMPONENT(SimpleOfferItem)

namespace States {

REGISTER_COMPONENT(OfferPackStateConnector)
REGISTER_COMPONENT(OfferPackState)

using Common::Managers::Manager, Common::Managers::StateMachineManager;

bool OfferPackState::WantsToOpen(Moment moment) {
  return moment == Moment::Rest && !IsFirstRun() && Manager::Contains<OfferPackManager>() &&
         Manager::Get<OfferPackManager>().ShouldShowOfferPack();
}

void OfferPackState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  auto& packs = Manager::Get<OfferPackManager>();
  const OfferPackStateConnector& view = *connector();
  view.packBackground->sprite = packs.GetBanner();
  if (auto pack = packs.GetCurrentOffer())
    for (const auto& item : pack->packItems) {
      engine::Object& copy = engine::Instantiate(view.itemTemplate->Owner(), view.items.Get());
      copy.SetActive(true);
      auto& tile = *copy.Get<SimpleOfferItem>();
      tile.text->text = item->Title();
      if (Gifts pictures = item->Pictures(); !pictures.empty())
        tile.image->sprite = pictures[0].picture;
    }
  view.buyPackButton->clicked.Add(*this, [this] { OnBuy(); });
  packs.OnOfferPackShown();
}

void OfferPackState::OnBuy() {
  const Gifts gifts = Manager::Get<OfferPackManager>().GrantCurrentPack();
  if (gifts.empty()) return;
  Gameplay::Audio::MixersManager::Play("chest_open");
  ShowGifts(gifts, *connector()->packBackground->Owner().Get<engine::Area>());
  Manager::Get<StateMachineManager>().PopState();
}

}  // namespace States
