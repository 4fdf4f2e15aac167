#include "mobs/following.h"

#include "combat/strike.h"
#include "engine/bodies/physics.h"
#include "mobs/horizontal.h"
#include "player/player.h"
#include "voxel/core/standing.h"

using engine::vec3;
namespace Standing = Dunmarl::Standing;

namespace {
/// The top of the first ground, roof or water below the place; none if it is out of reach.
std::optional<vec3> SurfaceBelow(vec3 place) {
  constexpr int Deepest = 48;
  using enum Standing::Matter;
  for (int cells = 0; cells < Deepest; ++cells, --place.y) {
    const Standing::Matter matter = Standing::At(place);
    if (matter == NotLoaded) break;
    if (matter != Air && matter != Tree) return vec3(place.x, std::round(place.y) + 0.5f, place.z);
  }
  return std::nullopt;
}

/// Where the mob would stand, or in open water swim, if it were set down there.
std::optional<vec3> FindFooting(const Player& player, vec3 place, const Standing::Body& body) {
  if (Standing::Fits(player.Feet(), body)) return Standing::Nearest(place, body);
  const auto surface = SurfaceBelow(place);
  if (!surface) return std::nullopt;
  const auto land = Standing::Nearest(*surface, body);
  return land ? land : surface;
}

/// Whether another mob is near the place or on its way there, or a vehicle takes the place.
bool IsTaken(vec3 place, const Mob& mob, float apart) {
  using namespace engine;
  for (const Mob* other : FindAll<Mob>()) {
    const bool comes = other->navigator() && other->navigator()->moving();
    const vec3 there = comes ? other->navigator()->destination() : other->groundPosition();
    if (other != &mob && glm::distance(there, place) < apart) return true;
  }
  const vec3 size(mob.Width(), mob.Height(), mob.Width());
  return !Physics::Overlap(Physics::Box{place + Up * (size.y / 2), size},
                           {Layer::Mask(Layer::Vehicle), Triggers::Ignored})
              .empty();
}

/// The nearest to him comes first, on the side where the mob is.
std::optional<vec3> FreePlace(const Player& player, const Mob& mob, Beside where) {
  constexpr float Aside = 3, Apart = 2.5f, Ahead = 3;
  constexpr int Places = 8;
  const vec3 middle =
      player.Feet() + (where == Beside::InView ? Ahead * player.Owner().Forward() : vec3(0));
  const vec3 right = player.Owner().Right();
  const vec3 side = glm::dot(mob.groundPosition() - middle, right) < 0 ? -right : right;
  for (int i = 0; i < Places; ++i) {
    const float aside = Aside + Apart * float(i / 2);
    const auto place = FindFooting(player, middle + side * (i % 2 ? -aside : aside), mob.Room());
    if (place && !IsTaken(*place, mob, Apart - 0.5f) &&
        !Combat::IsLandBetween(player.Owner().Position(), *place + engine::Up))
      return place;
  }
  return std::nullopt;
}
}  // namespace

std::optional<vec3> PlaceBeside(const Player& player, const Mob& mob, Beside where) {
  constexpr float Aside = 2.5f;
  const auto place = FreePlace(player, mob, where);
  return place ? place
               : FindFooting(player, player.Feet() + Aside * player.Owner().Right(), mob.Room());
}

bool CanBeReached(const Player& player) {
  return FindFooting(player, player.Feet(), {}).has_value();
}

void BringToPlayer(Mob& mob, const Player& player, Beside where) {
  mob.Owner().SetPosition(PlaceBeside(player, mob, where).value_or(player.Feet()));
}

namespace Common::BehaviourTrees {

bool CatchUpNode::Ask() {
  constexpr float Farthest = 22, WorthTheJump = 10;
  const Player* player = Player::get();
  if (!player || glm::distance(player->Feet(), mob.groundPosition()) < Farthest) return false;
  const auto place = PlaceBeside(*player, mob);
  // A mob that is already below a flying player can come no nearer.
  if (!place || glm::distance(*place, mob.groundPosition()) < WorthTheJump) return false;
  mob.Owner().SetPosition(*place);
  return true;
}

bool StandsBesidePlayerNode::Ask() {
  constexpr float Farthest = 5, InView = 1.5f, Apart = 1;
  const Player* player = Player::get();
  if (!player) return false;
  const vec3 between = mob.groundPosition() - player->Feet();
  if (glm::length(Horizontal(between)) > Farthest) return false;
  const bool isInView = glm::dot(between, player->Owner().Forward()) < 0 &&
                        std::abs(glm::dot(between, player->Owner().Right())) < InView;
  return !(isInView || IsTaken(mob.groundPosition(), mob, Apart)) ||
         !FreePlace(*player, mob, Beside::AtHisSide);
}

void SetDestinationBesidePlayer::Update() {
  constexpr float Near = 4;
  const Player* player = Player::get();
  if (!player) return;
  const vec3 here = mob.groundPosition();
  const auto place = PlaceBeside(*player, mob);
  const bool isWayFree = place && !Combat::IsLandBetween(here + engine::Up, *place + engine::Up);
  mob.navigator()->SetDestination(
      isWayFree ? *place : player->Feet() + Near * engine::Normalized(here - player->Feet()));
}

}  // namespace Common::BehaviourTrees
