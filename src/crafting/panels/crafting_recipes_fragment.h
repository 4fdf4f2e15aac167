#pragma once

#include "crafting/panels/crafting_fragment.h"
#include "engine/canvas/button.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/scroll_view.h"
#include "player/inventory/craft_item.h"

/// All recipes of a category as tiles; a press on one opens its panel. The category is remembered.
class CraftingRecipesFragment : public CraftingPanel {
 public:
  struct CraftingCategory {
    Craftable::RecipeCategory category = Craftable::RecipeCategory::OTHER;
    engine::Ref<engine::Button> button;
    float width = 100;  // of its tiles
    DESCRIBE(CraftingCategory, void, category, button, width)
  };
  /// Recipes of other categories aren't listed.
  std::vector<CraftingCategory> craftingTabs;
  engine::Ref<engine::Object> tabsHolder;
  engine::Ref<CraftItem> tileTemplate;  // switched off in the view, and copied from there
  engine::Ref<engine::GridLayout> gridLayout;
  engine::Ref<engine::ScrollView> scrollRect;
  engine::Ref<engine::Button> resourcesForAdsButton;        // may be absent
  engine::Color craftableColor, missingColor, lockedColor;  // of the tiles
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
  bool Lists(const Craftable& recipe) const;
  /// Goes on until all tiles are there, a few in a frame.
  void FillTiles();
  void AddTile();
  static void ShowWhatOpens(CraftItem& tile, const Craftable& recipe);

  std::size_t currentTabIndex_ = 0;
  std::vector<Craftable*> recipies_;           // that are listed now
  std::vector<engine::Ref<CraftItem>> tiles_;  // used again for each category
  std::size_t filled_ = 0;                     // of them, as the recipes are now
};
