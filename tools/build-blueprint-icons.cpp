// Draws the icons of the buildings in content/crafting/recipes/blueprints.xml. Run it in the game's
// folder after build-blueprints:
//
//   build/everyday/tools/build-blueprint-icons
#include <iostream>

#include "crafting/blueprints/blueprint_look.h"
#include "crafting/craftable_list.h"
#include "engine/core/template.h"
#include "icon-sheet.h"
#include "voxel/core/engine.h"

using namespace engine;

int main() {
  constexpr int Side = 192, Columns = 8;
  Resources::MountContent();
  if (!IconSheet::OpenWindow()) return 1;
  Object& world = CreateObject("world");
  // The object stays inactive until both components have their settings, so that they don't start
  // with half of them.
  world.SetActive(false);
  auto& chunks = world.Add<Dunmarl::ChunkManager>();
  chunks.ChunkObject = Load<Template>("voxel/chunk");
  chunks.tileset = Load<Texture>("blocks/sheet");
  auto& blocks = world.Add<Dunmarl::Engine>();
  blocks.meshingAlgorithm = Dunmarl::MeshingAlgorithm::GREEDY;
  blocks.lSaveVoxelData = false;
  world.SetActive(true);

  const auto plans = Load<RecipeFile>("crafting/recipes/blueprints");
  IconSheet icons("crafting/blueprints/icons", Side, Columns, int(plans->recipe.size()));
  // Each plan's name serves three times: for the object, for the blueprint's data and for the
  // icon.
  for (const Craftable& plan : plans->recipe) {
    Object& building = CreateObject(plan.name);
    building.Add<BlueprintLook>().Show(
        *Dunmarl::BlueprintDataFiles::ReadDataFromResources(plan.name));
    icons.Add(building, plan.name);
    // The building goes at once, so that it isn't in the picture of the next one.
    DestroyNow(&building);
  }
  // The comma operator prints the message first and then returns 1 as the exit code.
  if (!icons.Save()) return std::cerr << "the icons can't be written\n", 1;
  std::cout << plans->recipe.size() << " icons\n";
}
