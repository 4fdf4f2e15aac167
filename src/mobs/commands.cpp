// The test-script commands for creatures, and the developers' button that spawns them.
#include <iomanip>
#include <map>
#include <sstream>

#include "engine/walkthrough/command.h"
#include "framework/devtools/dev_fragment.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/movement/mountable.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "voxel/core/standing.h"

namespace {
using engine::Words;
namespace Standing = Dunmarl::Standing;

// Without a player all distances count as 0, so the first mob of that kind in the list wins. The
// strict comparison also keeps the earlier of two equally near mobs.
std::string PositionOfNearest(const std::vector<engine::Ref<Mob>>& mobs, const std::string& kind) {
  const Player* player = Player::get();
  const Mob* nearest = nullptr;
  auto distance = [&](const Mob& mob) {
    return player ? glm::distance(mob.groundPosition(), player->Feet()) : 0;
  };
  for (const Mob* mob : mobs)
    if (mob->KindName() == kind && (!nearest || distance(*mob) < distance(*nearest))) nearest = mob;
  return nearest ? engine::Value<engine::vec3>::Print(nearest->groundPosition()) : "none";
}

// The lambdas capture nothing and look up the manager and the player on each call, because either
// may be missing when a script runs. "creature" and "creatures" answer "none" in that case, while
// "ride" throws.
const engine::Command commands[] = {
    {"creature", "KIND X Y Z: spawns a creature there, such as a Sheep or a Zombie",
     [](const Words& words) -> std::string {
       // An empty answer means that the creature was spawned. A missing manager, an unknown kind
       // and a failed spawn all give "none", so a script can't tell them apart.
       auto* mobs = MobsManager::get();
       const auto kind = MobsContainer::GetMobByName(words[0]);
       return mobs && kind &&
                      mobs->Spawn({.kind = kind,
                                   .position = words.Point(1),
                                   .randomNumber = engine::Random::Value()})
                  ? ""
                  : "none";
     }},
    {"creatures",
     "tells how many of each kind are around; or: KIND, tells the position of the nearest",
     [](const Words& words) -> std::string {
       auto* mobs = MobsManager::get();
       if (!mobs) return "none";
       if (words.Count()) return PositionOfNearest(mobs->spawnedMobs(), words[0]);
       // The map sorts the kinds by name, so the answer doesn't depend on the order in which the
       // mobs were spawned. The total comes first.
       std::map<std::string, int> kinds;
       for (const auto& mob : mobs->spawnedMobs()) ++kinds[mob->KindName()];
       std::string all = std::to_string(mobs->spawnedMobs().size());
       for (const auto& [kind, count] : kinds) all += engine::Join(", ", count, " ", kind);
       return all;
     }},
    {"ride", "TEMPLATE, such as mobs/Horse/Horse: spawns it and lets the player mount it",
     [](const Words& words) -> std::string {
       const Player* player = Player::get();
       if (!player) throw std::runtime_error("there is no player");
       auto* object = engine::Instantiate(words[0]);
       auto* mount = object ? object->Get<Mountable>() : nullptr;
       if (!mount) throw std::runtime_error("that is no mount");
       // The mount is moved to the player's feet before he mounts it, because the template is
       // instantiated without a position.
       object->SetPosition(player->Feet());
       player->Movement().Mount(*mount);
       return "";
     }},
};

/// Spawns one animal of each kind that lives in this world in front of the player, and logs how
/// common each kind is.
void SpawnAnimals() {
  constexpr float Distance = 5;  // units from the player to the middle of the group of animals
  auto* mobs = MobsManager::get();
  const Player* player = Player::get();
  if (!mobs || !player) return;
  const auto kinds = Inhabitant::All();
  // The sum turns the weights into shares: of two kinds with weights 1 and 3, the log shows 0.25
  // and 0.75. If no kind lives here, the loop below doesn't run and nothing is divided by zero.
  float weights = 0;
  for (const auto& inhabitant : kinds) weights += inhabitant.habits.weight;
  std::ostringstream chances;
  chances << std::fixed << std::setprecision(2);
  for (const auto& [kind, habits] : kinds) {
    chances << "\n" << habits.name << ", spawn chance: " << habits.weight / weights;
    const bool swims = kind->Get<MobSpawnConfig>()->mobType() == MobSpawnConfig::MobType::SWIMMING;
    // The random offset is scaled by Distance too, so the animals spread up to 5 units around a
    // point 5 units ahead. Swimmers search for water and the others for land, each starting from
    // its own random point.
    const auto position = Standing::Nearest(
        player->Feet() +
            Distance * (player->Owner().Forward() + engine::Random::InsideUnitSphere()),
        {.width = 1.2f, .element = swims ? Standing::Element::Water : Standing::Element::Land});
    // A kind that finds no place to stand or swim is left out, but its chance has already been
    // logged.
    if (position)
      mobs->Spawn({.kind = kind, .position = *position, .randomNumber = engine::Random::Value()});
  }
  engine::Log::Info("Animals of this world:", chances.str());
}
const States::DevButton spawnAnimals{101, [] { return "Spawn animals"; }, SpawnAnimals};
}  // namespace
