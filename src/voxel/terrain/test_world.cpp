// Generates the developers' test world. It shows all block types in rows of seven, with a strip for
// each category.
#include <map>

#include "ports/crafting.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

std::map<Voxel::Category, std::vector<Voxel*>> TerrainGenerator::GetVoxelsByPriorityAndCategory() {
  std::map<Voxel::Category, std::vector<Voxel*>> blocks;
  // Gives each category a list, even if it stays empty. GenerateTestWorldVoxelData relies on this
  // for `at` and for the number of strips.
  for (const auto& category : NamedValues(Voxel::Category())) blocks[category.value];
  for (std::size_t id = 1; id < Engine::Blocks.size(); ++id) {
    Voxel* block = Engine::Blocks[id];
    // Skips empty slots and slots that hold a type with another index, so that no type is listed
    // under a foreign id.
    if (block && block->index == id && !block->editorOnly)
      blocks[block->blockCategory].push_back(block);
  }
  for (auto& [category, list] : blocks) {
    if (category == Voxel::Category::craftable) {
      auto& catalogue = CraftingCatalogue::get();
      std::erase_if(list, [&](Voxel* block) { return !catalogue.IsBlockCraftable(block->index); });
      // The keys compare by status first and then by recipe id; a missing recipe counts as status
      // 0.
      std::map<Voxel*, std::pair<int, int>> sortKeys;
      for (Voxel* block : list) {
        const int id = catalogue.GetCraftableIdFromBlock(block->index);
        const Craftable* recipe = catalogue.GetCraftable(id);
        sortKeys[block] = {recipe ? recipe->GetStatusValue() : 0, id};
      }
      std::ranges::stable_sort(list, {}, [&](Voxel* block) { return sortKeys[block]; });
    } else if (Engine::EngineInstance) {
      // The sort is stable, so blocks of equal priority stay in the order of their ids.
      auto& priorities = Engine::EngineInstance->voxelToPriority;
      std::ranges::stable_sort(list, {}, [&](Voxel* block) { return priorities[block]; });
    }
  }
  return blocks;
}

void TerrainGenerator::GenerateTestWorldVoxelData(int, ChunkCells& chunk) {
  // The blocks stand in rows of `Columns` blocks, `Spacing` cells apart.
  constexpr int Spacing = 4, Columns = 7;
  constexpr int Floor = 8, BlockLevel = 12;  // the world y of the ground, and of the shown blocks
  const auto blocks = GetVoxelsByPriorityAndCategory();
  const auto& ids = Engine::usefulIDs;
  for (int z = 0; z < chunk.SideLength; ++z)
    for (int x = 0; x < chunk.SideLength; ++x) {
      const Index cell = chunk.InWorld(x, 0, z);
      // Columns run towards negative x and rows towards positive z. The cell x = -32, z = 8 has
      // column 8 and row 2. That is strip 1 and number 1 + 7 * 2 = 15 in its list.
      const int column = -cell.x / Spacing, row = cell.z / Spacing;
      const bool isSlot = cell.x <= 0 && cell.z >= 0 && cell.x % Spacing == 0 &&
                          cell.z % Spacing == 0 && column < int(blocks.size()) * Columns;
      const int strip = column / Columns;
      const auto ground = !isSlot          ? ids.grassBlockID
                          : strip % 2 == 0 ? ids.stoneBlockID
                                           : ids.dirtBlockID;
      for (int y = 0; y < chunk.SideLength && cell.y + y <= Floor; ++y)
        chunk.SetVoxelSimple(x, y, z, ground);
      // The shown blocks' level as a height within this chunk. Chunks that don't contain that
      // level get only ground, if anything.
      const int y = BlockLevel - cell.y;
      if (!isSlot || y < 0 || y >= chunk.SideLength) continue;
      // The strip's number is used as the category's value, so the values must run from 0 without
      // gaps, or `at` throws.
      const auto& list = blocks.at(Voxel::Category(strip));
      const std::size_t number = column % Columns + Columns * row;
      if (number < list.size()) chunk.SetVoxel(x, y, z, list[number]->index, false, 2);
    }
}

}  // namespace Dunmarl
