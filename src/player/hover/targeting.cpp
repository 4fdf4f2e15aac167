#include "player/hover/targeting.h"

#include "engine/bodies/physics.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "voxel/core/engine.h"

using engine::vec3;
namespace Layer = engine::Layer;
namespace Physics = engine::Physics;

namespace {
constexpr float EyeHeight = 1.6f;

/// The distance from the nearest part of the player's body, so that a thing on the next step of a
/// hillside isn't farther away than one on level ground.
float DistanceTo(const engine::Bounds& bounds, const Player& player) {
  const vec3 feet = player.Feet(), eyes = feet + EyeHeight * engine::Up;
  return glm::length(glm::max(vec3(0), glm::max(bounds.Min() - eyes, feet - bounds.Max())));
}

/// Whether the player would walk against the thing if he went straight on.
bool IsAhead(const Player& player, const engine::Bounds& bounds) {
  constexpr float Margin = 0.2f;
  const vec3 forward = player.Owner().Forward();
  const float way = glm::dot(bounds.center - player.Feet(), forward);
  vec3 point = player.Feet() + way * forward;
  point.y = bounds.center.y;
  return way > 0 && engine::Bounds{bounds.center, bounds.size + 2 * Margin}.Contains(point);
}

/// Whether the player faces the point. Things very close to the player also count when they are
/// beside him; farther ones must be in a cone in front of him.
bool Faces(const Player& player, vec3 point, float distance) {
  constexpr float VeryClose = 1.3f, ConeCosine = 0.72f;
  const vec3 direction = engine::Normalized((point - player.Feet()) * vec3(1, 0, 1));
  return glm::dot(direction, player.Owner().Forward()) >= (distance < VeryClose ? 0 : ConeCosine);
}

bool IsBehindBack(const Player& player, vec3 point) {
  constexpr float Cosine = -0.3f;
  const vec3 direction = engine::Normalized((point - player.Feet()) * vec3(1, 0, 1));
  return glm::dot(direction, player.Owner().Forward()) < Cosine;
}

/// Whether a wall hides both the middle and the top of the thing. The edge of a step may hide the
/// middle of what stands below it.
bool IsBehindWall(const Player& player, const engine::Bounds& bounds, const engine::Object* owner) {
  constexpr float Margin = 0.1f;  // a hit this close to the object isn't a wall in front of it
  constexpr auto Walls =
      Layer::Mask(Layer::Terrain) | Layer::Mask(Layer::ChunkExtensions) | Layer::Mask(Layer::Doors);
  const vec3 eyes = player.Eyes().Position();
  auto isHidden = [&](vec3 point) {
    const vec3 offset = point - eyes;
    const auto hit =
        Physics::Ray(eyes, offset, glm::length(offset), {Walls, engine::Triggers::Ignored, owner});
    return hit && !engine::Bounds{bounds.center, bounds.size + 2 * Margin}.Contains(hit->point);
  };
  return isHidden(bounds.center) && isHidden({bounds.center.x, bounds.Max().y, bounds.center.z});
}

/// The attention for a thing near the player, or nothing if it isn't near: out of range or, unless
/// he touches it, not faced or behind a wall. `owner` doesn't block the view of itself.
std::optional<Attention> AttentionIfNear(const Player& player, const engine::Bounds& bounds,
                                         NearRange range, const engine::Object* owner = nullptr) {
  const float distance = DistanceTo(bounds, player);
  if (distance > range.distance) return {};
  const bool isAhead = IsAhead(player, bounds);
  if (distance > range.touch) {
    const bool isFaced = isAhead || Faces(player, bounds.center, distance);
    const bool isBeside = distance <= range.beside && !IsBehindBack(player, bounds.center);
    if ((!isFaced && !isBeside) || IsBehindWall(player, bounds, owner)) return {};
    if (!isFaced) return Attention{Attention::Beside, distance};
  }
  return Attention{isAhead && distance <= Reach ? Attention::Ahead : Attention::Near, distance};
}

Attention AttentionForAimed(const Player* player, const engine::Bounds& bounds) {
  const float distance = player ? DistanceTo(bounds, *player) : 0;
  return {distance <= Reach ? Attention::Aimed : Attention::AimedBeyond, distance};
}

template <class Thing>
void KeepClearest(Found<Thing>& clearest, const Thing& thing, std::optional<Attention> attention) {
  if (attention && (!clearest.thing || attention->Beats(clearest.attention)))
    clearest = {thing, *attention};
}
}  // namespace

Target<engine::Collider> FindCollider(const RaycastHitInfo& aim, NearRange range,
                                      const std::function<bool(const engine::Collider&)>& fits) {
  using Collider = engine::Ref<engine::Collider>;
  const Player* player = Player::get();
  Target<engine::Collider> found;
  if (aim.collider && fits(*aim.collider))
    found = {aim.collider, AttentionForAimed(player, aim.collider->WorldBounds())};
  if (!player || found.attention.rank == Attention::Aimed) return found;
  if (aim.beforeEyes && fits(*aim.beforeEyes))
    KeepClearest(found, aim.beforeEyes,
                 Attention{Attention::Ahead, DistanceTo(aim.beforeEyes->WorldBounds(), *player)});
  // While the player sits or drives, nothing is near.
  if (range.distance <= 0 || player->Movement().IsParked()) return found;
  const Physics::Filter things(Layer::RaycastDefault & ~Layer::Mask(Layer::Terrain),
                               engine::Triggers::Included, &player->Owner());
  const vec3 hips = player->Feet() + EyeHeight / 2 * engine::Up;
  for (engine::Collider* collider :
       Physics::Overlap(Physics::Sphere{hips, range.distance + EyeHeight / 2}, things))
    if (fits(*collider))
      KeepClearest(found, Collider(collider),
                   AttentionIfNear(*player, collider->WorldBounds(), range, &collider->Owner()));
  return found;
}

Found<Dunmarl::VoxelInfo> FindBlock(const RaycastHitInfo& aim, NearRange range,
                                    bool (*fits)(const Dunmarl::VoxelInfo&)) {
  const Player* player = Player::get();
  auto boundsOf = [](const Dunmarl::VoxelInfo& cell) {
    return engine::Bounds{cell.Position(), vec3(1)};
  };
  Found<Dunmarl::VoxelInfo> found;
  if (fits(aim.voxelHit)) found = {aim.voxelHit, AttentionForAimed(player, boundsOf(aim.voxelHit))};
  if (!player || found.attention.rank == Attention::Aimed || player->Movement().IsParked())
    return found;
  const vec3 knees = player->Feet() + 0.5f * engine::Up;
  const int cells = int(std::ceil(range.distance));
  for (int x = -cells; x <= cells; ++x)
    for (int z = -cells; z <= cells; ++z)
      if (const auto cell = Dunmarl::Engine::PositionToVoxelInfo(knees + vec3(x, 0, z)); fits(cell))
        KeepClearest(found, cell, AttentionIfNear(*player, boundsOf(cell), range));
  return found;
}
