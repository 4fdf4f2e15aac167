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
  engine::vec3 point{0}, normal{0};        // where the aiming ray hit `collider`
  Dunmarl::VoxelInfo voxelHit;             // the aimed block; empty if an object is in the way
  /// The collider right in front of the character's face. It can differ from `collider` in third
  /// person, where the crosshair is beside and above the character.
  engine::Ref<engine::Collider> beforeEyes;
};

/// How far from his body the player's hands reach, in world units. What is farther away gives way
/// to a thing that stands right before him.
inline constexpr float Reach = 3;

/// How clearly the player means a thing. The use key acts on the thing with the highest rank, and
/// within a rank on the closest one.
struct Attention {
  enum Rank {
    Spare,        // of little use, such as stroking a tame animal: gives way to anything else
    Beside,       // a creature close to the player, but not in front of him
    Near,         // somewhere in front of the player, or close beside him
    AimedBeyond,  // under the crosshair, but out of reach
    Ahead,        // within reach, where the player would walk against it
    Aimed,        // under the crosshair and within reach
    Occupied      // the seat or vehicle that the player is in
  };
  Rank rank = Near;
  float distance = 0;

  bool Beats(const Attention& other) const {
    return rank != other.rank ? rank > other.rank : distance < other.distance;
  }
};

/// How far from the player's body a thing still counts as near.
struct NearRange {
  float distance = Reach;  // the range in world units; 0 means that only an aimed thing counts
  float touch = 0;   // within this range, things behind the player or a wall count as near, too
  float beside = 0;  // within this range, things to his left and right count as near, too
};

/// How near an animal or a person must be for stroking, riding, talking and dancing. They walk
/// about, so they may be a little out of reach, or beside him.
inline constexpr NearRange CreatureRange{.distance = 4, .beside = 2};

/// The result of a search; `thing` is empty if nothing was found.
template <class Thing>
struct Found {
  Thing thing{};
  Attention attention;
};
template <class T>
using Target = Found<engine::Ref<T>>;

/// Finds the collider that `fits` and that the player means most clearly (Attention): the aimed
/// one, the one before the character's face, or one within `range`. The result's `thing` is null if
/// there is none.
Target<engine::Collider> FindCollider(const RaycastHitInfo& aim, NearRange range,
                                      const std::function<bool(const engine::Collider&)>& fits);
/// Finds the block that `fits` and that the player means most clearly: the aimed one, or one within
/// `range` at the height of the player's knees. The result's `thing` is empty if there is none.
Found<Dunmarl::VoxelInfo> FindBlock(const RaycastHitInfo& aim, NearRange range,
                                    bool (*fits)(const Dunmarl::VoxelInfo&));

/// Like FindCollider, but finds a component T that `fits`, on a collider's object or its parents.
template <class T, class Fits>
Target<T> FindTarget(const RaycastHitInfo& aim, NearRange range, Fits fits) {
  const auto found = FindCollider(aim, range, [&](const engine::Collider& collider) {
    const T* thing = collider.Owner().GetInParents<T>();
    return thing && std::invoke(fits, *thing);
  });
  if (!found.thing) return {};
  return {found.thing->Owner().template GetInParents<T>(), found.attention};
}
