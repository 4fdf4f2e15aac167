#pragma once

#include "crafting/panels/crafting_fragment.h"
#include "engine/canvas/button.h"
#include "player/inventory/craft_item.h"

/// The base class of the panels for one recipe. It shows the recipe's name, a large tile and a back
/// button.
class RecipePanel : public CraftingPanel {
 public:
  engine::Ref<engine::Text> title;
  engine::Ref<CraftItem> gigantBlock;
  engine::Ref<engine::Button> returnButton;
  DESCRIBE(RecipePanel, CraftingPanel, title, gigantBlock, returnButton)
  REQUIRED(title, gigantBlock, returnButton)

  void OnCreated() override;
  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;

 protected:
  void ShowCraftable();
};
