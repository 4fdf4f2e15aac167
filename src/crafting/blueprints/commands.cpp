// What a walkthrough, and a developer, can do with plans of buildings.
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

/// What somebody built there, and not the landscape.
bool IsPartOfBuilding(Index place, NaturalLand& land) {
  const std::uint16_t block = CellAt(place).GetVoxel();
  if (PlacedBlueprint::IsNeutral(block) || block == Engine::usefulIDs.blueprintID) return false;
  return land.At(place) == 0 ||
         Dunmarl::Standing::At(place.ToVector3()) == Dunmarl::Standing::Matter::Built;
}

/// All that hangs together with a block, also across corners.
BlueprintData CreateBlueprint(Index start) {
  constexpr std::size_t Most = 50'000;
  NaturalLand land;
  if (!IsPartOfBuilding(start, land)) throw std::runtime_error("nothing is built there");
  std::set<Index> building{start};
  Index low = start, high = start;
  for (std::deque<Index> next{start}; !next.empty(); next.pop_front()) {
    const Index from = next.front();
    for (int i = 0; i < 27; ++i) {
      const Index place = from + Index{i % 3 - 1, i / 3 % 3 - 1, i / 9 - 1};
      if (building.contains(place) || !IsPartOfBuilding(place, land)) continue;
      if (building.size() == Most) throw std::runtime_error("the building is too large");
      building.insert(place);
      next.push_back(place);
      low = {std::min(low.x, place.x), std::min(low.y, place.y), std::min(low.z, place.z)};
      high = {std::max(high.x, place.x), std::max(high.y, place.y), std::max(high.z, place.z)};
    }
  }
  const Index size = high - low + Index{1, 1, 1};
  BlueprintData data(size.x, size.y, size.z);
  data.ForEachVoxel([&](int, int x, int y, int z) {  // and what is alone in there, such as a lamp
    const Index place = low + Index{x, y, z};
    if (!IsPartOfBuilding(place, land)) return;
    data.voxelsArray[data.At(x, y, z)] = CellAt(place).GetVoxel();
    data.rotationsArray[data.At(x, y, z)] = CellAt(place).GetVoxelRotation();
  });
  return data;
}

/// Tells the file. From tools/blueprints/ it gets into the game.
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
    {"plan", "BLUEPRINT: the player chooses where it will stand",
     [](const engine::Words& words) -> std::string {
       BlueprintCraftableObject::Place(words[0], -1);
       return "";
     }},
    {"plans", "how many there are in the world; or: build, which lets all build themselves",
     [](const engine::Words& words) -> std::string {
       auto& plans = Manager::Get<BlueprintManager>();
       if (words.Or(0, "") == "build")
         for (const auto& plan : plans.placedBlueprints()) plans.InstantFillAllBlueprint(*plan);
       return std::to_string(plans.placedBlueprints().size());
     }},
    {"draw-plan", "X Y Z NAME: of the building that has a block there; tells the file",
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
