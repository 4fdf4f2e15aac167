// Draws the buildings that players can place: content/crafting/blueprints/icons/ holds an icon for
// each. Run it in the game's folder after build-blueprints:
//
//   build/everyday/tools/build-blueprint-icons
#include <iostream>

#include "crafting/blueprints/blueprint_look.h"
#include "engine/core/template.h"
#include "icon-sheet.h"
#include "voxel/core/engine.h"

using namespace engine;

int main() {
  constexpr int Side = 192, Columns = 8;
  Resources::MountContent();
  if (!Window::Open("icons", 16, 16, true)) return 1;
  Object& world = CreateObject("world");
  world.SetActive(false);
  auto& chunks = world.Add<Dunmarl::ChunkManager>();
  chunks.ChunkObject = Load<Template>("voxel/chunk");
  chunks.tileset = Load<Texture>("blocks/sheet");
  auto& blocks = world.Add<Dunmarl::Engine>();
  blocks.meshingAlgorithm = Dunmarl::MeshingAlgorithm::GREEDY;
  blocks.lSaveVoxelData = false;
  world.SetActive(true);

  std::vector<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator("content/Blueprints"))
    names.push_back(file.path().stem().string());
  std::ranges::sort(names);
  IconSheet icons("crafting/blueprints/icons", Side, Columns, int(names.size()));
  for (const std::string& name : names) {
    Object& building = CreateObject(name);
    building.Add<BlueprintLook>().Show(*Dunmarl::BlueprintDataFiles::ReadDataFromResources(name));
    icons.Add(building, name);
    DestroyNow(&building);
  }
  if (!icons.Save()) return std::cerr << "the icons can't be written\n", 1;
  std::cout << names.size() << " icons\n";
}
