/*
 * Finds the mob templates among the resources, keeps them in one list that the lookups by name
 * search, and works out from a template's navigator whether its mobs belong in water or on land.
 */
#include "mobs/spawning/mobs_container.h"

#include <algorithm>

#include "engine/core/loop.h"
#include "mobs/mob.h"
#include "mobs/mob_navigator.h"

REGISTER_COMPONENT(MobSpawnConfig)

MobSpawnConfig::MobType MobSpawnConfig::mobType() const {
  // A template without a navigator counts as GROUND, because a dynamic_cast of a null pointer
  // gives null.
  const auto* navigator = Owner().Get<MobNavigator>();
  if (dynamic_cast<const FlyingMobNavigator*>(navigator)) return MobType::FLYING;
  if (dynamic_cast<const SwimmingMobNavigator*>(navigator)) return MobType::SWIMMING;
  return MobType::GROUND;
}

bool MobSpawnConfig::canSpawnInWater() const {
  const auto* navigator = Owner().Get<MobNavigator>();
  return mobType() != MobType::GROUND || (navigator && navigator->likesWater);
}

bool MobSpawnConfig::canSpawnOnGround() const {
  const auto* navigator = Owner().Get<MobNavigator>();
  return mobType() != MobType::SWIMMING && !(navigator && navigator->likesWater);
}

bool MobSpawnConfig::LivesIn(const std::string& landscape) const {
  return landscapes.empty() || std::ranges::find(landscapes, landscape) != landscapes.end();
}

namespace MobsContainer {

const std::vector<Kind>& All() {
  static std::vector<Kind> kinds;
  // The reset step empties the list, so the next call scans the resources again. Don't keep a
  // reference to an element across a reset; copy the Kind.
  static const engine::LoopStep forget{engine::Phase::Reset, [] { kinds.clear(); }};
  if (!kinds.empty()) return kinds;
  for (const auto& [path, file] : engine::Resources::List("mobs", engine::Template::Extensions)) {
    const auto slash = path.rfind('/');  // the path is, for example, "mobs/Sheep/Sheep"
    const std::string name = path.substr(slash + 1);
    // Only a folder's main template passes: "mobs/Sheep/figure" gives the name "figure" and is
    // compared with "mobs/figure/figure", so it is left out.
    if (path != "mobs/" + name + "/" + name) continue;
    if (auto kind = engine::Load<engine::Template>(path)) kinds.push_back(kind);
  }
  return kinds;
}

Kind GetMobByName(std::string_view name) {
  for (const Kind& kind : All())
    if (kind->Prototype().Name() == name) return kind;
  return nullptr;
}

std::shared_ptr<engine::Sprite> GetMobSprite(std::string_view name) {
  const Kind kind = GetMobByName(name);
  const auto* mob = kind ? kind->Get<Mob>() : nullptr;
  return mob ? mob->mobSprite : nullptr;
}

}  // namespace MobsContainer
