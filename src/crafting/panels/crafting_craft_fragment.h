#pragma once

#include "crafting/panels/needed_items.h"
#include "crafting/panels/recipe_panel.h"

/// The panel with a recipe's ingredients and the buttons to craft and use it.
class CraftingCraftFragment : public RecipePanel {
 public:
  engine::Ref<CountedItem> resourceElementTemplate;  // inactive; copied for each ingredient
  engine::Ref<engine::Object> resourcesParent;
  engine::Ref<engine::Button> craftButton, useButton, upgradeButton, getResourcesButton;
  DESCRIBE(CraftingCraftFragment, RecipePanel, resourceElementTemplate, resourcesParent,
           craftButton, useButton, upgradeButton, getResourcesButton)
  REQUIRED(resourceElementTemplate, resourcesParent, craftButton, useButton, upgradeButton,
           getResourcesButton)

  void OnCreated() override;
  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;

 private:
  void ShowNeeded();
  void CheckButtonsState();

  /// Crafts one item of the shown recipe and refreshes the panel. Returns false if that isn't
  /// possible.
  bool Craft();
  void OnUseButton();
  void OnUpgradeButton();

  NeededItems needed_;
};
