#pragma once

#include <string>

#include "engine/core/object.h"
#include "ports/craftable.h"

/// Makes a recipe a blueprint: using the crafted item opens the screen for placing its building.
///
///   <recipe name="Castle" craftableType="Custom" sprite="crafting/blueprints/icons/Castle"
///           customCraftableObject="crafting/blueprints/plan" cost="99 Clay"/>
class BlueprintCraftableObject : public engine::Component, public ICustomCraftingItem {
 public:
  std::string blueprintResourceName;  // empty means the recipe's name
  DESCRIBE(BlueprintCraftableObject, engine::Component, blueprintResourceName)

  void OnCraftAction() override;
  void OnUseAction(int craftableId) override;

  /// Opens the placement screen. Placing consumes one of `craftableId`, or nothing if it is -1. A
  /// blueprint that doesn't exist only shows a toast.
  static void Place(const std::string& blueprint, int craftableId);
  /// Returns the recipe's translated name, or `blueprint` if there is no such recipe.
  static std::string Title(const std::string& blueprint, int craftableId);
};
