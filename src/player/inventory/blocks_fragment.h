#pragma once

#include "engine/canvas/scroll_view.h"
#include "framework/states/fragment.h"
#include "player/inventory/blocks_controller.h"
#include "player/inventory/craft_item.h"
#include "screens/pause/pause_state.h"

/// The panel of the pause menu where the player chooses the block to build with. It shows the
/// blocks of one category; a press on one takes it in the hand and closes the menu. Category and
/// place in the list are remembered.
class BlocksFragment : public States::FillScrollListFragment {
 public:
  using Category = Dunmarl::Category;
  struct BlocksCategoryTabController {
    Category category = Category::none;
    engine::Ref<engine::Button> button;
    engine::Ref<engine::Image> icon;
    std::uint16_t block = 0;  // that the icon shows
    DESCRIBE(BlocksCategoryTabController, void, category, button, icon, block)
  };
  std::vector<BlocksCategoryTabController> tabs;
  engine::Ref<engine::ScrollView> scrollRect;
  engine::Ref<engine::Text> blockName;          // of the block under the mouse, else in the hand
  engine::Ref<engine::Button> unlockButton;     // offers to open more blocks of the category
  engine::Ref<engine::Object> currencyTracker;  // shown where blocks cost coins
  engine::Color chosenColor;                    // of the tile of the block in the hand
  DESCRIBE(BlocksFragment, FillScrollListFragment, tabs, scrollRect, blockName, unlockButton,
           currencyTracker, chosenColor)
  OPERATIONS(BlocksFragment, Close)
  REQUIRED(scrollRect, blockName, unlockButton)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;
  void UpdateFragment() override;
  void Destroy() override { RememberPlace(); }
  void OnFrame() override;

  Category currentCategory() const { return category_; }
  void ChangeTab(Category category);
  /// Back to the world, with the same block as before.
  void Close() { startParameter->pauseState->OnReturn(); }

 private:
  struct Tile {
    engine::Ref<CraftItem> item;
    std::uint16_t block = 0;
  };
  void AddTile();
  void Show(Tile& tile, const Dunmarl::Voxel& block, int place);
  void ShowPictures();
  void ShowOffer();
  void RememberPlace();

  void OnBlock(std::uint16_t block);
  void OnUnlockButton();
  void Buy(int price, const std::vector<std::uint16_t>& blocks);
  void OfferMore();

  BlocksController blocks_;
  Category category_ = Category::none;
  std::vector<Tile> tiles_;   // used again for each category
  std::size_t shown_ = 0;     // of them; those that are left over are off
  std::size_t pictured_ = 0;  // of those, the ones that have their picture
  int named_ = -1;            // the block whose name is shown
};
