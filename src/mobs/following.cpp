#include "mobs/following.h"

#include "combat/strike.h"
#include "engine/bodies/physics.h"
#include "mobs/horizontal.h"
#include "player/player.h"
#include "voxel/core/standing.h"

using engine::vec3;
namespace Standing = Dunmarl::Standing;

namespace {
/// Returns the top of the first ground, roof or water below the position, or none if there is none
/// near.
std::optional<vec3> SurfaceBelow(vec3 position) {
  constexpr int MaxDepth = 48;  // cells below the position that are searched
  using enum Standing::Matter;
  for (int cells = 0; cells < MaxDepth; ++cells, --position.y) {
    const Standing::Matter matter = Standing::At(position);
    if (matter == NotLoaded) break;
    if (matter != Air && matter != Tree)
      return vec3(position.x, std::round(position.y) + 0.5f, position.z);
  }
  return std::nullopt;
}

/// Returns the position nearest to `target` where the mob can stand, or swim in open water. While
/// the player flies, the search begins on the ground, roof or water below `target`.
std::optional<vec3> FindFooting(const Player& player, vec3 target, const Standing::Body& body) {
  if (Standing::Fits(player.Feet(), body)) return Standing::Nearest(target, body);
  const auto surface = SurfaceBelow(target);
  if (!surface) return std::nullopt;
  const auto land = Standing::Nearest(*surface, body);
  return land ? land : surface;
}

/// Whether another mob is within `spacing` of the position or is walking there, or a vehicle stands
/// there.
bool IsTaken(vec3 position, const Mob& mob, float spacing) {
  using namespace engine;
  for (const Mob* other : FindAll<Mob>()) {
    const bool moves = other->navigator() && other->navigator()->moving();
    const vec3 there = moves ? other->navigator()->destination() : other->groundPosition();
    if (other != &mob && glm::distance(there, position) < spacing) return true;
  }
  const vec3 size(mob.Width(), mob.Height(), mob.Width());
  return !Physics::Overlap(Physics::Box{position + Up * (size.y / 2), size},
                           {Layer::Mask(Layer::Vehicle), Triggers::Ignored})
              .empty();
}

/// Returns the first free position beside the player. It tries the nearest positions first, and of
/// two equally near ones that on the mob's side.
std::optional<vec3> FreePositionBeside(const Player& player, const Mob& mob, Beside where) {
  // The nearest positions are SideDistance units to the left and right of the player, and the next
  // ones are Spacing units farther out. For Beside::InView, all of them are also moved forward by
  // InViewDistance units.
  constexpr float SideDistance = 3, Spacing = 2.5f, InViewDistance = 3;
  constexpr int Tries = 8;
  const vec3 middle =
      player.Feet() +
      (where == Beside::InView ? InViewDistance * player.Owner().Forward() : vec3(0));
  const vec3 right = player.Owner().Right();
  const vec3 side = glm::dot(mob.groundPosition() - middle, right) < 0 ? -right : right;
  for (int i = 0; i < Tries; ++i) {
    const float offset = SideDistance + Spacing * float(i / 2);
    const auto position =
        FindFooting(player, middle + side * (i % 2 ? -offset : offset), mob.Room());
    if (position && !IsTaken(*position, mob, Spacing - 0.5f) &&
        !Combat::IsLandBetween(player.Owner().Position(), *position + engine::Up))
      return position;
  }
  return std::nullopt;
}
}  // namespace

std::optional<vec3> PositionBeside(const Player& player, const Mob& mob, Beside where) {
  // If no position is free, the mob goes to this many units to the player's right.
  constexpr float SideDistance = 2.5f;
  const auto position = FreePositionBeside(player, mob, where);
  return position ? position
                  : FindFooting(player, player.Feet() + SideDistance * player.Owner().Right(),
                                mob.Room());
}

bool CanBeReached(const Player& player) {
  return FindFooting(player, player.Feet(), {}).has_value();
}

void BringToPlayer(Mob& mob, const Player& player, Beside where) {
  mob.Owner().SetPosition(PositionBeside(player, mob, where).value_or(player.Feet()));
}

namespace Common::BehaviourTrees {

bool CatchUpNode::Check() {
  // A mob that is more than MaxDistance units from the player is moved to him, unless that would
  // move it by less than MinTeleport units.
  constexpr float MaxDistance = 22, MinTeleport = 10;
  const Player* player = Player::get();
  if (!player || glm::distance(player->Feet(), mob.groundPosition()) < MaxDistance) return false;
  const auto position = PositionBeside(*player, mob);
  // A mob that is already near that position isn't moved. For example, it waits below a flying
  // player.
  if (!position || glm::distance(*position, mob.groundPosition()) < MinTeleport) return false;
  mob.Owner().SetPosition(*position);
  return true;
}

bool StandsBesidePlayerNode::Check() {
  // The mob may stay if it is within MaxDistance units of the player and no other mob is within
  // Spacing units. It mustn't stand behind him within ViewWidth units to the left or right, because
  // it would be right before the camera there.
  constexpr float MaxDistance = 5, ViewWidth = 1.5f, Spacing = 1;
  const Player* player = Player::get();
  if (!player) return false;
  const vec3 between = mob.groundPosition() - player->Feet();
  if (glm::length(Horizontal(between)) > MaxDistance) return false;
  const bool isInView = glm::dot(between, player->Owner().Forward()) < 0 &&
                        std::abs(glm::dot(between, player->Owner().Right())) < ViewWidth;
  return !(isInView || IsTaken(mob.groundPosition(), mob, Spacing)) ||
         !FreePositionBeside(*player, mob, Beside::AtHisSide);
}

void SetDestinationBesidePlayer::Update() {
  // If land is in the way, the mob first walks to a point that is this many units from the player.
  constexpr float DirectDistance = 4;
  const Player* player = Player::get();
  if (!player) return;
  const vec3 here = mob.groundPosition();
  const auto position = PositionBeside(*player, mob);
  const bool isPathFree =
      position && !Combat::IsLandBetween(here + engine::Up, *position + engine::Up);
  mob.navigator()->SetDestination(
      isPathFree ? *position
                 : player->Feet() + DirectDistance * engine::Normalized(here - player->Feet()));
}

}  // namespace Common::BehaviourTrees
