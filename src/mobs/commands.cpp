// What a walkthrough can ask of the creatures.
#include <map>

#include "engine/walkthrough/command.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/player.h"

namespace {
using engine::Words;

std::string PlaceOfNearest(const std::vector<engine::Ref<Mob>>& mobs, const std::string& kind) {
  const Player* player = Player::get();
  const Mob* nearest = nullptr;
  auto away = [&](const Mob& mob) {
    return player ? glm::distance(mob.groundPosition(), player->Feet()) : 0;
  };
  for (const Mob* mob : mobs)
    if (mob->KindName() == kind && (!nearest || away(*mob) < away(*nearest))) nearest = mob;
  return nearest ? engine::Value<engine::vec3>::Print(nearest->groundPosition()) : "none";
}

const engine::Command commands[] = {
    {"creature", "KIND X Y Z: lets one live there, such as a Sheep or a Zombie",
     [](const Words& words) -> std::string {
       auto* mobs = MobsManager::get();
       const auto kind = MobsContainer::GetMobByName(words[0]);
       return mobs && kind &&
                      mobs->Spawn({.kind = kind,
                                   .place = words.Point(1),
                                   .randomNumber = engine::Random::Value()})
                  ? ""
                  : "none";
     }},
    {"creatures", "how many of each kind live around; or: KIND, the place of the nearest",
     [](const Words& words) -> std::string {
       auto* mobs = MobsManager::get();
       if (!mobs) return "none";
       if (words.Count()) return PlaceOfNearest(mobs->spawnedMobs(), words[0]);
       std::map<std::string, int> kinds;
       for (const auto& mob : mobs->spawnedMobs()) ++kinds[mob->KindName()];
       std::string all = std::to_string(mobs->spawnedMobs().size());
       for (const auto& [kind, count] : kinds) all += engine::Join(", ", count, " ", kind);
       return all;
     }},
};
}  // namespace
