// The recipes of a kitchen. The menu, the prices and the lessons are all derived from them.
#pragma once

#include <vector>

#include "cooking/game_product.h"

namespace Cooking {

/// One step of cooking: using `product` on `device` makes `result`.
struct Recipe {
  /// The product that the cook holds; null if the result is taken from a box.
  std::shared_ptr<engine::Template> product;
  std::string device;  // the key of the device or product that `product` is used on
  std::shared_ptr<engine::Template> result;
  DESCRIBE(Recipe, void, product, device, result)

  GameProduct* productScript() const { return product ? product->Get<GameProduct>() : nullptr; }
  GameProduct& resultScript() const { return *result->Get<GameProduct>(); }
  /// Returns the keys of the input, the device and the result in one string, for log messages.
  std::string Text() const;
};

/// The recipe table of a kitchen. Every lookup takes the first recipe that matches.
class RecipesList : public engine::Component {
 public:
  std::vector<Recipe> recipes;
  std::shared_ptr<engine::Template> burntDish;  // what a device makes when no recipe matches
  DESCRIBE(RecipesList, engine::Component, recipes, burntDish)
  REQUIRED(burntDish)

  /// Returns the device or the product that the recipe's `device` names, or null if there is
  /// neither.
  IUsable* deviceScript(const Recipe& recipe) const;
  /// Returns the result of using `product` on `usable`, or null if no recipe matches. `product` is
  /// null for an empty hand.
  const engine::Template* GetResult(const GameProduct* product, const IUsable& usable) const;
  bool CanUse(const GameProduct& product, IUsable& usable) const;
  /// Returns the sum of the prices of all devices that the product is made with. Throws if no
  /// recipe makes it.
  int GetProductPrice(const std::string& productKey) const;
  /// Returns all recipes needed to make the product, the final one first.
  std::vector<const Recipe*> GetRecipesToProduct(const GameProduct& product) const;
  bool IsProductUnlocked(const GameProduct& product) const;
  /// Returns the dishes that customers can order with the devices unlocked so far.
  std::vector<GameProduct*> GetAvaibleProducts() const;
  /// Returns the one of these dishes that the cook most likely wants to make: one that takes the
  /// ingredient, and if possible is made with the device. Null if no dish can be made at all.
  GameProduct* FindDishFor(const GameProduct& ingredient, const IUsable& device) const;
};

}  // namespace Cooking
