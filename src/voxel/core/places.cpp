// The members of Engine that find cells by world position, and its raycasts.
#include <cmath>

#include "engine/bodies/physics.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

namespace {
Index CellAt(engine::vec3 position) {
  return {engine::RoundToInt(position.x), engine::RoundToInt(position.y),
          engine::RoundToInt(position.z)};
}

Index ChunkOf(Index cell) {
  auto chunk = [side = Engine::ChunkSideLength](int v) {
    return v >= 0 ? v / side : (v + 1) / side - 1;
  };
  return {chunk(cell.x), chunk(cell.y), chunk(cell.z)};
}

VoxelInfo CellInWorld(Index cell) {
  Chunk* chunk = ChunkManager::GetChunkComponent(ChunkOf(cell));
  return chunk ? VoxelInfo(cell - chunk->InWorld(0, 0, 0), *chunk) : VoxelInfo();
}

VoxelInfo Last(const std::vector<VoxelInfo>& cells) {
  return cells.empty() ? VoxelInfo() : cells.back();
}

/// Returns a condition that ends a grid raycast at the first cell whose block id `matches`.
Engine::EndCondition AtFirst(std::function<bool(std::uint16_t)> matches) {
  return [matches = std::move(matches)](std::span<const VoxelInfo> cells) {
    return !cells.empty() && matches(cells.back().GetVoxel());
  };
}
}  // namespace

Index Engine::PositionToChunkIndex(engine::vec3 position) { return ChunkOf(CellAt(position)); }

Chunk* Engine::PositionToChunk(engine::vec3 position) {
  return ChunkManager::GetChunkComponent(PositionToChunkIndex(position));
}

VoxelInfo Engine::PositionToVoxelInfo(engine::vec3 position) {
  return CellInWorld(CellAt(position));
}

VoxelInfo Engine::VoxelRaycast(engine::vec3 origin, engine::vec3 direction, float range,
                               bool ignoreTransparent) {
  using namespace engine;
  constexpr LayerMask layers =
      ~(Layer::Mask(Layer::IgnorePlayer) | Layer::Mask(Layer::Collectible) |
        Layer::Mask(Layer::IgnoreRaycast) | Layer::Mask(Layer::ParticleFishes));
  auto hit = Physics::Ray(origin, direction, range, {layers, Triggers::Ignored});
  if (!hit) return {};
  const auto* chunk = hit->object->Get<Chunk>();
  const bool hasOwnObject = !chunk && hit->object->Get<ChunkExtension>() && hit->object->Parent();
  if (hasOwnObject) chunk = hit->object->Parent()->Get<Chunk>();
  if (!chunk) return {};
  // A block with an object of its own may be wider than its cell, so the object's position gives
  // the cell.
  Index inside = hasOwnObject ? chunk->PositionToVoxelIndex(hit->object->Position())
                              : chunk->PositionToVoxelIndex(hit->point, hit->normal, false);
  // Doors and lamp posts are taller than their cell: if the hit cell is empty, the block is below.
  for (int up = 0; up < 2 && VoxelInfo(inside, *chunk).GetVoxel() == 0; ++up) --inside.y;
  VoxelInfo cell(inside, chunk->PositionToVoxelIndex(hit->point, hit->normal, true), *chunk);
  if (!ignoreTransparent || cell.GetVoxelType().VTransparency == Transparency::solid) return cell;
  // Search the cells straight below for the first block with a collider.
  float left = range - hit->distance + 0.5f;
  for (cell = cell.Next(Direction::down); cell && left > 0;
       cell = cell.Next(Direction::down), --left)
    if (Traits[cell.GetVoxel()].collider != ColliderType::none) break;
  if (left <= 0 || !cell) return {};
  cell.adjacentIndex = cell.index.GetAdjacentIndex(Direction::up);
  return cell;
}

std::vector<VoxelInfo> Engine::VoxelGridRaycast(engine::vec3 pos, engine::vec3 direction,
                                                float distance, const EndCondition& endCondition) {
  direction = engine::Normalized(direction);
  Index cell = CellAt(pos);
  std::vector<VoxelInfo> cells;
  // For each axis, `next` is the fraction of the ray at which it enters the next cell, and `across`
  // the fraction that it takes to cross one. Both are infinite if the ray is at right angles to the
  // axis.
  int step[3];
  float next[3], across[3];
  for (int axis = 0; axis < 3; ++axis) {
    float speed = direction[axis] * distance;
    step[axis] = speed >= 0 ? 1 : -1;
    float border =
        speed >= 0 ? std::ceil(pos[axis] - 0.5f) + 0.5f : std::floor(pos[axis] + 0.5f) - 0.5f;
    next[axis] = speed == 0 ? INFINITY : (border - pos[axis]) / speed;
    across[axis] = speed == 0 ? INFINITY : 1 / std::abs(speed);
  }
  auto visit = [&] {
    if (VoxelInfo here = CellInWorld(cell)) cells.push_back(std::move(here));
    return !endCondition(cells);
  };
  bool arrived = distance <= 0;
  while (visit() && !arrived) {
    int axis = next[0] < next[1] ? (next[0] < next[2] ? 0 : 2) : (next[1] < next[2] ? 1 : 2);
    if (next[axis] == INFINITY) break;
    (axis == 0 ? cell.x : axis == 1 ? cell.y : cell.z) += step[axis];
    next[axis] += across[axis];
    arrived = next[0] > 1 && next[1] > 1 && next[2] > 1;
  }
  return cells;
}

VoxelInfo Engine::VoxelGridRaycast(engine::vec3 pos, engine::vec3 direction, float distance) {
  return Last(VoxelGridRaycast(pos, direction, distance, AtFirst([](auto id) { return id != 0; })));
}

VoxelInfo Engine::VoxelGridRaycastIgnoreWater(engine::vec3 pos, engine::vec3 direction,
                                              float distance) {
  auto matches = [](auto id) { return id != 0 && id != usefulIDs.waterBlockID; };
  return Last(VoxelGridRaycast(pos, direction, distance, AtFirst(matches)));
}

VoxelInfo Engine::VoxelGridRaycastFor(engine::vec3 pos, engine::vec3 direction, float distance,
                                      std::uint16_t targetVoxel) {
  auto matches = [targetVoxel](auto id) { return id == targetVoxel; };
  VoxelInfo last = Last(VoxelGridRaycast(pos, direction, distance, AtFirst(matches)));
  return last.GetVoxel() == targetVoxel ? last : VoxelInfo();
}

std::vector<VoxelInfo> Engine::VoxelGridRaycastAll(engine::vec3 pos, engine::vec3 direction,
                                                   float distance) {
  return VoxelGridRaycast(pos, direction, distance, [](auto) { return false; });
}

}  // namespace Dunmarl
