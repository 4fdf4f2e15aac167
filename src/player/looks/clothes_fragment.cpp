/*
 * Builds a tile for each skin in each row of the clothes panel, and keeps the locks and highlights
 * in step with what the player owns and wears. Init borrows the player's figure for the preview
 * and creates the tiles; UpdateFragment later only refreshes them. A tapped tile goes to Choose,
 * which wears the piece, sells it for coins or offers videos. The last two may finish after the
 * panel has closed, so their callbacks test a reference to it before using it.
 */
#include "player/looks/clothes_fragment.h"

#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/canvas/button.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "player/inventory/player_data.h"
#include "player/looks/clothes_settings_module.h"
#include "player/looks/clothes_unlock_rules.h"
#include "player/player.h"
#include "ports/soft_currency.h"

REGISTER_COMPONENT(ClothesFragment)
REGISTER_COMPONENT(ClothItem)

using Common::Managers::Manager, Common::Managers::StatsManager;

namespace {
const Common::Managers::ClothesSettingsModule& Rules() {
  return Gameplay::ModelManager::Of<Common::Managers::ClothesSettingsModule>();
}
// Type 1 means videos; this panel treats every other value as coins.
bool UnlockedByVideos() { return Rules().GetUnlockType() == 1; }

class ClothesTab : public States::FragmentTab {
 public:
  DESCRIBE(ClothesTab, FragmentTab)
  bool Offered(const States::PauseState&) const override { return Rules().GetClothesEnabled(); }
};
REGISTER_COMPONENT(ClothesTab)

using ClothesUnlockRules::Needed;
}  // namespace

void ClothesFragment::Init(std::shared_ptr<States::FragmentStartParameter> parameter) {
  Fragment::Init(std::move(parameter));
  PlayerGraphic* player = Player::Figure();
  figure_.emplace(player);
  if (player) {
    player->ShowBodyAndLegs();
    player->ShowHands();
  }
  figure_->UIModeOn([this](engine::Object& holder) {
    holder.SetLocalAngles({0, preview->turn, 0});
    preview->Show(holder);
  });

  SkinList* skins = SkinList::ForPlayer();
  for (const auto& [part, content, all] : rows) {
    // The legs row is hidden only for a figure that has no legs; its tiles are still created, so
    // `tiles_` covers every row.
    if (part == BodyPart::Legs && all) all->SetActive(!player || player->hasLegs());
    for (const Skin& skin : skins->possibleSkins) {
      engine::Object& tile = Instantiate(clothesElementTemplate->Owner(), content);
      tile.SetActive(true);
      // The part and the id are copied, since the loop variables are gone by the time the tile is
      // tapped.
      tile.Get<engine::Button>()->clicked.Add(
          *this, [this, part = part, id = skin.id] { Choose(part, id); });
      auto& item = *tile.Get<ClothItem>();
      item.clothImage->sprite = skins->getSprite(part, skin.id);
      tiles_.push_back({part, skin.id, item});
    }
  }
  if (currencyTracker) currencyTracker->SetActive(!UnlockedByVideos());
  UpdateFragment();
}

void ClothesFragment::UpdateFragment() {
  const PlayerGraphic* player = Player::Figure();
  // The template itself is never highlighted here, so its colour can restore a tile that is no
  // longer worn.
  const engine::Color normal = clothesElementTemplate->Owner().Get<engine::Image>()->color;
  for (const auto& [part, skin, item] : tiles_) {
    item->Revalidate(Needed(part, skin), UnlockedByVideos());
    const bool worn = player && player->GetCurrentCloth(part) == skin;
    item->Owner().Get<engine::Image>()->color = worn ? chosenColor : normal;
  }
}

void ClothesFragment::Choose(BodyPart part, int skin) {
  // Worked out anew at the tap, so it doesn't depend on what the tile's lock last showed.
  const int needed = Needed(part, skin);
  if (needed <= 0)
    Wear(part, skin);
  else if (UnlockedByVideos())
    OfferMore();
  else
    Buy(part, skin, needed);
}

void ClothesFragment::Wear(BodyPart part, int skin) {
  // Without a figure nothing is put on or saved, and only the tiles are refreshed.
  if (PlayerGraphic* player = Player::Figure()) {
    player->SetBodyPartMaterial(part, skin);
    player->SaveClothesToPlayerPrefs();
  }
  UpdateFragment();
}

void ClothesFragment::Buy(BodyPart part, int skin, int price) {
  // This panel may be closed by the time the player returns from the coin shop.
  SoftCurrency::get().TryToBuySomething(
      price, [part, skin, price, panel = engine::Ref<ClothesFragment>(*this)] {
        // The unlock is stored even if the panel has closed; only wearing the piece needs the
        // panel. For the body of skin 12, the key passed to the statistics is "12.Body".
        auto key = PlayerData::get().playerItems.OnItemUnlock(part, skin, true);
        Manager::Get<StatsManager>().ClothBought(key, SoftCurrency::get().GetSoftCurrency(), price);
        if (panel) panel->Wear(part, skin);
      });
}

// Takes no piece, because a video counts towards the unlock rules as a whole and not towards the
// tapped tile. The popup therefore shows the sprites that are next to unlock.
void ClothesFragment::OfferMore() {
  auto offer = std::make_shared<States::WatchXAdsPopUpStateStartParameter>();
  offer->voxelSpritesToUnlock = SkinList::ForPlayer()->GetNextToUnlockSprites();
  offer->reason = StatsManager::AdReason::PELLMOR_CLOTHES;
  offer->onSuccess = [panel = engine::Ref(*this)](bool granted) {
    if (!granted) return;
    ClothesUnlockRules::OnVideoWatched();
    if (panel) panel->UpdateFragment();
  };
  Manager::Get<Common::Managers::StateMachineManager>().PushState<States::WatchXAdsPopUpState>(
      offer);
}
