#pragma once

#include "crafting/panels/crafting_fragment.h"
#include "engine/canvas/button.h"
#include "player/inventory/craft_item.h"

/// Base of the panels about a single recipe: its name, a large tile, and the way back to the list.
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
