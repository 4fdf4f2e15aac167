#include "crafting/panels/recipe_panel.h"

void RecipePanel::OnCreated() {
  returnButton->clicked.Add(*this, [this] { tab().ShowRecipes(); });
}

void RecipePanel::Init(std::shared_ptr<States::FragmentStartParameter> parameter) {
  CraftingPanel::Init(std::move(parameter));
  ShowCraftable();
}

void RecipePanel::ShowCraftable() {
  title->text = craftable().Title();
  gigantBlock->ShowCraftable(craftable(), craftable().status());
}

namespace {
/// The panel of an upgradeable recipe whose last step the player owns.
class CraftingFullyUpgradedFragment : public RecipePanel {
 public:
  DESCRIBE(CraftingFullyUpgradedFragment, RecipePanel)
};
REGISTER_COMPONENT(CraftingFullyUpgradedFragment)
}  // namespace
