#include "interactive/pickups.h"

#include <optional>

#include "engine/core/clock.h"
#include "engine/graphics/billboard.h"
#include "player/player.h"
#include "voxel/core/engine.h"

using Dunmarl::Engine;
using engine::vec2, engine::vec3;

REGISTER_COMPONENT(Pickups)

namespace {
// The numbers below are in units and seconds.
constexpr float Size = 0.5f, Half = Size / 2;
constexpr float Gravity = 14, MaxFallSpeed = 20;
/// A new pickup can't be collected for this time, so that the player sees it drop.
constexpr float CollectDelay = 0.5f;
/// The distances at which a pickup begins to fly to the player, on land and on water.
constexpr float AttractDistance = 2.2f, AttractDistanceOnWater = 7;
constexpr float FlySpeed = 13;
constexpr float CollectDistance = 0.6f;
/// Pickups that are farther away are drawn larger, so that they are easy to see.
constexpr float FullSizeUpTo = 12;
/// A resting pickup checks the ground below it once in this many frames.
constexpr std::size_t Turns = 16;

/// Returns the height of the ground in the cell that contains `position`, or none if its chunk
/// isn't loaded. With `onWater`, a water surface counts as ground.
std::optional<float> GroundAt(vec3 position, bool onWater = false) {
  const Dunmarl::VoxelInfo cell = Engine::PositionToVoxelInfo(position);
  if (!cell) return std::nullopt;
  const auto& block = Engine::Traits[cell.GetVoxel()];
  const bool floats = onWater && cell.GetVoxel() == Engine::usefulIDs.waterBlockID;
  const float height = floats                                          ? 1
                       : block.collider == Dunmarl::ColliderType::none ? 0
                       : block.solidHeight > 0                         ? block.solidHeight
                                                                       : 1;
  return cell.Position().y - 0.5f + height;
}
bool IsFree(vec3 position) { return GroundAt(position).value_or(position.y) <= position.y; }

/// Moves a position that is inside a block to the nearest free cell. Of two equally near cells, the
/// upper one is preferred.
vec3 OutOfBlocks(vec3 position) {
  if (IsFree(position)) return position;
  std::optional<vec3> nearest;
  const vec3 middle = glm::round(position);
  for (int y = 1; y >= -1; --y)
    for (int x = -1; x <= 1; ++x)
      for (int z = -1; z <= 1; ++z) {
        const vec3 other = middle + vec3(x, y, z);
        if ((!nearest || glm::distance(other, position) < glm::distance(*nearest, position)) &&
            IsFree(other))
          nearest = other;
      }
  return nearest.value_or(position);
}
}  // namespace

vec3 Pickups::RandomPush() {
  using engine::Random::Range;
  return {Range(-2.0f, 2.0f), 5, Range(-2.0f, 2.0f)};
}

void Pickups::Drop(Pickup pickup, vec3 position, vec3 push) {
  if (auto* all = engine::FindFirst<Pickups>())
    all->lying_.push_back({.pickup = std::move(pickup), .position = position, .velocity = push});
}

void Pickups::Snatch(vec3 position, float reach) {
  if (auto* all = engine::FindFirst<Pickups>())
    std::erase_if(all->lying_, [&](const Lying& thing) {
      return thing.pickup.kind == PickupKind::Resource && thing.rests &&
             glm::distance(thing.position, position) < reach;
    });
}

bool Pickups::FlyTo(vec3 player, Lying& thing, float seconds) const {
  const vec3 offset = player - thing.position;
  const float distance = glm::length(offset);
  if (thing.age < CollectDelay) return false;
  if (distance > (thing.pickup.floats ? AttractDistanceOnWater : AttractDistance)) return false;
  if (distance - FlySpeed * seconds <= CollectDistance) return true;
  thing.position += offset * (FlySpeed * seconds / distance);
  thing.velocity = vec3(0);
  thing.rests = false;
  return false;
}

void Pickups::Fall(Lying& thing, float seconds) {
  if (thing.age == 0) thing.position = OutOfBlocks(thing.position);
  thing.velocity.y = std::max(thing.velocity.y - Gravity * seconds, -MaxFallSpeed);
  vec3 next = thing.position + thing.velocity * seconds;
  if (!IsFree({next.x, thing.position.y, next.z})) {  // bounces off a wall
    thing.velocity *= vec3(-0.5f, 1, -0.5f);
    next = {thing.position.x, next.y, thing.position.z};
  }
  const auto ground = GroundAt(next - engine::Up * Half, thing.pickup.floats);
  if (!ground) {  // it stays in the air until the chunk below is loaded
    thing.velocity = vec3(0);
    return;
  }
  if (next.y - Half <= *ground && thing.velocity.y <= 0) {
    next.y = *ground + Half;
    thing.rests = thing.velocity.y > -2;
    thing.velocity = thing.rests ? vec3(0) : thing.velocity * vec3(0.6f, -0.4f, 0.6f);
  }
  thing.position = next;
}

void Pickups::OnFrame() {
  const float seconds = std::min(engine::Clock::Delta(), 0.05f);
  if (lying_.empty() || seconds <= 0) return;
  const Player* player = Player::get();
  turn_ = (turn_ + 1) % Turns;
  std::vector<std::function<void()>> gathered;
  vec3 low(INFINITY), high(-INFINITY);
  for (std::size_t i = 0; i < lying_.size();) {
    Lying& thing = lying_[i];
    if (player && FlyTo(player->Owner().Position(), thing, seconds)) {
      gathered.push_back(std::move(thing.pickup.gather));
      if (&thing != &lying_.back()) thing = std::move(lying_.back());
      lying_.pop_back();
      continue;
    }
    if (!thing.pickup.ignoreGravity && (!thing.rests || i % Turns == turn_)) Fall(thing, seconds);
    thing.age += seconds;
    low = glm::min(low, thing.position);
    high = glm::max(high, thing.position);
    ++i;
  }
  bounds_ = lying_.empty() ? engine::Bounds() : engine::Bounds::Between(low - 2.0f, high + 2.0f);
  for (const auto& gather : gathered) gather();  // may drop more pickups
}

void Pickups::Draw(const engine::Camera& camera, engine::DrawList& list) {
  const engine::Viewer viewer(camera);
  auto visit = [&](const auto& draw) {
    for (const Lying& thing : lying_)
      if (thing.pickup.picture && glm::distance(thing.position, viewer.eye) < camera.farClip)
        draw(thing);
  };
  for (auto& [texture, sheet] : sheets_) sheet.count = 0;
  visit([&](const Lying& thing) { ++sheets_[thing.pickup.picture->texture.get()].count; });
  for (auto& [texture, sheet] : sheets_) {
    SetQuadCount(sheet.mesh, sheet.count);
    sheet.count = 0;
  }
  visit([&](const Lying& thing) {
    const engine::Sprite& picture = *thing.pickup.picture;
    Sheet& sheet = sheets_[picture.texture.get()];
    sheet.material.texture = picture.texture;
    const float distance = glm::distance(thing.position, viewer.eye);
    const vec2 half = picture.Size() / std::max(picture.Size().x, picture.Size().y) * Half *
                      std::max(distance / FullSizeUpTo, 1.0f);
    const float width = thing.pickup.spins ? std::cos(thing.age * 4) : 1;
    const vec3 right = viewer.right * half.x * width, up = viewer.up * half.y,
               bob = engine::Up * (half.y - Half + 0.06f * (1 + std::sin(thing.age * 3))),
               middle = thing.position + bob, normal = -viewer.forward;
    const vec2 uvLow = picture.UvLow(), uvHigh = picture.UvHigh();
    engine::Vertex* corner = &sheet.mesh.vertices[4 * sheet.count++];
    corner[0] = {middle - right - up, normal, uvLow, {}, {}};
    corner[1] = {middle - right + up, normal, {uvLow.x, uvHigh.y}, {}, {}};
    corner[2] = {middle + right + up, normal, uvHigh, {}, {}};
    corner[3] = {middle + right - up, normal, {uvHigh.x, uvLow.y}, {}, {}};
  });
  std::erase_if(sheets_, [](const auto& sheet) { return sheet.second.count == 0; });
  for (auto& [texture, sheet] : sheets_) {
    sheet.material.shader = "unlit";
    sheet.material.surface = engine::Surface::CutOut;
    sheet.material.twoSided = true;
    sheet.mesh.Changed();
    list.Add(sheet.mesh, 0, sheet.material, engine::mat4(1));
  }
}
