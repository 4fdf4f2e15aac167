#pragma once

#include "crafting/panels/crafting_fragment.h"
#include "engine/canvas/button.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/scroll_view.h"
#include "player/inventory/craft_item.h"

/// Shows the recipes of one category as tiles; pressing one opens its panel. The last category is
/// remembered.
class CraftingRecipesFragment : public CraftingPanel {
 public:
  struct CraftingCategory {
    Craftable::RecipeCategory category = Craftable::RecipeCategory::OTHER;
    engine::Ref<engine::Button> button;
    float width = 100;  // the side length of this category's recipe tiles, in canvas units
    DESCRIBE(CraftingCategory, void, category, button, width)
  };
  /// One tab for each category of recipes. Recipes of a category without a tab aren't listed.
  std::vector<CraftingCategory> craftingTabs;
  engine::Ref<engine::Object> tabsHolder;
  engine::Ref<CraftItem> tileTemplate;  // inactive; copied for each tile
  engine::Ref<engine::GridLayout> gridLayout;
  engine::Ref<engine::ScrollView> scrollRect;
  /// An optional button that offers crafting resources as a free reward.
  engine::Ref<engine::Button> resourcesForAdsButton;
  engine::Color craftableColor, missingColor, lockedColor;  // tile colours, by the recipe's status
  DESCRIBE(CraftingRecipesFragment, CraftingPanel, craftingTabs, tabsHolder, tileTemplate,
           gridLayout, scrollRect, resourcesForAdsButton, craftableColor, missingColor, lockedColor)
  REQUIRED(craftingTabs, tabsHolder, tileTemplate, gridLayout, scrollRect)

  void OnCreated() override;
  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;
  void OnFrame() override { FillTiles(); }

  Craftable::RecipeCategory currentCategory() const {
    return craftingTabs[currentTabIndex_].category;
  }
  void ChangeTab(std::size_t index);

 protected:
  virtual void FillTile(CraftItem& tile, Craftable& recipe);

 private:
  void ShowTabs();
  void UpdateCraftableList();
  bool IsListed(const Craftable& recipe) const;
  /// Fills recipe tiles until this frame's time budget is spent; later frames continue.
  void FillTiles();
  void AddTile();
  /// Shows on a locked tile the progress of the next quest that the recipe needs.
  static void ShowNextQuest(CraftItem& tile, const Craftable& recipe);

  std::size_t currentTabIndex_ = 0;
  std::vector<Craftable*> recipies_;           // the recipes listed now
  std::vector<engine::Ref<CraftItem>> tiles_;  // reused between categories
  std::size_t filled_ = 0;  // how many of `tiles_` already show their current recipe
};
