// The catalogue of mob templates. Each kind of mob is a folder of content/mobs/:
//
//   <!-- content/mobs/Sheep/Sheep.xml -->
//   <object name="Sheep" template="mobs/walker">
//     <AnimalMob wanderSpeed="1"/> <MobSpawnConfig weight="3" spawnCountFrom="3" spawnCountTo="6"/>
//     <object name="figure" template="mobs/Sheep/figure"/>
//   </object>
//
// A block.xml in that folder defines a block that spawns the mob when the player places it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/graphics/sprite.h"

/// Says where and when a kind of mob spawns in the wild. A kind without this component never does.
class MobSpawnConfig : public engine::Component {
 public:
  enum class SpawnTime { DAY, NIGHT, BOTH };
  float weight = 1;  // this kind of mob's chance to spawn, relative to other kinds
  int spawnCountFrom = 2, spawnCountTo = 5;  // the least and most mobs in a spawned group
  SpawnTime spawnTime = SpawnTime::BOTH;
  /// The keys of the landscapes that this kind spawns in; empty means all of them.
  std::vector<std::string> landscapes;
  float young = 0.25f;  // the chance that a group member, other than the first, is young and small
  float desiredYRotation =
      0;  // the yaw that each mob spawns with, in degrees; 0 means a random one
  DESCRIBE(MobSpawnConfig, engine::Component, weight, spawnCountFrom, spawnCountTo, spawnTime,
           landscapes, young, desiredYRotation)

  enum class MobType { GROUND, FLYING, SWIMMING };
  MobType mobType() const;
  bool canSpawnInWater() const;
  bool canSpawnOnGround() const;
  bool LivesIn(const std::string& landscape) const;
};
DESCRIBE_ENUM_IN(MobSpawnConfig, SpawnTime, DAY, NIGHT, BOTH)

namespace MobsContainer {
using Kind = std::shared_ptr<engine::Template>;
/// All mob templates, sorted by name.
const std::vector<Kind>& All();
/// The template of the kind with that name, such as "Sheep"; null if there is none.
Kind GetMobByName(std::string_view name);
/// The resource path of the kind's template.
inline std::string PathOf(std::string_view name) { return engine::Join("mobs/", name, "/", name); }
/// The kind's icon; null if it has none.
std::shared_ptr<engine::Sprite> GetMobSprite(std::string_view name);
}  // namespace MobsContainer
