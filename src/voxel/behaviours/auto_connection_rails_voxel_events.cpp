/*
 * Shapes rails by their neighbours one level lower, on the same level and one higher. OnBlockPlace
 * refuses a bad spot before it changes anything, then shapes the new rail and those around it.
 * Removal empties the cell and reshapes the same neighbours, while a rotation by the player only
 * swaps the block id.
 */
#include "voxel/behaviours/auto_connection_rails_voxel_events.h"

#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(AutoConnectionRailsVoxelEvents)

namespace {
constexpr int Levels[] = {-1, 0, 1};
}  // namespace

std::vector<engine::vec3> AutoConnectionRailsVoxelEvents::GetInOutDirections(
    std::uint8_t rotation) const {
  auto turned = inOutDirections;
  // A quarter turn takes right to back: {1, 0, 0} becomes {0, 0, -1}.
  for (auto& d : turned)
    for (int turn = 0; turn < rotation % 4; ++turn) d = {d.z, d.y, -d.x};
  return turned;
}

void AutoConnectionRailsVoxelEvents::CheckNeighborConnection(const VoxelInfo& cell) {
  Joins below = CheckLevel(cell, -1), beside = CheckLevel(cell, 0), above = CheckLevel(cell, 1);
  int count = below.count + beside.count + above.count;
  // The masks can be added because OnBlockPlace refuses a rail within two cells above or below
  // another, so a side counts on one level at most.
  int neighbors = below.neighbors + beside.neighbors + above.neighbors;
  std::uint8_t rotation = connectionRotate(neighbors);
  switch (count) {
    case 0:
    case 1:
      return SetShape(cell, count, rotation);
    case 2:
      if (neighbors != Across && neighbors != Along) {
        // No corner or branch climbs, so with a higher neighbour the rail keeps its shape.
        if (!above.count) SetShape(cell, 3, rotation);
      } else if (above.count == 1) {
        // The slope climbs to the back at rotation 0, but connectionRotate counts from the right,
        // hence the 3 extra turns. A higher rail at the back has mask 1, which gives (1 + 3) % 4 =
        // 0.
        SetShape(cell, blockConnectionsID.size() - 1, (connectionRotate(above.neighbors) + 3) % 4);
      } else {
        SetShape(cell, 2, rotation);
      }
      return;
    case 3:
    case 4:
      if (!above.count) SetShape(cell, count + 1, rotation);
  }
}

bool AutoConnectionRailsVoxelEvents::CheckTopBottomVoxels(const VoxelInfo& cell) {
  return std::ranges::none_of(std::array{-2, -1, 1, 2}, [&](int up) {
    VoxelInfo other(cell.index + Index(0, up, 0), *cell.chunk);
    return other.GetVoxelType().Owner().Get<AutoConnectionRailsVoxelEvents>();
  });
}

bool AutoConnectionRailsVoxelEvents::CheckIfNotLockedVoxel(const VoxelInfo& cell) const {
  return std::ranges::none_of(Levels, [&](int level) {
    return std::ranges::any_of(neighborIndexes(cell, level), [&](const VoxelInfo& neighbor) {
      return neighbor.GetVoxel() == blockConnectionsID.back();
    });
  });
}

std::uint16_t AutoConnectionRailsVoxelEvents::GetNextElement(std::uint16_t id) const {
  if (canSwitchTo.size() < 2) return id;
  auto next = std::ranges::find(canSwitchTo, id);
  // An id outside the list counts as the first, so the second follows.
  if (next == canSwitchTo.end()) return canSwitchTo[1];
  return ++next == canSwitchTo.end() ? canSwitchTo.front() : *next;
}

bool AutoConnectionRailsVoxelEvents::OnBlockPlace(const VoxelInfo& cell) {
  // The test for an empty list comes first, since CheckIfNotLockedVoxel reads the last id.
  if (blockConnectionsID.empty() || !CheckTopBottomVoxels(cell) || !CheckIfNotLockedVoxel(cell))
    return false;
  CheckNeighborConnection(cell);
  for (int level : Levels) UpdateConnections(cell, level);
  return true;
}

void AutoConnectionRailsVoxelEvents::OnBlockDestroy(const VoxelInfo& cell) {
  // Bypasses the direct parent's version, which reshapes neighbours on the same level only.
  DefaultVoxelEvents::OnBlockDestroy(cell);
  cell.SetVoxel(0, false);
  for (int level : Levels) UpdateConnections(cell, level);
}

void AutoConnectionRailsVoxelEvents::OnBlockRotate(const VoxelInfo& cell) {
  Voxel::ChangeBlock(cell, GetNextElement(cell.GetVoxel()), cell.GetVoxelRotation());
}

}  // namespace Dunmarl
