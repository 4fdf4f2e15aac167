#pragma once

#include "crafting/panels/counted_item.h"
#include "crafting/panels/recipe_panel.h"

/// What a thing takes, and the buttons to make and to use it.
class CraftingCraftFragment : public RecipePanel {
 public:
  engine::Ref<CountedItem> resourceElementTemplate;  // switched off in the view, and copied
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

  /// False if it can't be made, which the player was told.
  bool Craft();
  void OnUseButton();
  void OnUpgradeButton();

  std::vector<engine::Ref<CountedItem>> needed_;  // used again for each recipe
};
