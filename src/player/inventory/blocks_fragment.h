#pragma once

#include "engine/canvas/scroll_view.h"
#include "framework/states/fragment.h"
#include "player/inventory/blocks_controller.h"
#include "player/inventory/craft_item.h"
#include "screens/pause/pause_state.h"

/// The pause menu's block picker. It lists one category; pressing a block puts it in the player's
/// hand and closes the menu. The category and the scroll position are stored.
class BlocksFragment : public States::FillScrollListFragment {
 public:
  using Category = Dunmarl::Category;
  struct BlocksCategoryTabController {
    Category category = Category::none;
    engine::Ref<engine::Button> button;
    engine::Ref<engine::Image> icon;
    std::uint16_t block = 0;  // the block that the tab's icon shows
    DESCRIBE(BlocksCategoryTabController, void, category, button, icon, block)
  };
  std::vector<BlocksCategoryTabController> tabs;
  engine::Ref<engine::ScrollView> scrollRect;
  engine::Ref<engine::Text> blockName;  // names the block under the mouse, or else the held one
  engine::Ref<engine::Button> unlockButton;  // offers to unlock more blocks of the shown category
  /// The coin display, shown if blocks are unlocked with coins.
  engine::Ref<engine::Object> currencyTracker;
  engine::Color chosenColor;  // the highlight colour of the held block's list entry
  DESCRIBE(BlocksFragment, FillScrollListFragment, tabs, scrollRect, blockName, unlockButton,
           currencyTracker, chosenColor)
  OPERATIONS(BlocksFragment, Close)
  REQUIRED(scrollRect, blockName, unlockButton)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;
  void UpdateFragment() override;
  void Destroy() override { SaveScrollPosition(); }
  void OnFrame() override;

  Category currentCategory() const { return category_; }
  void ChangeTab(Category category);
  /// Closes the menu without changing the held block.
  void Close() { startParameter->pauseState->OnReturn(); }

 private:
  struct Tile {
    engine::Ref<CraftItem> item;
    std::uint16_t block = 0;
  };
  void AddTile();
  void Show(Tile& tile, const Dunmarl::Voxel& block, int index);
  void ShowPictures();
  void ShowOffer();
  void SaveScrollPosition();

  void OnBlock(std::uint16_t block);
  void OnUnlockButton();
  void Buy(int price, const std::vector<std::uint16_t>& blocks);
  void OfferMore();

  BlocksController blocks_;
  Category category_ = Category::none;
  std::vector<Tile> tiles_;        // the block list's entries, pooled and reused for each category
  std::size_t tilesInUse_ = 0;     // how many of `tiles_` are in use; the rest are inactive
  std::size_t tilesWithIcon_ = 0;  // how many of the tiles in use have their icon yet
  int namedBlock_ = -1;  // the id of the block whose name is shown; -1 before any name is shown
};
