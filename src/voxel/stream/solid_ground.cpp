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
    if (traits.transparency == Transparency::overlay) return std::max(y - ErrorBelowWater, 0);
    if (!traits.ordinary || traits.transparency != Transparency::solid) return y;
  }
  return chunk.SideLength;
}
}  // namespace

bool SolidGround::Read(const ChunkCells& chunk) {
  const Index corner = chunk.InWorld(0, 0, 0);
  const int side = chunk.SideLength, top = corner.y + side;
  if (corner.y < 0 || top > 255) return false;
  if (corner.y == 0 && std::ranges::find(chunks_, chunk.ChunkIndex) == chunks_.end())
    chunks_.push_back(chunk.ChunkIndex);
  bool changed = false, lower = false;
  for (int z = 0; z < side; ++z)
    for (int x = 0; x < side; ++x) {
      std::uint8_t& height = heights_[Slot(corner.x + x, corner.z + z)];
      if (height < corner.y) continue;  // there is a gap below this chunk
      const int filled = FilledCells(chunk, x, z);
      const int now = filled == side ? std::max<int>(height, top) : corner.y + filled;
      changed |= now != height;
      lower |= now < height;
      height = std::uint8_t(now);
    }
  if (changed) known_.reset();
  return lower;
}

void SolidGround::MoveTo(Index center) {
  const int side = Engine::ChunkSideLength, room = Side / side / 2 - 1;
  std::erase_if(chunks_, [&](Index chunk) {
    const Index offset = chunk - center;
    if (std::max(std::abs(offset.x), std::abs(offset.z)) < room) return false;
    for (int z = 0; z < side; ++z)
      std::fill_n(&heights_[Slot(chunk.x * side, chunk.z * side + z)], side, std::uint8_t(0));
    return true;
  });
}

const SolidGround::Ray& SolidGround::RayAt(int index) {
  Ray& ray = rays_[index];
  if (known_[index]) return ray;
  known_.set(index);
  const float angle = float(index) * 2 * std::numbers::pi_v<float> / Rays;
  const vec2 start = vec2(eye_.x, eye_.z) + 0.5f, direction(std::cos(angle), std::sin(angle));
  float slope = -INFINITY, distance = 1;
  for (int ring = 0; ring <= Rings; ++ring) {
    for (; distance < float(ring * RingWidth); distance += 1 + distance / 64) {
      const vec2 at = start + direction * distance;
      const int height = Height(int(std::floor(at.x)), int(std::floor(at.y)));
      if (height > 0) slope = std::max(slope, (float(height) - 0.5f - eye_.y) / distance);
    }
    ray[ring] = slope;
  }
  return ray;
}

bool SolidGround::Hides(vec3 eye, const engine::Bounds& box) {
  // The ground is known from y = 0 up, and an eye that is inside it looks through it.
  const vec3 low = box.Min(), high = box.Max();
  if (low.y < -0.6f || eye.y < 0) return false;
  if (eye.y < float(Height(engine::RoundToInt(eye.x), engine::RoundToInt(eye.z))) - 0.5f)
    return false;
  if (eye != eye_) {
    eye_ = eye;
    known_.reset();
  }
  const vec2 from(eye.x, eye.z),
      nearest = glm::clamp(from, vec2(low.x, low.z), vec2(high.x, high.z));
  const float distance = glm::distance(from, nearest);
  const int ring = std::min(int(distance) / RingWidth, Rings);
  if (ring == 0) return false;

  const vec2 middle = vec2(box.center.x, box.center.z) - from;
  const float straight = std::atan2(middle.y, middle.x);
  float left = 0, right = 0, farthest = 0;  // of the box's corners; angles from its middle
  for (const vec2 corner :
       {vec2(low.x, low.z), vec2(high.x, low.z), vec2(low.x, high.z), vec2(high.x, high.z)}) {
    const vec2 offset = corner - from;
    const float angle = std::atan2(middle.x * offset.y - middle.y * offset.x,
                                   middle.x * offset.x + middle.y * offset.y);
    left = std::min(left, angle);
    right = std::max(right, angle);
    farthest = std::max(farthest, glm::length(offset));
  }
  const float height = high.y - eye.y, slope = height / (height > 0 ? distance : farthest);
  constexpr float RaysPerRadian = Rays / (2 * std::numbers::pi_v<float>);
  const int last = int(std::ceil((straight + right) * RaysPerRadian));
  for (int ray = int(std::floor((straight + left) * RaysPerRadian)); ray <= last; ++ray)
    if (RayAt(ray & (Rays - 1))[ring] <= slope) return false;
  return true;
}

}  // namespace Dunmarl
