#include "player/hover/targeting.h"

#include "engine/bodies/physics.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "voxel/core/engine.h"

using engine::vec3;
namespace Layer = engine::Layer;
namespace Physics = engine::Physics;

namespace {
vec3 HipsOf(const Player& player) { return player.Feet() + 0.9f * engine::Up; }

/// Whether the player faces the point. Things very close to the player also count when they are
/// beside him; farther ones must be in a cone in front of him.
bool Faces(const Player& player, vec3 point, float distance) {
  constexpr float VeryClose = 1.3f, ConeCosine = 0.72f;
  const vec3 direction = engine::Normalized((point - player.Feet()) * vec3(1, 0, 1));
  return glm::dot(direction, player.Owner().Forward()) >= (distance < VeryClose ? 0 : ConeCosine);
}

bool IsBehindWall(const Player& player, const engine::Bounds& bounds, const engine::Object* owner) {
  constexpr float Margin = 0.1f;  // a hit this close to the object isn't a wall in front of it
  constexpr auto Walls =
      Layer::Mask(Layer::Terrain) | Layer::Mask(Layer::ChunkExtensions) | Layer::Mask(Layer::Doors);
  const vec3 eyes = player.Eyes().Position(), offset = bounds.center - eyes;
  const auto hit =
      Physics::Ray(eyes, offset, glm::length(offset), {Walls, engine::Triggers::Ignored, owner});
  return hit && !engine::Bounds{bounds.center, bounds.size + 2 * Margin}.Contains(hit->point);
}

template <class Thing>
void KeepNearer(Found<Thing>& nearest, const Thing& thing, std::optional<float> distance) {
  if (distance && (!nearest.thing || *distance < nearest.attention.distance))
    nearest = {thing, {Attention::Near, *distance}};
}
}  // namespace

std::optional<float> DistanceIfNear(const engine::Bounds& bounds, NearRange range,
                                    const engine::Object* owner) {
  const Player* player = Player::get();
  if (!player || player->Movement().IsParked()) return {};
  const vec3 hips = HipsOf(*player);
  const float distance = glm::distance(hips, glm::clamp(hips, bounds.Min(), bounds.Max()));
  if (distance > range.distance) return {};
  if (!range.allAround &&
      (!Faces(*player, bounds.center, distance) || IsBehindWall(*player, bounds, owner)))
    return {};
  return distance;
}

Target<engine::Collider> FindCollider(const RaycastHitInfo& aim, NearRange range,
                                      const std::function<bool(const engine::Collider&)>& fits) {
  if (aim.collider && fits(*aim.collider)) return {aim.collider, {Attention::Aimed}};
  if (aim.beforeEyes && fits(*aim.beforeEyes)) return {aim.beforeEyes, {Attention::BeforeEyes}};
  const Player* player = Player::get();
  if (!player || range.distance <= 0) return {};
  const Physics::Filter things(Layer::RaycastDefault & ~Layer::Mask(Layer::Terrain),
                               engine::Triggers::Included, &player->Owner());
  Target<engine::Collider> nearest;
  for (engine::Collider* collider :
       Physics::Overlap(Physics::Sphere{HipsOf(*player), range.distance}, things))
    if (fits(*collider))
      KeepNearer(nearest, engine::Ref<engine::Collider>(collider),
                 DistanceIfNear(collider->WorldBounds(), range, &collider->Owner()));
  return nearest;
}

Found<Dunmarl::VoxelInfo> FindBlock(const RaycastHitInfo& aim, NearRange range,
                                    bool (*fits)(const Dunmarl::VoxelInfo&)) {
  if (fits(aim.voxelHit)) return {aim.voxelHit, {Attention::Aimed}};
  const Player* player = Player::get();
  if (!player) return {};
  const vec3 knees = player->Feet() + 0.5f * engine::Up;
  const int cells = int(std::ceil(range.distance));
  Found<Dunmarl::VoxelInfo> nearest;
  for (int x = -cells; x <= cells; ++x)
    for (int z = -cells; z <= cells; ++z)
      if (const auto cell = Dunmarl::Engine::PositionToVoxelInfo(knees + vec3(x, 0, z)); fits(cell))
        KeepNearer(nearest, cell, DistanceIfNear({cell.Position(), vec3(1)}, range));
  return nearest;
}
