// Finds the thing that the player means: the one under the crosshair, or else one nearby. Many
// things are low or walk about, so they needn't be aimed at exactly.
//
//   Target<Chest> chest = FindTarget<Chest>(aim, NearRange{2}, &Chest::IsClosed);
#pragma once

#include <functional>
#include <optional>

#include "engine/bodies/colliders.h"
#include "voxel/core/voxel_info.h"

/// What the player aims at in this frame.
struct RaycastHitInfo {
  engine::Ref<engine::Collider> collider;  // under the crosshair; null if nothing is in range
  engine::vec3 point{0}, normal{0};        // where the ray hit that collider
  Dunmarl::VoxelInfo voxelHit;             // the aimed block; empty if an object is in the way
  /// The collider right in front of the character's face. In third person the crosshair is beside
  /// and above it.
  engine::Ref<engine::Collider> beforeEyes;
};

/// How clearly the player means a thing. This is the one rule for who gets the use key: the higher
/// rank wins, and within a rank the shorter distance.
struct Attention {
  enum Rank {
    Near,
    BeforeEyes,
    Aimed,
    Occupied  // the seat or vehicle that the player is in
  };
  Rank rank = Near;
  float distance = 0;

  bool Beats(const Attention& other) const {
    return rank != other.rank ? rank > other.rank : distance < other.distance;
  }
};

/// How far from the player's hips a thing still counts as near.
struct NearRange {
  float distance;          // 0: the thing must be looked at
  bool allAround = false;  // also behind the player; otherwise the player must face it
};

/// The range for animals and people, the same for stroking, riding, talking and dancing.
inline constexpr NearRange CreatureRange{4};

/// The distance from the player to `bounds` if they count as near: within range, faced, and not
/// behind a wall. Nothing is near while the player sits or drives. `owner` doesn't block the view
/// of itself.
std::optional<float> DistanceIfNear(const engine::Bounds& bounds, NearRange range,
                                    const engine::Object* owner = nullptr);

/// The result of a search; `thing` is empty if nothing was found.
template <class Thing>
struct Found {
  Thing thing{};
  Attention attention;
};
template <class T>
using Target = Found<engine::Ref<T>>;

/// The aimed collider that `fits`, or else the nearest such one.
Target<engine::Collider> FindCollider(const RaycastHitInfo& aim, NearRange range,
                                      const std::function<bool(const engine::Collider&)>& fits);
/// The aimed block that `fits`, or else the nearest such one at the height of the player's knees.
Found<Dunmarl::VoxelInfo> FindBlock(const RaycastHitInfo& aim, NearRange range,
                                    bool (*fits)(const Dunmarl::VoxelInfo&));

/// Like FindCollider, for a component on the collider's object or on one of its parents.
template <class T, class Fits>
Target<T> FindTarget(const RaycastHitInfo& aim, NearRange range, Fits fits) {
  const auto found = FindCollider(aim, range, [&](const engine::Collider& collider) {
    const T* thing = collider.Owner().GetInParents<T>();
    return thing && std::invoke(fits, *thing);
  });
  if (!found.thing) return {};
  return {found.thing->Owner().template GetInParents<T>(), found.attention};
}
