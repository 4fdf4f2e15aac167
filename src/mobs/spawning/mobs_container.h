// The kinds of creatures. Each is a folder of content/mobs/:
//
//   <!-- content/mobs/Sheep/Sheep.xml -->
//   <object name="Sheep" template="mobs/walker">
//     <AnimalMob wanderSpeed="1"/> <MobSpawnConfig weight="3" spawnCountFrom="3" spawnCountTo="6"/>
//     <object name="figure" template="mobs/Sheep/figure"/>
//   </object>
//
// Its block.xml beside it is what the player places to let one out.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/graphics/sprite.h"

/// Where and when a kind lives in the wild. Kinds without one come by other ways.
class MobSpawnConfig : public engine::Component {
 public:
  enum class SpawnTime { DAY, NIGHT, BOTH };
  float weight = 1;                          // how often it is met, compared with others
  int spawnCountFrom = 2, spawnCountTo = 5;  // in a group
  SpawnTime spawnTime = SpawnTime::BOTH;
  /// Keys of those it lives in; all, if there are none.
  std::vector<std::string> landscapes;
  float young = 0.25f;  // share of a group
  float desiredYRotation =
      0;  // the yaw that each one spawns with, in degrees; 0 means a random one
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
/// In the order of their names.
const std::vector<Kind>& All();
/// None if there is no such kind.
Kind GetMobByName(std::string_view name);
/// Where its template lies.
inline std::string PathOf(std::string_view name) { return engine::Join("mobs/", name, "/", name); }
/// None if the kind has no picture.
std::shared_ptr<engine::Sprite> GetMobSprite(std::string_view name);
}  // namespace MobsContainer
