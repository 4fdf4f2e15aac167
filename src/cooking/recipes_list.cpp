/*
 * Answers questions about dishes from one table of recipes. The key in a recipe's `device` may
 * name a device or another product, and deviceScript resolves it for the methods that trace a
 * product back through its inputs. The menu rests on the unlock check, and the suggested dish on
 * the menu. Tracing back is recursive, so no product may be needed, directly or through others, to
 * make itself.
 */
#include "cooking/recipes_list.h"

#include <algorithm>

#include "common/scene/misc.h"
#include "cooking/work_controller.h"

namespace Cooking {

REGISTER_COMPONENT(RecipesList)

namespace {
/// True if the recipe's input product has this key.
bool Takes(const Recipe& recipe, const std::string& key) {
  return recipe.product && recipe.productScript()->Key() == key;
}
}  // namespace

std::string Recipe::Text() const {
  return (product ? productScript()->Key() : "null") + " " + device + " " + resultScript().Key();
}

// The kitchen's devices are searched before the products, so a device hides a product with the
// same key. The list must sit below a WorkController in the object tree.
IUsable* RecipesList::deviceScript(const Recipe& recipe) const {
  if (const auto* workPlace = Owner().GetInParents<WorkController>()->workPlace.Get())
    if (Device* device = workPlace->Find(recipe.device)) return device;
  for (const Recipe& other : recipes)
    if (other.resultScript().Key() == recipe.device) return &other.resultScript();
  return nullptr;
}

// Tries the recipes as written first, then with the roles swapped if both sides are products. If a
// recipe uses A on B, holding B and tapping A is found by the second loop.
const engine::Template* RecipesList::GetResult(const GameProduct* product,
                                               const IUsable& usable) const {
  const std::string device = usable.GetKey();
  const std::string held = product ? product->Key() : "";
  const bool combines = product && dynamic_cast<const GameProduct*>(&usable);
  for (const Recipe& recipe : recipes)
    if (recipe.device == device && (product ? Takes(recipe, held) : !recipe.product))
      return recipe.result.get();
  // A recipe that combines two products works with either of them in the hand.
  for (const Recipe& recipe : recipes)
    if (combines && recipe.device == held && Takes(recipe, device)) return recipe.result.get();
  return nullptr;
}

// GetResult ignores locks, so they are checked here.
bool RecipesList::CanUse(const GameProduct& product, IUsable& usable) const {
  return GetResult(&product, usable) && usable.Unlocked();
}

// Adds the device's price to that of the input, worked out the same way. A device of 5 and an
// input that costs 3 give 8. A key that resolves to nothing adds 0.
int RecipesList::GetProductPrice(const std::string& productKey) const {
  for (const Recipe& recipe : recipes) {
    if (recipe.resultScript().Key() != productKey) continue;
    const IUsable* device = deviceScript(recipe);
    return (device ? device->GetPrice() : 0) +
           (recipe.product ? GetProductPrice(recipe.productScript()->Key()) : 0);
  }
  throw std::logic_error("No recipe makes \"" + productKey + "\"");
}

std::vector<const Recipe*> RecipesList::GetRecipesToProduct(const GameProduct& product) const {
  const std::string key = product.Key();
  auto recipe = std::find_if(recipes.begin(), recipes.end(),
                             [&](const Recipe& r) { return r.resultScript().Key() == key; });
  if (recipe == recipes.end()) throw std::logic_error("No recipe makes \"" + key + "\"");
  // These pointers lead into `recipes` and hold only until that vector changes.
  std::vector<const Recipe*> steps{&*recipe};
  auto add = [&](const GameProduct* input) {
    if (!input) return;
    auto inputSteps = GetRecipesToProduct(*input);
    steps.insert(steps.end(), inputSteps.begin(), inputSteps.end());
  };
  // The cast gives null for a real device, which adds no steps. If the recipe combines two
  // products, the steps of the one on the slot come before those of the one in the hand.
  add(dynamic_cast<GameProduct*>(deviceScript(*recipe)));
  add(recipe->productScript());
  return steps;
}

bool RecipesList::IsProductUnlocked(const GameProduct& product) const {
  const std::string key = product.Key();
  // One usable recipe is enough: if the first needs a locked device, a later one can still make
  // the product available.
  return std::any_of(recipes.begin(), recipes.end(), [&](const Recipe& recipe) {
    if (recipe.resultScript().Key() != key) return false;
    IUsable* device = deviceScript(recipe);
    return device && device->Unlocked() &&
           (!recipe.product || IsProductUnlocked(*recipe.productScript()));
  });
}

std::vector<GameProduct*> RecipesList::GetAvaibleProducts() const {
  std::vector<GameProduct*> menu;
  for (const Recipe& recipe : recipes) {
    GameProduct& dish = recipe.resultScript();
    if (dish.canBeOrdered && std::find(menu.begin(), menu.end(), &dish) == menu.end() &&
        IsProductUnlocked(dish))
      menu.push_back(&dish);
  }
  return menu;
}

GameProduct* RecipesList::FindDishFor(const GameProduct& ingredient, const IUsable& device) const {
  const auto menu = GetAvaibleProducts();
  const std::string held = ingredient.Key(), used = device.GetKey();
  // Pairs compare their first members first, so a dish that takes the ingredient but not the
  // device beats one that only uses the device. Among equals the earliest on the menu wins.
  const auto best = std::ranges::max_element(menu, {}, [&](const GameProduct* dish) {
    const auto steps = GetRecipesToProduct(*dish);
    auto any = [&](auto fits) { return std::ranges::any_of(steps, fits); };
    return std::pair(any([&](const Recipe* step) { return Takes(*step, held); }),
                     any([&](const Recipe* step) { return step->device == used; }));
  });
  return best == menu.end() ? nullptr : *best;
}

}  // namespace Cooking
