#include "mobs/following.h"

#include "player/player.h"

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
}  // namespace

std::optional<vec3> PlaceBeside(const Player& player, const Standing::Body& body, Beside where) {
  constexpr float Aside = 2.5f, Before = 3;
  const vec3 forward = player.Owner().Forward(), right = player.Owner().Right();
  const vec3 place = player.Feet() + (where == Beside::InView ? Before * forward - Aside * right
                                                              : -Aside * forward);
  if (Standing::Fits(player.Feet(), body))
    return Standing::Nearest(place, body).value_or(player.Feet());
  if (const auto surface = SurfaceBelow(place))
    if (const auto land = Standing::Nearest(*surface, body)) return land;
  return SurfaceBelow(player.Feet());  // open water, where the mob swims
}

void BringToPlayer(Mob& mob, const Player& player, Beside where) {
  mob.Owner().SetPosition(PlaceBeside(player, mob.Room(), where).value_or(player.Feet()));
}

bool Common::BehaviourTrees::CatchUpNode::Ask() {
  constexpr float Farthest = 22, WorthTheJump = 10;
  const Player* player = Player::get();
  if (!player || glm::distance(player->Feet(), mob.groundPosition()) < Farthest) return false;
  const auto place = PlaceBeside(*player, mob.Room());
  // A mob that is already below a flying player can come no nearer.
  if (!place || glm::distance(*place, mob.groundPosition()) < WorthTheJump) return false;
  mob.Owner().SetPosition(*place);
  return true;
}
