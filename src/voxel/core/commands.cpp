// The test-script commands that read and change blocks, and the "Edit Mode" button of the
// developers' panel.
#include "engine/walkthrough/command.h"
#include "framework/devtools/dev_fragment.h"
#include "ports/placed_objects.h"
#include "voxel/core/engine.h"
#include "voxel/store/blueprint_data.h"
#include "voxel/types/voxel.h"

namespace {
using namespace Dunmarl;
using engine::Words;

// The block commands need a cell that exists, so a position without a chunk ends them with an
// error instead of doing nothing silently.
VoxelInfo CellAt(const Words& words) {
  if (VoxelInfo cell = Engine::PositionToVoxelInfo(words.Point(0))) return cell;
  throw std::runtime_error("no chunk is loaded there");
}

const engine::Command commands[] = {
    {"cell", "X Y Z: the block id there, or none while it isn't loaded",
     [](const Words& words) -> std::string {
       // Doesn't use CellAt, because a missing chunk is a valid answer here. An empty cell in a
       // loaded chunk gives "0", not "none".
       VoxelInfo cell = Engine::PositionToVoxelInfo(words.Point(0));
       return cell ? std::to_string(cell.GetVoxel()) : "none";
     }},
    {"put", "X Y Z BLOCK: writes a cell",
     [](const Words& words) -> std::string {
       CellAt(words).SetVoxel(static_cast<std::uint16_t>(words.Number(3)), true);
       return "";
     }},
    {"lay", "X Y Z BLOCK: places it as the player's hand does, so that fences and rails join",
     [](const Words& words) -> std::string {
       Voxel::PlaceBlock(CellAt(words), static_cast<std::uint16_t>(words.Number(3)));
       return "";
     }},
    {"dig", "X Y Z [WIDTH HEIGHT DEPTH]: digs a cell, or many at once as an explosion does",
     [](const Words& words) -> std::string {
       // The sizes default to 1, so the short form digs a single cell, while the sizes 2 3 1 cover
       // 2 * 3 * 1 = 6 cells. Empty cells are skipped, and DestroyBlock runs once for each of the
       // others, layer by layer from the bottom.
       const VoxelInfo corner = CellAt(words);
       for (int y = 0; y < words.NumberOr(4, 1); ++y)
         for (int x = 0; x < words.NumberOr(3, 1); ++x)
           for (int z = 0; z < words.NumberOr(5, 1); ++z)
             if (VoxelInfo cell{corner.index + Index(x, y, z), *corner.chunk}; cell.GetVoxel())
               Voxel::DestroyBlock(cell);
       return "";
     }},
    {"build", "X Y Z BLUEPRINT: a whole building, such as Cottage; X Y Z is its lowest corner",
     [](const Words& words) -> std::string {
       // The name is checked before the position, and both before the first cell changes, so
       // neither error leaves half a building.
       auto building = BlueprintDataFiles::ReadDataFromResources(words[3]);
       if (!building) throw std::runtime_error("there is no blueprint \"" + words[3] + "\"");
       const VoxelInfo corner = CellAt(words);
       for (int x = 0; x < building->width; ++x)
         for (int y = 0; y < building->height; ++y)
           for (int z = 0; z < building->depth; ++z)
             if (VoxelInfo cell{corner.index + Index(x, y, z), *corner.chunk}) {
               // The same index selects the block id and its rotation. From the second layer up,
               // empty cells are written as well, so that rooms are cleared of whatever stood
               // there.
               const std::size_t at = building->At(x, y, z);
               // An empty cell of the lowest layer leaves the ground as it is.
               if (y == 0 && building->voxelsArray[at] == 0) continue;
               Voxel::ChangeBlock(cell, building->voxelsArray[at], building->rotationsArray[at]);
             }
       return "";
     }},
    {"place", "X Y Z TEMPLATE: lets a copy stand there, such as a boat",
     [](const Words& words) -> std::string {
       // Needs no loaded chunk, since the point is used as it is and not turned into a cell. An
       // unknown template throws before anything is registered.
       auto* object = engine::Instantiate(words[3]);
       if (!object) throw std::runtime_error("there is no template \"" + words[3] + "\"");
       object->SetPosition(words.Point(0));
       PlacedObjects::get().RegisterTransform(*object);
       return "";
     }},
};

// The button only switches the mode on; pressing it again changes nothing.
const States::DevButton editMode{30, [] { return "Edit Mode"; }, [] { Engine::EditMode = true; }};
}  // namespace
