/*
 * Keeps a height map of the opaque cells around the player and tells from it whether terrain puts
 * a box out of sight. Read fills the columns from chunk cells, and MoveTo empties the distant
 * ones, whose slots other land will need. Hides compares the slope to a box's top with the horizon
 * slopes that RayAt works out on demand and keeps. Those slopes hold for one eye, one crown
 * distance and one state of the columns, so Read, SetCrownDistance and a new eye discard them.
 */
#include "voxel/stream/solid_ground.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "voxel/core/engine.h"

namespace Dunmarl {

using engine::vec2, engine::vec3;

namespace {
/// Returns how many cells from the chunk's floor up are opaque cubes.
int FilledCells(const ChunkCells& chunk, int x, int z) {
  // Far land may show the bottom of water this much lower than it is.
  constexpr int ErrorBelowWater = 4;
  for (int y = 0; y < chunk.SideLength; ++y) {
    const BlockTraits& traits = Engine::Traits[chunk.GetVoxelSimple(x, y, z)];
    // An overlay at cell 10 gives 6, and one at cell 2 gives 0.
    if (traits.transparency == Transparency::overlay) return std::max(y - ErrorBelowWater, 0);
    if (!traits.ordinary || traits.transparency != Transparency::solid) return y;
  }
  return chunk.SideLength;
}

/// Whether nothing can be seen through the block. Leaves count as semi-transparent, but most have
/// no holes.
bool IsOpaque(std::uint16_t id) {
  const BlockTraits& traits = Engine::Traits[id];
  if (!id || !traits.ordinary || traits.transparency == Transparency::overlay) return false;
  if (traits.transparency == Transparency::solid) return true;
  const auto& material = Engine::GetVoxelType(id).VMaterial;
  return material && material->surface == engine::Surface::Solid;
}
}  // namespace

// Keeps a single run per column: the first opaque cell from the ground's top up starts it, and
// cells directly above extend it. Opaque cells beyond a gap are ignored. Cells 20 to 22 give low
// 20 and high 23; if 21 is open in a later read, high drops to 21.
void SolidGround::ReadCrown(const ChunkCells& chunk, int x, int z, Column& column) {
  const int floor = chunk.ChunkIndex.y * chunk.SideLength;
  for (int cell = std::max(column.ground - floor, 0); cell < chunk.SideLength; ++cell) {
    const int y = floor + cell;
    const bool isOpaque = IsOpaque(chunk.GetVoxelSimple(x, cell, z));
    if (isOpaque && column.low == column.high) column.low = column.high = std::uint8_t(y);
    if (isOpaque && y == column.high) ++column.high;
    // If the lowest cell opens, low equals high, which means an empty run, so a higher cell can
    // start a new one.
    if (!isOpaque && y >= column.low && y < column.high) column.high = std::uint8_t(y);
  }
}

bool SolidGround::Read(const ChunkCells& chunk) {
  const Index corner = chunk.InWorld(0, 0, 0);
  const int side = chunk.SideLength, top = corner.y + side;
  // Heights are stored in 8 bits, so a chunk that reaches above 255 is left out.
  if (corner.y < 0 || top > 255) return false;
  if (corner.y == 0 && std::ranges::find(chunks_, chunk.ChunkIndex) == chunks_.end())
    chunks_.push_back(chunk.ChunkIndex);
  bool changed = false, lower = false;
  for (int z = 0; z < side; ++z)
    for (int x = 0; x < side; ++x) {
      Column& column = columns_[Slot(corner.x + x, corner.z + z)];
      const Column before = column;
      if (column.ground >= corner.y) {  // there is no gap below this chunk
        const int filled = FilledCells(chunk, x, z);
        // If side is 16, a chunk with its floor at 32 and 5 filled cells gives 37. A full one
        // gives at least 48, but keeps a greater height that chunks above it have added.
        column.ground =
            std::uint8_t(filled == side ? std::max<int>(column.ground, top) : corner.y + filled);
      }
      ReadCrown(chunk, x, z, column);
      changed |= column != before;
      lower |= column.ground < before.ground;
    }
  if (changed) known_.reset();
  return lower;
}

void SolidGround::MoveTo(Index center) {
  const int side = Engine::ChunkSideLength, room = Side / side / 2 - 1;
  center_ = (vec2(center.x, center.z) + 0.5f) * float(side);
  std::erase_if(chunks_, [&](Index chunk) {
    const Index offset = chunk - center;
    // If side is 16, room is 31: chunks up to 30 away stay, which is 61 in a row of 64, so no two
    // share slots.
    if (std::max(std::abs(offset.x), std::abs(offset.z)) < room) return false;
    for (int z = 0; z < side; ++z)
      std::fill_n(&columns_[Slot(chunk.x * side, chunk.z * side + z)], side, Column());
    return true;
  });
}

void SolidGround::SetCrownDistance(float distance) {
  crownDistance_ = distance;
  known_.reset();
}

const SolidGround::Ray& SolidGround::RayAt(int index) {
  Ray& ray = rays_[index];
  if (known_[index]) return ray;
  known_.set(index);
  const float angle = float(index) * 2 * std::numbers::pi_v<float> / Rays;
  const vec2 start = vec2(eye_.x, eye_.z) + 0.5f, direction(std::cos(angle), std::sin(angle));
  // The limit counts from the centre, so subtracting the eye's offset keeps every accepted crown
  // within it.
  const float crownDistance = crownDistance_ - glm::distance(center_, start);
  float slope = -INFINITY, distance = 1;
  // Crowns also hide the slopes between these two. They count once the ground behind them is seen
  // to close the gap below.
  float low = INFINITY, high = -INFINITY;
  for (int ring = 0; ring <= Rings; ++ring) {
    // Steps widen with distance: 1.5 cells at 32, 2 at 64.
    for (; distance < float(ring * RingWidth); distance += 1 + distance / 64) {
      const vec2 at = start + direction * distance;
      const Column& column = columns_[Slot(int(std::floor(at.x)), int(std::floor(at.y)))];
      auto slopeTo = [&](int height) { return (float(height) - 0.5f - eye_.y) / distance; };
      if (column.ground > 0) slope = std::max(slope, slopeTo(column.ground));
      if (column.low < column.high && distance < crownDistance) {
        const float crownLow = slopeTo(column.low), crownHigh = slopeTo(column.high);
        if (crownLow <= high && crownHigh >= low) {
          low = std::min(low, crownLow);
          high = std::max(high, crownHigh);
        } else if (crownLow < low) {
          low = crownLow;
          high = crownHigh;
        }
      }
      // With ground up to slope 0.1 and a crown from 0.3 to 0.5, a gap remains. Ground behind it
      // that reaches 0.35 closes the gap, and the slope becomes 0.5.
      if (low <= slope) {
        slope = std::max(slope, high);
        low = INFINITY;
        high = -INFINITY;
      }
    }
    ray[ring] = slope;
  }
  return ray;
}

bool SolidGround::Hides(vec3 eye, const engine::Bounds& box) {
  // The ground is known from y = 0 up, and an eye that is inside it looks through it.
  const vec3 low = box.Min(), high = box.Max();
  if (low.y < -0.6f || eye.y < 0) return false;
  const Column& here = columns_[Slot(engine::RoundToInt(eye.x), engine::RoundToInt(eye.z))];
  if (eye.y < float(here.ground) - 0.5f) return false;
  if (eye.y > float(here.low) - 0.5f && eye.y < float(here.high) - 0.5f) return false;
  if (eye != eye_) {
    eye_ = eye;
    known_.reset();
  }
  const vec2 from(eye.x, eye.z),
      nearest = glm::clamp(from, vec2(low.x, low.z), vec2(high.x, high.z));
  const float distance = glm::distance(from, nearest);
  // A box 50 cells away uses ring 3, which holds only ground nearer than 48, so nothing behind the
  // box's near side counts.
  const int ring = std::min(int(distance) / RingWidth, Rings);
  if (ring == 0) return false;

  const vec2 middle = vec2(box.center.x, box.center.z) - from;
  const float straight = std::atan2(middle.y, middle.x);
  float left = 0, right = 0, farthest = 0;  // of the box's corners; angles from its middle
  for (const vec2 corner :
       {vec2(low.x, low.z), vec2(high.x, low.z), vec2(low.x, high.z), vec2(high.x, high.z)}) {
    const vec2 offset = corner - from;
    // Angles relative to the box's middle avoid the jump of atan2 between pi and -pi.
    const float angle = std::atan2(middle.x * offset.y - middle.y * offset.x,
                                   middle.x * offset.x + middle.y * offset.y);
    left = std::min(left, angle);
    right = std::max(right, angle);
    farthest = std::max(farthest, glm::length(offset));
  }
  // This is the steepest view of the box's top: over the nearest point if it is above the eye,
  // over the farthest corner if below.
  const float height = high.y - eye.y, slope = height / (height > 0 ? distance : farthest);
  constexpr float RaysPerRadian = Rays / (2 * std::numbers::pi_v<float>);
  const int last = int(std::ceil((straight + right) * RaysPerRadian));
  // Rounding outwards includes the rays just beyond both edges. The mask wraps indices, so -1
  // becomes 1023.
  for (int ray = int(std::floor((straight + left) * RaysPerRadian)); ray <= last; ++ray)
    if (RayAt(ray & (Rays - 1))[ring] <= slope) return false;
  return true;
}

}  // namespace Dunmarl
