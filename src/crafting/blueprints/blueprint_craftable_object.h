#pragma once

#include <string>

#include "engine/core/object.h"
#include "ports/craftable.h"

/// Makes a recipe a plan: who uses the thing chooses where its building will stand.
///
///   <recipe name="Castle" craftableType="Custom" sprite="crafting/blueprints/icons/Castle"
///           customCraftableObject="crafting/blueprints/plan" cost="99 Clay"/>
class BlueprintCraftableObject : public engine::Component, public ICustomCraftingItem {
 public:
  std::string blueprintResourceName;  // empty: as the recipe is called
  DESCRIBE(BlueprintCraftableObject, engine::Component, blueprintResourceName)

  void OnCraftAction() override;
  void OnUseAction(int craftableId) override;

  /// Opens the screen for it. The player has one less of the craftable when the building is placed;
  /// -1 for none. If this game has no such blueprint he is told, and nothing else happens.
  static void Place(const std::string& blueprint, int craftableId);
  /// In the player's language.
  static std::string Title(const std::string& blueprint, int craftableId);
};
