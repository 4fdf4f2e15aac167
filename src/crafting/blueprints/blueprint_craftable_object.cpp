/*
 * Takes a crafted blueprint item to the screen where its building is positioned. Using the item
 * settles the blueprint's name, then Place reads that blueprint, creates a movable building at the
 * player's position and hands it to the placement state. The recipe's id goes along with the
 * building; nothing here touches the inventory.
 */
#include "crafting/blueprints/blueprint_craftable_object.h"

#include "crafting/blueprints/isometric_object_placement_state.h"
#include "framework/config/translations_manager.h"
#include "framework/stats/stats_manager.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "ports/crafting.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"

REGISTER_COMPONENT(BlueprintCraftableObject)

using Common::Managers::Manager, Common::Managers::StateMachineManager;
using Common::Managers::StatsManager;

void BlueprintCraftableObject::OnCraftAction() {
  Manager::Get<StatsManager>().Blueprint(StatsManager::BlueprintAction::CRAFTED);
}

void BlueprintCraftableObject::OnUseAction(int craftableId) {
  const Craftable* recipe = CraftingCatalogue::get().GetCraftable(craftableId);
  // Without a recipe, the component's own name is used even if it is empty, because there is no
  // `recipe->name` to read.
  const bool named = !blueprintResourceName.empty() || !recipe;
  Place(named ? blueprintResourceName : recipe->name, craftableId);
}

std::string BlueprintCraftableObject::Title(const std::string& blueprint, int craftableId) {
  const Craftable* recipe = CraftingCatalogue::get().GetCraftable(craftableId);
  return recipe ? recipe->Title() : blueprint;
}

void BlueprintCraftableObject::Place(const std::string& blueprint, int craftableId) {
  auto data = Dunmarl::BlueprintDataFiles::ReadDataFromResources(blueprint);
  const PlayerGraphic* player = Player::Figure();
  // Both are checked before anything is created, so a failure leaves the current screen as it is.
  if (!data || !player) {
    Manager::Get<ToastManager>().ShowToast(Common::Managers::TranslationsManager::GetText(
        "blueprint.missing", "This plan can't be read."));
    return;
  }
  engine::Object& object = engine::CreateObject("Blueprint placement");
  object.SetPosition(player->Owner().Position());
  auto& building = object.Add<IsometricPlaceableBlueprint>();
  building.SetBlueprint(std::move(data), blueprint, player->Owner().Angles().y);
  building.craftableId = craftableId;
  auto parameter = std::make_shared<States::IsometricObjectPlacementStateStartParameter>();
  parameter->obj = building;
  parameter->title = Title(blueprint, craftableId);
  // Goes back to play first, so that the placement state lies directly on top of it.
  States::ReturnToPlay();
  Manager::Get<StateMachineManager>().PushState<States::IsometricObjectPlacementState>(parameter);
}
