// Finds where a body can stand, swim or fly. Use it to spawn or move anything in the land.
//
//   const Standing::Body cow{.width = 1.2f, .height = 1.4f};
//   if (auto feet = Standing::GroundBelow(there); feet && Standing::Fits(*feet, cow)) ...
//   if (auto feet = Standing::Nearest(door, rider)) ...
//
// The queries read cells and no colliders, so a thousand of them fit in a frame. They find
// positions only in loaded chunks.
#pragma once

#include <optional>

#include "engine/core/math.h"

namespace Dunmarl::Standing {

/// What fills a cell, and whether it was generated or built.
enum class Matter {
  NotLoaded,
  Air,  // empty, or a block that gives way, such as a flower
  Water,
  Tree,    // any block of the category "organic" that is neither air nor ground
  Ground,  // earth and rock below the generated surface, boulders, and all ice and streets
  Built,
};
Matter At(engine::vec3 position);

/// Whether the point is inside a box-shaped block. Other shapes, such as stairs and doors, don't
/// count.
bool IsSolid(engine::vec3 position);

enum class Element { Land, Water, Air };
struct Body {
  float width = 0.7f, height = 1.5f;
  Element element = Element::Land;
};

/// Whether a body with its feet at this position is free of blocks and in its element. A land body
/// also needs ground under it, with no hole.
bool Fits(engine::vec3 feet, const Body& body);
/// Returns the nearest position of the feet where the body fits, beginning with `feet` and
/// preferring sideways to up or down. None if there is none within eight cells along each axis.
std::optional<engine::vec3> Nearest(engine::vec3 feet, const Body& body);
/// Returns the point on the generated ground below `position`, looking through trees. None if water
/// or a built block comes first, if `position` is underground, or if no ground is within `deepest`
/// cells.
std::optional<engine::vec3> GroundBelow(engine::vec3 position, int deepest = 40);

/// The highest step, in units, that a walking creature climbs without jumping.
constexpr float LowStep = 0.55f;
/// Returns the height of the floor that the body would stand on if it stepped to `position`, at
/// most one block above or below `position`. None if there is no room, a fence or a hole, or water
/// for a land body.
std::optional<float> FloorAhead(engine::vec3 position, const Body& body);

/// Where a body's feet ended up after Move, and what the body touched.
struct Moved {
  engine::vec3 feet;
  bool grounded = false, atWall = false;
};
/// Moves a body by a short `offset`: it slides along walls, lands on the ground and climbs low
/// steps. Unloaded chunks are solid. Fences and other irregular blocks count as two cells high, so
/// that creatures can't jump them. It is cheap enough for a hundred creatures a frame.
Moved Move(engine::vec3 feet, engine::vec3 offset, const Body& body);

}  // namespace Dunmarl::Standing
