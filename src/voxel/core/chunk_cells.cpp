/*
 * Keeps a cube of cells in two parallel arrays and lets callers use coordinates that reach past
 * its faces. Reset sizes the arrays, so it comes before any cell access; once the cells are
 * filled, Finish derives the summary flags from them. Outside coordinates go through Walk, which
 * follows the neighbour pointers and hands back the owning chunk with coordinates local to it.
 * Those pointers are set and cleared on both sides at once, so that a destroyed chunk isn't left
 * behind in its neighbours.
 */
#include "voxel/core/chunk_cells.h"

#include <algorithm>
#include <cstring>
#include <span>

namespace Dunmarl {

void ChunkCells::Reset(Index chunkIndex, int sideLength) {
  ChunkIndex = chunkIndex;
  SideLength = sideLength;
  SquaredSideLength = sideLength * sideLength;
  std::size_t count = std::size_t(SquaredSideLength) * sideLength;
  VoxelData.assign(count, 0);
  VoxelRotation.assign(count, 0);
}

void ChunkCells::Finish(std::uint16_t water) {
  Empty = std::ranges::all_of(VoxelData, [](auto id) { return id == 0; });
  FindWater(water);
  VoxelsDone = true;
}

void ChunkCells::FindWater(std::uint16_t water) {
  // The bounds start inverted, so the first cell found replaces both ends, and a maxZ still at -1
  // means that there is no water.
  auto& [minX, maxX, minZ, maxZ] = minMaxXZ = {SideLength, -1, SideLength, -1};
  for (int z = 0; z < SideLength; ++z)
    for (int y = 0; y < SideLength; ++y) {
      std::span row(&VoxelData[RawIndex(0, y, z)], SideLength);
      auto first = std::ranges::find(row, water);
      if (first == row.end()) continue;
      // The search from the back yields a reverse iterator whose distance to rend() is the index
      // plus one: water last at x = 5 gives 6, hence the -1 below.
      auto last = std::find(row.rbegin(), row.rend(), water);
      minX = std::min(minX, int(first - row.begin()));
      maxX = std::max(maxX, int(row.rend() - last) - 1);
      minZ = std::min(minZ, z);
      // z only grows in this loop, so the latest hit is the maximum.
      maxZ = z;
    }
  hasWater = maxZ >= 0;
}

bool ChunkCells::WaterCollides(const ChunkCells& other) const {
  // The offset between the chunks in cells. With a side of 16, the chunk to the right has x = 16,
  // so water up to 15 here touches water from 0 there: 15 + 1 >= 16 + 0.
  Index distance = (other.ChunkIndex - ChunkIndex) * SideLength;
  auto touch = [&](int low, int high, int offset) {
    return minMaxXZ[high] + 1 >= offset + other.minMaxXZ[low] &&
           minMaxXZ[low] - 1 <= offset + other.minMaxXZ[high];
  };
  return touch(0, 1, distance.x) && touch(2, 3, distance.z);
}

void ChunkCells::Link(Direction side, ChunkCells& neighbor) {
  NeighborChunks[int(side)] = &neighbor;
  neighbor.NeighborChunks[int(Opposite(side))] = this;
}

void ChunkCells::Unlink() {
  for (Direction side : Faces)
    if (auto& neighbor = NeighborChunks[int(side)]) {
      // `neighbor` refers to this chunk's own slot, so the other side has to be cleared before the
      // slot is.
      neighbor->NeighborChunks[int(Opposite(side))] = nullptr;
      neighbor = nullptr;
    }
}

// The path goes along x, then y, then z, and a gap anywhere on it gives null, even if another
// route to the cell exists. The coordinates are meaningful only if the result isn't null.
ChunkCells* ChunkCells::Walk(int& x, int& y, int& z) const {
  auto* at = const_cast<ChunkCells*>(this);
  auto along = [&](int& value, Direction low, Direction high) {
    // Each step moves one chunk and shifts the value by one side: with 16 cells, -1 becomes 15 on
    // the left, and 35 becomes 3 two chunks to the right.
    for (; at && value < 0; value += SideLength) at = at->NeighborChunks[int(low)];
    for (; at && value >= SideLength; value -= SideLength) at = at->NeighborChunks[int(high)];
  };
  along(x, Direction::left, Direction::right);
  along(y, Direction::down, Direction::up);
  along(z, Direction::back, Direction::forward);
  return at;
}

std::uint8_t ChunkCells::GetVoxelRotation(int x, int y, int z) const {
  const ChunkCells* owner = Walk(x, y, z);
  // The mask keeps the quarter turns and drops FreeBlockMark.
  return owner ? owner->VoxelRotation[RawIndex(x, y, z)] & 3 : 0;
}

void ChunkCells::SetVoxel(int x, int y, int z, std::uint16_t data, bool updateMesh,
                          std::uint8_t rotation) {
  ChunkCells* owner = Walk(x, y, z);
  if (!owner) return;
  int cell = RawIndex(x, y, z);
  owner->VoxelData[cell] = data;
  owner->VoxelRotation[cell] = rotation;
  // Writing 0 doesn't set Empty again, even when it removes the last block; only Finish recomputes
  // it.
  if (data) owner->Empty = false;
  if (!updateMesh) return;
  owner->UpdateNeighborsIfNeeded(x, y, z);
  owner->FlaggedToUpdate = true;
}

void ChunkCells::UpdateNeighborsIfNeeded(int x, int y, int z) {
  auto along = [this](int value, Direction low, Direction high) {
    // A cell in a corner lies on three borders and so flags up to three neighbours; an inner cell
    // flags none.
    for (auto [border, side] : {std::pair(0, low), {SideLength - 1, high}})
      if (auto* neighbor = NeighborChunks[int(side)]; neighbor && value == border)
        neighbor->FlagToUpdate();
  };
  along(x, Direction::left, Direction::right);
  along(y, Direction::down, Direction::up);
  along(z, Direction::back, Direction::forward);
}

void ChunkCells::CopyWithBorder(std::vector<std::uint16_t>& out) const {
  const int side = SideLength, paddedSide = side + 2, last = side - 1;
  out.resize(std::size_t(paddedSide) * paddedSide * paddedSide);
  std::memset(out.data(), 0xFF, out.size() * sizeof(out[0]));  // sets all ids to NotLoaded
  // Copies a whole run along x. toY and toZ go from -1 to side, and the added 1 moves them past
  // the border: with 16 cells, cell (0, 0, 0) lands at 1 + 18 * (1 + 18) = 343.
  auto row = [&](const ChunkCells* from, int y, int z, int toY, int toZ) {
    if (from)
      std::copy_n(&from->VoxelData[RawIndex(0, y, z)], side,
                  &out[1 + paddedSide * (toY + 1 + paddedSide * (toZ + 1))]);
  };
  auto at = [&](Direction face) { return NeighborChunks[int(face)]; };
  for (int z = 0; z < side; ++z) {
    for (int y = 0; y < side; ++y) {
      row(this, y, z, y, z);
      auto* ends = &out[paddedSide * (y + 1 + paddedSide * (z + 1))];
      // Cells that border on x aren't contiguous in the neighbour, so they are copied one by one.
      if (auto* left = at(Direction::left)) ends[0] = left->GetVoxelSimple(last, y, z);
      if (auto* right = at(Direction::right)) ends[side + 1] = right->GetVoxelSimple(0, y, z);
    }
    row(at(Direction::down), last, z, -1, z);
    row(at(Direction::up), 0, z, side, z);
    // For the back and forward faces the loop's z serves as the row's y, which saves a second
    // loop.
    row(at(Direction::back), z, last, z, -1);
    row(at(Direction::forward), z, 0, z, side);
  }
}

}  // namespace Dunmarl
