/*
 * Picks a block's shape and rotation by which of its four sides hold blocks of its family.
 * CheckLevel turns the sides into a bit mask, ShapeThatJoins and connectionRotate turn the mask
 * into a shape and a rotation, and SetShape writes them. Placing, removing or rebuilding a block
 * also reshapes its neighbours.
 */
#include "voxel/behaviours/auto_connection_voxel_events.h"

#include <bit>

#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(AutoConnectionVoxelEvents)

std::uint8_t AutoConnectionVoxelEvents::connectionRotate(int neighbors) {
  // Indexed by the mask; a quarter turn goes from right to back, left and front. Right and back (8
  // + 1 = 9) is the corner at rotation 0; back and left (1 + 2 = 3) is that corner after one turn.
  static constexpr std::uint8_t turns[16] = {0, 1, 2, 1, 3, 3, 2, 2, 0, 0, 0, 1, 3, 0, 3, 0};
  return turns[neighbors & 15];
}

bool AutoConnectionVoxelEvents::IsInFamily(const VoxelInfo& cell) const {
  return std::ranges::find(blockConnectionsID, cell.GetVoxel()) != blockConnectionsID.end();
}

std::array<VoxelInfo, 4> AutoConnectionVoxelEvents::neighborIndexes(const VoxelInfo& cell,
                                                                    int level) {
  // An invalid cell gives four empty results, so its chunk isn't dereferenced.
  if (!cell) return {};
  auto at = [&](int x, int z) { return VoxelInfo(cell.index + Index(x, level, z), *cell.chunk); };
  return {at(0, 1), at(1, 0), at(0, -1), at(-1, 0)};
}

AutoConnectionVoxelEvents::Joins AutoConnectionVoxelEvents::CheckLevel(const VoxelInfo& cell,
                                                                       int level) const {
  // Must keep the order of neighborIndexes: front, right, back, left.
  static constexpr int bits[4] = {4, 8, 1, 2};
  Joins joins;
  auto around = neighborIndexes(cell, level);
  for (int i = 0; i < 4; ++i)
    if (IsInFamily(around[i])) {
      ++joins.count;
      joins.neighbors += bits[i];
    }
  return joins;
}

int AutoConnectionVoxelEvents::ShapeThatJoins(int neighbors) {
  const int count = std::popcount(unsigned(neighbors));
  const bool straight = neighbors == Across || neighbors == Along;
  // Mask 10 gives the straight piece, 2, and mask 9 the corner, 3. Since two neighbours take up
  // two indexes, three neighbours give 4.
  return count < 2 ? count : count == 2 ? (straight ? 2 : 3) : count + 1;
}

void AutoConnectionVoxelEvents::CheckNeighborConnection(const VoxelInfo& cell) {
  const int neighbors = CheckLevel(cell, 0).neighbors;
  SetShape(cell, ShapeThatJoins(neighbors), connectionRotate(neighbors));
}

void AutoConnectionVoxelEvents::Connect(ChunkCells& cells) {
  for (int cell = 0; cell < int(cells.VoxelData.size()); ++cell) {
    const std::uint16_t id = cells.GetVoxelSimple(cell);
    if (Engine::Traits[id].ordinary) continue;
    const auto* type = Engine::GetVoxelType(id).Owner().Get<AutoConnectionVoxelEvents>();
    if (!type) continue;
    const auto& family = type->blockConnectionsID;
    const Index at = cells.IndexOf(cell);
    auto joins = [&](int x, int z) {
      return std::ranges::find(family, cells.GetVoxel(at.x + x, at.y, at.z + z)) != family.end();
    };
    const int neighbors = 4 * joins(0, 1) + 8 * joins(1, 0) + 1 * joins(0, -1) + 2 * joins(-1, 0);
    // Cells can change during the loop, since a block stays in its family and later cells still
    // count it. The index goes up to 5, so the family must list all six shapes.
    cells.SetVoxelSimple(cell, family[ShapeThatJoins(neighbors)]);
    cells.SetRotation(cell, connectionRotate(neighbors));
  }
}

// One ring is enough: a neighbour's shape depends on which cells belong to the family, not on
// their shapes.
void AutoConnectionVoxelEvents::UpdateConnections(const VoxelInfo& cell, int level) {
  for (const VoxelInfo& neighbor : neighborIndexes(cell, level))
    if (IsInFamily(neighbor)) CheckNeighborConnection(neighbor);
}

void AutoConnectionVoxelEvents::SetShape(const VoxelInfo& cell, std::size_t shape,
                                         std::uint8_t rotation) const {
  if (shape >= blockConnectionsID.size()) return;
  std::uint16_t id = blockConnectionsID[shape];
  if (cell.GetVoxel() != id || cell.GetVoxelRotation() != rotation)
    Voxel::ChangeBlock(cell, id, rotation);
}

void AutoConnectionVoxelEvents::OnBlockRebuilded(Chunk& chunk, int x, int y, int z) {
  VoxelInfo cell({x, y, z}, chunk);
  CheckNeighborConnection(cell);
  UpdateConnections(cell, 0);
}

bool AutoConnectionVoxelEvents::OnBlockPlace(const VoxelInfo& cell) {
  CheckNeighborConnection(cell);
  UpdateConnections(cell, 0);
  return true;
}

void AutoConnectionVoxelEvents::OnBlockDestroy(const VoxelInfo& cell) {
  DefaultVoxelEvents::OnBlockDestroy(cell);
  // Emptied before the update, or the neighbours would still connect to this cell.
  cell.SetVoxel(0, false);
  UpdateConnections(cell, 0);
}

}  // namespace Dunmarl
