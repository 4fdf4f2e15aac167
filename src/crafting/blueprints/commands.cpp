// Test-script commands and a developer button for blueprints.
#include <deque>
#include <filesystem>
#include <fstream>
#include <set>

#include "crafting/blueprints/blueprint_craftable_object.h"
#include "crafting/blueprints/blueprint_manager.h"
#include "crafting/blueprints/natural_land.h"
#include "engine/device.h"
#include "engine/walkthrough/command.h"
#include "framework/devtools/dev_fragment.h"
#include "player/hover/camera_events_sender.h"
#include "screens/popups/toast_manager.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"
#include "voxel/store/blueprint_drawing.h"

namespace {
using Common::Managers::Manager;
using Dunmarl::BlueprintData, Dunmarl::Engine, Dunmarl::Index;

/// Whether the cell's block belongs to a building, not to the natural terrain.
bool IsPartOfBuilding(Index position, NaturalLand& land) {
  const std::uint16_t block = CellAt(position).GetVoxel();
  if (PlacedBlueprint::IsNeutral(block) || block == Engine::usefulIDs.blueprintID) return false;
  return land.At(position) == 0 ||
         Dunmarl::Standing::At(position.ToVector3()) == Dunmarl::Standing::Matter::Built;
}

/// Makes a blueprint of the building that has a block at `start`. It consists of all blocks that
/// are connected with that one, also diagonally, and of any others in the box around them.
BlueprintData CreateBlueprint(Index start) {
  constexpr std::size_t MaxBlocks = 50'000;
  NaturalLand land;
  if (!IsPartOfBuilding(start, land)) throw std::runtime_error("nothing is built there");
  std::set<Index> building{start};
  Index low = start, high = start;
  for (std::deque<Index> next{start}; !next.empty(); next.pop_front()) {
    const Index from = next.front();
    for (int i = 0; i < 27; ++i) {
      const Index position = from + Index{i % 3 - 1, i / 3 % 3 - 1, i / 9 - 1};
      if (building.contains(position) || !IsPartOfBuilding(position, land)) continue;
      if (building.size() == MaxBlocks) throw std::runtime_error("the building is too large");
      building.insert(position);
      next.push_back(position);
      low = {std::min(low.x, position.x), std::min(low.y, position.y), std::min(low.z, position.z)};
      high = {std::max(high.x, position.x), std::max(high.y, position.y),
              std::max(high.z, position.z)};
    }
  }
  const Index size = high - low + Index{1, 1, 1};
  BlueprintData data(size.x, size.y, size.z);
  // Copies all blocks of the building in this box, even those that touch no other block, such as a
  // lamp.
  data.ForEachVoxel([&](int, int x, int y, int z) {
    const Index position = low + Index{x, y, z};
    if (!IsPartOfBuilding(position, land)) return;
    data.voxelsArray[data.At(x, y, z)] = CellAt(position).GetVoxel();
    data.rotationsArray[data.At(x, y, z)] = CellAt(position).GetVoxelRotation();
  });
  return data;
}

/// Saves a building as a text file and returns the file's path. Files of this format in
/// tools/blueprints/ become the game's blueprints.
std::string DrawPlan(Index start, const std::string& name) {
  const std::filesystem::path folder = engine::Device::DataFolder() + "/plans";
  std::filesystem::create_directories(folder);
  auto path = folder / (name + ".txt");
  for (int i = 2; std::filesystem::exists(path); ++i)
    path = folder / engine::Join(name, " ", i, ".txt");
  const std::string drawing = Dunmarl::BlueprintDrawing::Draw(CreateBlueprint(start));
  std::ofstream file(path);
  file << "# " << name << ".\n" << drawing;
  if (!file.flush()) throw std::runtime_error(path.string() + " can't be written");
  return path.string();
}

const engine::Command commands[] = {
    {"plan", "BLUEPRINT: opens the screen for placing that building",
     [](const engine::Words& words) -> std::string {
       BlueprintCraftableObject::Place(words[0], -1);
       return "";
     }},
    {"plans",
     "tells how many buildings are unfinished in the world; or: build, makes them build themselves",
     [](const engine::Words& words) -> std::string {
       auto& plans = Manager::Get<BlueprintManager>();
       if (words.Or(0, "") == "build")
         for (const auto& plan : plans.placedBlueprints()) plans.InstantFillAllBlueprint(*plan);
       return std::to_string(plans.placedBlueprints().size());
     }},
    {"draw-plan",
     "X Y Z NAME: saves the building that has a block there as a text file; tells the file",
     [](const engine::Words& words) -> std::string {
       return DrawPlan(Index(glm::round(words.Point(0))), words.Join(3, words.Count()));
     }},
};

const States::DevButton draw{
    75, [] { return "Draw a plan"; },
    [] {
      const auto* hands = engine::FindFirst<CameraEventsSender>();
      std::string answer = "Aim at a building first";
      if (hands && hands->raycastHitInfo().voxelHit) try {
          answer =
              DrawPlan(Index(glm::round(hands->raycastHitInfo().voxelHit.Position())), "Building");
        } catch (const std::exception& error) {
          answer = error.what();
        }
      Manager::Get<ToastManager>().ShowToast(answer, 5);
    },
    [] { return Manager::Contains<BlueprintManager>() && Engine::EngineInstance; }};
}  // namespace
