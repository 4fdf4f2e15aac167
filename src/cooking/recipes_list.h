// What can be made from what: the one source for menus, prices and lessons.
#pragma once

#include <vector>

#include "cooking/game_product.h"

namespace Cooking {

/// "Dough on the oven gives bread."
struct Recipe {
  std::shared_ptr<engine::Template> product;  // what the cook holds; none: he takes it from a box
  std::string device;                         // key of what it is used on: a device or a product
  std::shared_ptr<engine::Template> result;
  DESCRIBE(Recipe, void, product, device, result)

  GameProduct* productScript() const { return product ? product->Get<GameProduct>() : nullptr; }
  GameProduct& resultScript() const { return *result->Get<GameProduct>(); }
  /// For the log.
  std::string Text() const;
};

/// In a kitchen. The first recipe that fits wins everywhere.
class RecipesList : public engine::Component {
 public:
  std::vector<Recipe> recipes;
  std::shared_ptr<engine::Template> burntDish;  // made of what has no recipe
  DESCRIBE(RecipesList, engine::Component, recipes, burntDish)
  REQUIRED(burntDish)

  /// What the recipe's `device` names: a device of this kitchen, or a product.
  /// None if neither.
  IUsable* deviceScript(const Recipe& recipe) const;
  /// None if nothing comes of it. `product` is what is held, if anything.
  const engine::Template* GetResult(const GameProduct* product, const IUsable& usable) const;
  bool CanUse(const GameProduct& product, IUsable& usable) const;
  /// The sum of all that a dish is made on.
  int GetProductPrice(const std::string& productKey) const;
  /// All steps to a dish, the last one first.
  std::vector<const Recipe*> GetRecipesToProduct(const GameProduct& product) const;
  bool IsProductUnlocked(const GameProduct& product) const;
  /// What guests can order now.
  std::vector<GameProduct*> GetAvaibleProducts() const;
};

}  // namespace Cooking
