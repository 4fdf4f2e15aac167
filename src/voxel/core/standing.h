// Where one can stand, swim or fly: asked by whoever puts somebody or something into the land.
//
//   const Standing::Body cow{.width = 1.2f, .height = 1.4f};
//   if (auto feet = Standing::GroundBelow(there); feet && Standing::Fits(*feet, cow)) ...
//   if (auto feet = Standing::Nearest(door, rider)) ...
//
// Cells alone are looked at, no colliders, so a thousand places can be asked for in a frame. Only
// loaded land has places.
#pragma once

#include <optional>

#include "engine/core/math.h"

namespace Dunmarl::Standing {

/// What fills a cell, and who put it there.
enum class Matter {
  NotLoaded,
  Air,  // and what gives way: grass, flowers
  Water,
  Tree,    // and whatever else grew and is in the way
  Ground,  // as the landscape made it: earth, rock, ice and streets
  Built,
};
Matter At(engine::vec3 place);

/// Inside of a block that is a box. What has another form, as stairs and doors do, isn't solid.
bool IsSolid(engine::vec3 place);

enum class Element { Land, Water, Air };
struct Body {
  float width = 0.7f, height = 1.5f;
  Element element = Element::Land;
};

/// Nothing is in the way of a body whose feet are there, and it is in its element. On land it
/// stands on something, and nowhere over a hole.
bool Fits(engine::vec3 feet, const Body& body);
/// The nearest place where it fits, rather beside than above; the place itself first. None within
/// eight cells.
std::optional<engine::vec3> Nearest(engine::vec3 feet, const Body& body);
/// On the landscape's ground in that column, through the crowns of trees. None if water or
/// something built comes first, or the place is below the ground.
std::optional<engine::vec3> GroundBelow(engine::vec3 place, int deepest = 40);

/// Who walks gets over things that are no higher than this without a hop, such as stairs.
constexpr float LowStep = 0.55f;
/// How high its feet would be at a place beside it, no more than a block higher or lower. None if
/// it can't be there: no room, a fence, a hole, or water for who lives on land.
std::optional<float> FloorAhead(engine::vec3 place, const Body& body);

/// Moves a body a little, as far as the blocks let it: it slides along walls and lands on what is
/// below, and climbs low steps. Land that isn't loaded is as solid as rock. Fences, and whatever
/// else is neither a box nor low nor stairs, count as two high, so that nobody gets over them by a
/// hop. For creatures: a hundred of them cost next to nothing.
struct Moved {
  engine::vec3 feet;
  bool grounded = false, atWall = false;
};
Moved Move(engine::vec3 feet, engine::vec3 way, const Body& body);

}  // namespace Dunmarl::Standing
