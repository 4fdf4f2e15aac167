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
/// The player has the best of a kind.
class CraftingFullyUpgradedFragment : public RecipePanel {
 public:
  DESCRIBE(CraftingFullyUpgradedFragment, RecipePanel)
};
REGISTER_COMPONENT(CraftingFullyUpgradedFragment)
}  // namespace
