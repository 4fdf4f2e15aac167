/*
 * Starts the placement of a building. It reads the blueprint, puts it on a new scene object at the
 * player's position, and passes that object with its title to the placement screen, which owns it
 * from then on. Everything that can fail is checked first, so a missing blueprint or player leaves
 * no stray object and no changed screen.
 */
#include "crafting/blueprints/blueprint_placement.h"

#include "crafting/blueprints/isometric_object_placement_state.h"
#include "engine/walkthrough/command.h"
#include "framework/config/translations_manager.h"
#include "player/looks/player_graphic.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"

using Common::Managers::Manager, Common::Managers::StateMachineManager;
using Common::Managers::TranslationsManager;

std::string BlueprintTitle(const std::string& blueprintName) {
  return TranslationsManager::GetText("blueprint.name." + blueprintName, blueprintName);
}

bool PlaceBlueprint(const std::string& blueprintName, int craftableId) {
  auto blueprint = Dunmarl::BlueprintDataFiles::ReadDataFromResources(blueprintName);
  const PlayerGraphic* player = PlayerGraphic::controlledPlayerInstance;
  if (!blueprint || !player) {
    Manager::Get<ToastManager>().ShowToast(
        TranslationsManager::GetText("blueprint.missing", "This plan can't be read."));
    return false;
  }
  engine::Object& object = engine::CreateObject("Blueprint placement");
  object.SetPosition(player->Owner().Position());
  auto& building = object.Add<IsometricPlaceableBlueprint>();
  // The data is moved into the object, so `blueprint` must not be used below. The player's heading
  // gives the building its first orientation.
  building.SetBlueprint(std::move(blueprint), blueprintName, player->Owner().Angles().y);
  building.craftableId = craftableId;
  auto parameter = std::make_shared<States::IsometricObjectPlacementStateStartParameter>();
  parameter->obj = building;
  parameter->title = BlueprintTitle(blueprintName);
  // This must come before PushState: ReturnToPlay is also how the placement screen is left, so
  // calling it afterwards would close the new screen.
  States::ReturnToPlay();
  Manager::Get<StateMachineManager>().PushState<States::IsometricObjectPlacementState>(parameter);
  return true;
}

static const engine::Command plan("plan", "BLUEPRINT: the player chooses where it will stand",
                                  [](const engine::Words& words) -> std::string {
                                    PlaceBlueprint(words[0], -1);
                                    return "";
                                  });
