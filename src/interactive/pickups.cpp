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
// In units and seconds
constexpr float Size = 0.5f, Half = Size / 2;
constexpr float Gravity = 14, FastestFall = 20;
constexpr float SeenFalling = 0.5f;  // before it can be gathered
constexpr float Reach = 2.2f, ReachFromBoat = 7, Touch = 0.6f, Flight = 13;
/// Farther away they are drawn larger, so that one finds them.
constexpr float FullSizeUpTo = 12;
/// One in so many of those at rest is looked after in a frame.
constexpr std::size_t Turns = 16;

/// How high the ground reaches in the cell around a place; none where no land is loaded.
std::optional<float> GroundAt(vec3 place, bool onWater = false) {
  const Dunmarl::VoxelInfo cell = Engine::PositionToVoxelInfo(place);
  if (!cell) return std::nullopt;
  const auto& block = Engine::Traits[cell.GetVoxel()];
  const bool carries = onWater && cell.GetVoxel() == Engine::usefulIDs.waterBlockID;
  const float height = carries                                         ? 1
                       : block.collider == Dunmarl::ColliderType::none ? 0
                       : block.solidHeight > 0                         ? block.solidHeight
                                                                       : 1;
  return cell.Position().y - 0.5f + height;
}
bool IsFree(vec3 place) { return GroundAt(place).value_or(place.y) <= place.y; }

/// Things fall out beside the block that held them, which may be inside of the next one. Of two
/// ways out the upper one is better.
vec3 OutOfBlocks(vec3 place) {
  if (IsFree(place)) return place;
  std::optional<vec3> nearest;
  const vec3 middle = glm::round(place);
  for (int y = 1; y >= -1; --y)
    for (int x = -1; x <= 1; ++x)
      for (int z = -1; z <= 1; ++z) {
        const vec3 other = middle + vec3(x, y, z);
        if ((!nearest || glm::distance(other, place) < glm::distance(*nearest, place)) &&
            IsFree(other))
          nearest = other;
      }
  return nearest.value_or(place);
}
}  // namespace

vec3 Pickups::RandomPush() {
  using engine::Random::Range;
  return {Range(-2.0f, 2.0f), 5, Range(-2.0f, 2.0f)};
}

void Pickups::Drop(Pickup pickup, vec3 place, vec3 push) {
  if (auto* all = engine::FindFirst<Pickups>())
    all->lying_.push_back({.pickup = std::move(pickup), .place = place, .velocity = push});
}

void Pickups::Snatch(vec3 place, float reach) {
  if (auto* all = engine::FindFirst<Pickups>())
    std::erase_if(all->lying_, [&](const Lying& one) {
      return one.pickup.kind == PickupKind::Resource && one.rests &&
             glm::distance(one.place, place) < reach;
    });
}

bool Pickups::FlyTo(vec3 player, Lying& one, float seconds) const {
  const vec3 way = player - one.place;
  const float distance = glm::length(way);
  if (one.age < SeenFalling || distance > (one.pickup.floats ? ReachFromBoat : Reach)) return false;
  if (distance - Flight * seconds <= Touch) return true;
  one.place += way * (Flight * seconds / distance);
  one.velocity = vec3(0);
  one.rests = false;
  return false;
}

void Pickups::Fall(Lying& one, float seconds) {
  if (one.age == 0) one.place = OutOfBlocks(one.place);
  one.velocity.y = std::max(one.velocity.y - Gravity * seconds, -FastestFall);
  vec3 next = one.place + one.velocity * seconds;
  if (!IsFree({next.x, one.place.y, next.z})) {  // a wall
    one.velocity *= vec3(-0.5f, 1, -0.5f);
    next = {one.place.x, next.y, one.place.z};
  }
  const auto ground = GroundAt(next - engine::Up * Half, one.pickup.floats);
  if (!ground) {  // waits until there is land below
    one.velocity = vec3(0);
    return;
  }
  if (next.y - Half <= *ground && one.velocity.y <= 0) {
    next.y = *ground + Half;
    one.rests = one.velocity.y > -2;
    one.velocity = one.rests ? vec3(0) : one.velocity * vec3(0.6f, -0.4f, 0.6f);
  }
  one.place = next;
}

void Pickups::OnFrame() {
  const float seconds = std::min(engine::Clock::Delta(), 0.05f);
  if (lying_.empty() || seconds <= 0) return;
  const Player* player = Player::get();
  turn_ = (turn_ + 1) % Turns;
  std::vector<std::function<void()>> gathered;
  vec3 low(INFINITY), high(-INFINITY);
  for (std::size_t i = 0; i < lying_.size();) {
    Lying& one = lying_[i];
    if (player && FlyTo(player->Owner().Position(), one, seconds)) {
      gathered.push_back(std::move(one.pickup.gather));
      if (&one != &lying_.back()) one = std::move(lying_.back());
      lying_.pop_back();
      continue;
    }
    if (!one.pickup.ignoreGravity && (!one.rests || i % Turns == turn_)) Fall(one, seconds);
    one.age += seconds;
    low = glm::min(low, one.place);
    high = glm::max(high, one.place);
    ++i;
  }
  bounds_ = lying_.empty() ? engine::Bounds() : engine::Bounds::Between(low - 2.0f, high + 2.0f);
  for (const auto& gather : gathered) gather();  // which may drop others
}

void Pickups::Draw(const engine::Camera& camera, engine::DrawList& list) {
  const engine::Viewer viewer(camera);
  auto visit = [&](const auto& draw) {
    for (const Lying& one : lying_)
      if (one.pickup.picture && glm::distance(one.place, viewer.eye) < camera.farClip) draw(one);
  };
  for (auto& [texture, sheet] : sheets_) sheet.count = 0;
  visit([&](const Lying& one) { ++sheets_[one.pickup.picture->texture.get()].count; });
  for (auto& [texture, sheet] : sheets_) {
    SetQuadCount(sheet.mesh, sheet.count);
    sheet.count = 0;
  }
  visit([&](const Lying& one) {
    const engine::Sprite& picture = *one.pickup.picture;
    Sheet& sheet = sheets_[picture.texture.get()];
    sheet.material.texture = picture.texture;
    const float away = glm::distance(one.place, viewer.eye);
    const vec2 half = picture.Size() / std::max(picture.Size().x, picture.Size().y) * Half *
                      std::max(away / FullSizeUpTo, 1.0f);
    const float width = one.pickup.spins ? std::cos(one.age * 4) : 1;
    const vec3 right = viewer.right * half.x * width, up = viewer.up * half.y,
               bob = engine::Up * (half.y - Half + 0.06f * (1 + std::sin(one.age * 3))),
               middle = one.place + bob, normal = -viewer.forward;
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
