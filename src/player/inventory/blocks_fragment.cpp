/*
 * Fills a pooled list of tiles with the blocks of one category and handles presses on them. Init
 * sets up the tabs and opens one; ChangeTab stores the old scroll position, switches the category
 * and calls UpdateFragment, which assigns blocks to tiles and leaves the icons to ShowPictures,
 * spread over frames. A locked block leads to a purchase with coins or to an offer of videos,
 * depending on one setting. Both finish in callbacks that may run after the panel is gone, so
 * these carry copies of what they need and refresh the panel only if it still exists.
 */
#include "player/inventory/blocks_fragment.h"

#include "common/core/fill_in.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/canvas/pointer.h"
#include "engine/core/clock.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/blocks_unlocking_module.h"
#include "framework/config/translations_manager.h"
#include "framework/stats/stats_manager.h"
#include "player/inventory/player_data.h"
#include "player/inventory/voxel_sprite.h"
#include "ports/quests.h"
#include "ports/soft_currency.h"
#include "screens/popups/generic_popup_state.h"
#include "screens/widgets/color_controller.h"
#include "voxel/core/engine.h"

REGISTER_COMPONENT(BlocksFragment)

using Common::Managers::BlocksUnlockingModule;
using Common::Managers::Manager, Common::Managers::StatsManager;
using Common::Managers::StateMachineManager;
using Dunmarl::ExampleInventory, Dunmarl::Voxel;

namespace {
constexpr auto GetText = Common::Managers::TranslationsManager::GetText;
constexpr auto LastCategory = "lastOpenedBlocksCategory";

// Each category has its own key, so switching tabs doesn't lose the position in another list.
std::string ScrollPositionKey(Dunmarl::Category category) {
  return "scrollRectY" + Common::Managers::KeyPart(category);
}

std::string NameOf(const Voxel& block) {
  return GetText("block." + Common::Utils::Misc::CustomNameToKey(block.VName), block.VName);
}

/// What the statistics record when the player buys one block or all blocks of a category. The index
/// is the category's number.
struct {
  // Buy picks an entry with int(category), so the order here has to follow the numbers of the
  // categories, and a new category needs an entry at its own number.
  StatsManager::BoughtProduct block, all;
} constexpr Products[] = {
    {StatsManager::BoughtProduct::INVALID, StatsManager::BoughtProduct::CUSTOM_BLOCK},
    {StatsManager::BoughtProduct::BASIC_BLOCK, StatsManager::BoughtProduct::UNLOCK_ALL_BASIC},
    {StatsManager::BoughtProduct::ORGANIC_BLOCK, StatsManager::BoughtProduct::UNLOCK_ALL_ORGANIC},
    {StatsManager::BoughtProduct::CUSTOM_BLOCK, StatsManager::BoughtProduct::UNLOCK_ALL_CUSTOM},
    {StatsManager::BoughtProduct::FURNITURE_BLOCK,
     StatsManager::BoughtProduct::UNLOCK_ALL_FURNITURE},
    {StatsManager::BoughtProduct::INVALID, StatsManager::BoughtProduct::CUSTOM_BLOCK},
};

// Chooses where the lock state comes from: PlayerItems knows the blocks bought with coins, while
// blocks_ derives the others from the video count. Texts, presses and prices must all follow the
// same choice.
bool BoughtWithCoins() {
  return Gameplay::ModelManager::Of<BlocksUnlockingModule>().IsUnlockedByCurrency();
}
}  // namespace

void BlocksFragment::Init(std::shared_ptr<States::FragmentStartParameter> parameter) {
  Fragment::Init(std::move(parameter));
  const auto& allowed = startParameter->pauseState->allowedCategoriesFiltered();
  // The stored category is only a wish, because this menu may not offer it.
  const Category last{engine::Store::GetInt(LastCategory, int(Category::basic))};
  Category first = Category::none;
  for (const auto& [category, button, icon, block] : tabs) {
    const bool offered = std::ranges::find(allowed, category) != allowed.end() &&
                         !blocks_.GetVoxelsForCategory(category).empty();
    button->Owner().SetActive(offered);
    icon->sprite = VoxelSprite::GetVoxelSprite(block);
    button->clicked.Add(*this, [this, category = category] { ChangeTab(category); });
    // The first offered tab is taken, and the stored one replaces it if it is offered too. With
    // basic and organic offered and organic stored, basic is chosen first and then organic. If no
    // tab is offered, `first` stays none, and ChangeTab returns at once on a new panel.
    if (offered && (first == Category::none || category == last)) first = category;
  }
  unlockButton->clicked.Add(*this, [this] { OnUnlockButton(); });
  if (currencyTracker) currencyTracker->SetActive(BoughtWithCoins());
  ChangeTab(first);
}

void BlocksFragment::ChangeTab(Category category) {
  if (category == category_) return;
  // This has to come before category_ changes, since the position is stored under the key of
  // category_.
  SaveScrollPosition();
  category_ = category;
  engine::Store::Set(LastCategory, int(category));
  scrollRect->SetPosition({0, engine::Store::GetFloat(ScrollPositionKey(category), 1)});
  using Color = ColorManager::ColorCategory;
  for (const auto& tab : tabs)
    tab.button->Owner().Get<ColorController>()->SetCategory(
        tab.category == category ? Color::HIGHLIGHT_COLOR : Color::SECONDARY_COLOR);
  UpdateFragment();
}

void BlocksFragment::SaveScrollPosition() {
  // There is no list to remember before the first tab is opened.
  if (category_ != Category::none)
    engine::Store::Set(ScrollPositionKey(category_), scrollRect->Position().y);
}

void BlocksFragment::UpdateFragment() {
  // This is a copy, so the sorting below leaves the controller's order alone. That order decides
  // what a video unlocks.
  auto blocks = blocks_.GetVoxelsForCategory(category_);
  if (category_ == Category::craftable)  // blocks that the player owns come first
    std::ranges::stable_partition(blocks, [](const Voxel* block) {
      // Both groups keep their order: owned counts of 0, 2, 0, 1 for A, B, C, D give B, D, A, C.
      return PlayerData::get().playerItems.GetCraftableCountByBlock(block->index) > 0;
    });
  // Resetting both counters reuses the tiles from the front and makes ShowPictures start again
  // with the first one.
  tilesInUse_ = tilesWithIcon_ = 0;
  bool locked = false;
  for (int i = 0; i < std::ssize(blocks); ++i) {
    auto& catalogue = CraftingCatalogue::get();
    const Craftable* recipe =
        catalogue.GetCraftable(catalogue.GetCraftableIdFromBlock(blocks[i]->index));
    // A hidden recipe takes no tile, so from here on a tile's place may be smaller than `i`.
    if (category_ == Category::craftable && recipe && recipe->ShouldBeHidden()) continue;
    // The pool grows when it is too small and never shrinks.
    if (tilesInUse_ == tiles_.size()) AddTile();
    Show(tiles_[tilesInUse_], *blocks[i], i);
    // One locked tile is enough to show the unlock button. Show must run first, because it sets
    // the lock that is read here.
    locked |= tiles_[tilesInUse_++].item->Locked();
  }
  // Tiles left over from a longer category are hidden, but they keep their old block id.
  for (std::size_t i = 0; i < tiles_.size(); ++i)
    tiles_[i].item->Owner().SetActive(i < tilesInUse_);
  unlockButton->Owner().SetActive(locked);
  if (unlockButton->Owner().ActiveSelf()) ShowOffer();
  // The first icons are drawn right away, so the list doesn't wait for the next frame.
  ShowPictures();
}

void BlocksFragment::ShowOffer() {
  unlockButton->Owner().GetInChildren<engine::Text>()->text =
      BoughtWithCoins() ? Common::Utils::FillIn(GetText("blocks.unlock.all", "All for {0}"),
                                                blocks_.CalculateCostOfCategoryUnlock(category_))
                        : GetText("blocks.unlock.video", "Unlock more");
}

void BlocksFragment::AddTile() {
  engine::Object& object = InstantiateElement().Owner();
  // The handler remembers the tile's place, not its block: the tile shows other blocks later, and
  // a reference into tiles_ would break when the vector grows. The size is read before push_back,
  // so it is the new tile's place.
  object.Get<engine::Button>()->clicked.Add(
      *this, [this, i = tiles_.size()] { OnBlock(tiles_[i].block); });
  tiles_.push_back({*object.Get<CraftItem>()});
}

// Sets everything on the tile except its icon. Since tiles are reused, each property has to be set
// in both directions, or a tile would keep the lock, count or colour of its previous block.
// `index` is the place in the list given to UpdateFragment's loop, which matches the unlocking
// order in categories other than craftable.
void BlocksFragment::Show(Tile& tile, const Voxel& block, int index) {
  CraftItem& item = *tile.item;
  tile.block = block.index;
  item.Owner().SetName(block.VName);
  // The previous block's icon is removed now, as ShowPictures may reach this tile only some frames
  // later.
  item.SetSprite(nullptr);
  if (category_ == Category::craftable) {
    auto& catalogue = CraftingCatalogue::get();
    const int id = catalogue.GetCraftableIdFromBlock(block.index);
    item.ShowCount(PlayerData::get().playerItems.GetCraftableCount(id),
                   catalogue.GetCraftableStatus(id), "{0}");
    // Craftable blocks are not locked here; OnBlock sends the player to crafting if none is owned.
    item.Lock(false);
  } else {
    item.HideCount();
    const bool coins = BoughtWithCoins();
    const int videos = coins ? 0 : blocks_.AdsToUnlock(category_, index);
    // The lock text is the price with coins, and otherwise the number of videos still needed, such
    // as "2".
    item.Lock(coins ? !PlayerData::get().playerItems.IsBlockUnlocked(block.index) : videos > 0);
    if (item.Locked())
      item.SetTextOnLock(
          std::to_string(coins ? SoftCurrency::get().BlockCost(block.index) : videos));
  }
  item.EnableNotification(Quests::get().IsThisBlockNotified(block.index));
  item.Owner().Get<engine::Image>()->color =
      block.index == ExampleInventory::HeldBlock
          ? chosenColor
          : elementTemplate->Owner().Get<engine::Image>()->color;
}

void BlocksFragment::ShowPictures() {
  // Drawing the icons of all blocks at once would take too long. Each frame stops drawing icons
  // after this time, and the next frame goes on.
  constexpr double MaxSeconds = 0.004;
  const double start = engine::Clock::SinceStart();
  for (; tilesWithIcon_ < tilesInUse_; ++tilesWithIcon_) {
    // The time is checked before an icon and not during it, so a slow one can exceed the limit.
    // tilesWithIcon_ keeps the place where the next call continues.
    if (engine::Clock::SinceStart() - start > MaxSeconds) return;
    const Tile& tile = tiles_[tilesWithIcon_];
    tile.item->SetSprite(VoxelSprite::GetVoxelSprite(tile.block));
  }
}

void BlocksFragment::OnFrame() {
  ShowPictures();
  std::uint16_t block = ExampleInventory::HeldBlock;
  const engine::Object* hovered = engine::Pointers::Hovered();
  // The pointer may be over a child of a tile, such as its icon, so the tile is looked for among
  // the parents. Outside the list the name falls back to the held block.
  if (hovered && hovered->IsInside(contentHolder->Owner()))
    if (const auto* item = hovered->GetInParents<CraftItem>())
      block = std::ranges::find(tiles_, item, &Tile::item)->block;
  // The text is set only when the block changes. No block id equals the initial -1, so the first
  // frame sets it in any case.
  if (std::exchange(namedBlock_, block) != block)
    blockName->text = NameOf(Dunmarl::Engine::GetVoxelType(block));
}

void BlocksFragment::OnBlock(std::uint16_t block) {
  States::PauseState* menu = startParameter->pauseState;
  // A press is ignored while another state, such as a popup, is on top of the menu.
  if (Manager::Get<StateMachineManager>().currentState() != menu) return;
  auto& items = PlayerData::get().playerItems;
  // Inactive tiles may still carry this id, but the tiles in use come first in the vector, so the
  // search finds the visible one.
  const auto tile = std::ranges::find(tiles_, block, &Tile::block);
  // The lock is tested before the owned count. What remains is either a craftable block with none
  // left, which opens crafting, or a block that can be held.
  if (tile->item->Locked()) {
    if (BoughtWithCoins())
      Buy(SoftCurrency::get().BlockCost(block), {block});
    else
      OfferMore();
  } else if (CraftingCatalogue::get().IsBlockCraftable(block) &&
             items.GetCraftableCountByBlock(block) <= 0) {
    menu->ChangeForCrafting(block);
  } else {
    ExampleInventory::HeldBlock = block;
    Close();
  }
}

void BlocksFragment::OnUnlockButton() {
  if (!BoughtWithCoins()) return OfferMore();
  std::vector<std::uint16_t> all;
  // Blocks that are already unlocked are included. They add nothing to the price, and PlayerItems
  // doesn't list them twice.
  for (const Voxel* block : blocks_.GetVoxelsForCategory(category_)) all.push_back(block->index);
  // The price is computed once and passed on, so the player pays the amount that the question
  // shows.
  const int price = blocks_.CalculateCostOfCategoryUnlock(category_);
  // The blocks may be scrolled out of sight, so the player is asked.
  using Popup = States::GenericPopupStateStartParameter;
  auto question = std::make_shared<Popup>();
  question->configureMessage = Popup::Text(
      "", Common::Utils::FillIn(GetText("blocks.unlock.question",
                                        "Unlock all blocks of this kind for {0} {coin|coins}?"),
                                price));
  question->configureLeftButton = Popup::Button("menu.cancel", "Cancel");
  question->configureRightButton =
      Popup::Button("menu.unlock", "Unlock", [price, all, panel = engine::Ref(*this)] {
        // The question is removed before the purchase starts, so that this removes the question
        // and not a state opened by the purchase.
        Manager::Get<StateMachineManager>().PopState();
        if (panel) panel->Buy(price, all);
      });
  Manager::Get<StateMachineManager>().PushState<States::GenericPopupState>(question);
}

void BlocksFragment::Buy(int price, const std::vector<std::uint16_t>& blocks) {
  // This panel may be closed by the time the player returns from the coin shop.
  SoftCurrency::get().TryToBuySomething(
      price, [price, blocks, category = category_, panel = engine::Ref<BlocksFragment>(*this)] {
        auto& items = PlayerData::get().playerItems;
        // Saving is put off for the single blocks and done once after the loop.
        for (auto block : blocks) items.OnBlockUnlock(block, false);
        items.SaveToPrefs();
        auto& stats = Manager::Get<StatsManager>();
        const int coins = SoftCurrency::get().GetSoftCurrency();
        const auto& product = Products[int(category)];
        // The number of blocks, not the button pressed, decides which of the two records is made.
        if (blocks.size() == 1)
          stats.BlockBought(blocks[0], product.block, coins, price);
        else
          stats.BlockCategoryUnlock(product.all, coins, price);
        if (panel) panel->UpdateFragment();
      });
}

void BlocksFragment::OfferMore() {
  auto offer = std::make_shared<States::WatchXAdsPopUpStateStartParameter>();
  for (const Voxel* block : blocks_.VoxelsToNextUnlock())
    offer->voxelSpritesToUnlock.push_back(VoxelSprite::GetVoxelSprite(*block));
  offer->reason = StatsManager::AdReason::PELLMOR_BLOCKS_ALL;
  offer->onSuccess = [category = category_, panel = engine::Ref(*this)](bool granted) {
    if (!granted) return;
    // The video counts even if the panel has been closed; this static call needs only the
    // category. A video that isn't granted changes nothing.
    BlocksController::UnLockNextPackage(category);
    if (panel) panel->UpdateFragment();
  };
  Manager::Get<StateMachineManager>().PushState<States::WatchXAdsPopUpState>(offer);
}
