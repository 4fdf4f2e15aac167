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
  std::string blueprintResourceName;  // a name in content/Blueprints/; empty: the recipe's name
  DESCRIBE(BlueprintCraftableObject, engine::Component, blueprintResourceName)

  void OnCraftAction() override;
  void OnUseAction(int craftableId) override;

  /// Opens the screen on which the player positions this blueprint. Placing it consumes one of
  /// `craftableId`, or nothing if that is -1. A blueprint that doesn't exist only shows a toast.
  static void Place(const std::string& blueprint, int craftableId);
  /// Returns the translated name of the recipe `craftableId`, or `blueprint` if there is no such
  /// recipe.
  static std::string Title(const std::string& blueprint, int craftableId);
};
