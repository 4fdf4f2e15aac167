// The monster den: a block that the player places, and the only source of monsters in a peaceful
// world. Digging it up removes its monsters.
#include "common/core/collections.h"
#include "mobs/monsters/enemy_mob.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/player.h"
#include "ports/on_cell.h"
#include "voxel/behaviours/template_spawner_voxel_events.h"
#include "voxel/core/standing.h"
#include "worlds/storage/world_record.h"

using Dunmarl::VoxelInfo;
using engine::vec3;

namespace {

/// The positions of the dens that have let out their first monsters.
WorldRecord<std::vector<vec3>> OpenedDens() {
  return WorldRecord<std::vector<vec3>>("dens.opened");
}

/// Spawns a den's monsters. It is recreated whenever its chunk is meshed, so it keeps no state and
/// knows its monsters by their `home`.
class MonsterSource : public engine::Component, public Dunmarl::OnCell {
 public:
  static constexpr float WakeDistance =
      24;  // units; the den is inactive while the player is farther

  std::vector<std::shared_ptr<engine::Template>> monsters;  // the kinds that it spawns
  float delay = 1;                                          // seconds from one monster to the next
  int maxMonsters = 5;  // the maximum alive at the same time; negative for no limit
  DESCRIBE(MonsterSource, engine::Component, monsters, delay, maxMonsters)
  REQUIRED(monsters)

  void SetCell(const VoxelInfo& cell) override {
    Owner().SetAngles({0, cell.GetVoxelFinalRotationInDegrees(), 0});
  }
  void OnStart() override { StartRoutine(SpawnMonsters()); }

  /// Returns the living monsters of the den at that position.
  static std::vector<Mob*> MonstersOf(vec3 den) {
    std::vector<Mob*> all;
    if (auto* mobs = MobsManager::get())
      for (const auto& mob : mobs->spawnedMobs())
        if (mob->home == den && Combat::IsEnemy(mob->Owner())) all.push_back(mob);
    return all;
  }

 private:
  engine::Routine SpawnMonsters() {
    if (IsPlayerNear()) OpenOnce();
    for (;;) {
      co_await engine::Seconds(delay);
      if (!IsPlayerNear()) continue;
      OpenOnce();
      SpawnMonster();
    }
  }

  bool IsPlayerNear() const {
    const Player* player = FindPrey();
    return player && glm::distance(player->Feet(), Owner().Position()) <= WakeDistance;
  }

  /// Spawns all monsters of a new den at once.
  void OpenOnce() const {
    auto opened = OpenedDens();
    if (std::ranges::count(*opened, Owner().Position()) > 0) return;
    opened->push_back(Owner().Position());
    opened.Save();
    for (int i = 0; i < maxMonsters; ++i) SpawnMonster();
  }

  /// Returns the first kind that isn't among the living monsters, or else a random kind.
  std::shared_ptr<engine::Template> NextKind(const std::vector<Mob*>& living) const {
    for (const auto& kind : monsters)
      if (std::ranges::none_of(
              living, [&](const Mob* mob) { return mob->KindName() == kind->Prototype().Name(); }))
        return kind;
    return GetRandomItem(monsters);
  }

  void SpawnMonster() const {
    const vec3 den = Owner().Position();
    const auto living = MonstersOf(den);
    auto* mobs = MobsManager::get();
    if (!mobs || (maxMonsters >= 0 && std::ssize(living) >= maxMonsters)) return;
    const vec3 inFront = den + 1.5f * Owner().Forward() - 0.5f * engine::Up;
    const vec3 offset = Owner().Right() * engine::Random::Range(-0.8f, 0.8f);
    const auto position =
        Dunmarl::Standing::Nearest(inFront + offset, {.width = 0.8f, .height = 1.7f});
    if (Mob* mob =
            position ? mobs->Spawn({.kind = NextKind(living), .position = *position}) : nullptr)
      mob->home = den;
  }
};
REGISTER_COMPONENT(MonsterSource)

class MonsterSpawnerEvents : public Dunmarl::TemplateSpawnerVoxelEvents {
 public:
  DESCRIBE(MonsterSpawnerEvents, Dunmarl::TemplateSpawnerVoxelEvents)

  void OnBlockDestroy(const VoxelInfo& cell) override {
    for (Mob* mob : MonsterSource::MonstersOf(cell.Position())) mob->Vanish();
    auto opened = OpenedDens();
    std::erase(*opened, cell.Position());
    opened.Save();
    TemplateSpawnerVoxelEvents::OnBlockDestroy(cell);
  }
};
REGISTER_COMPONENT(MonsterSpawnerEvents)

}  // namespace
