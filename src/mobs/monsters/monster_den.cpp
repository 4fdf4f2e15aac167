// The one way in which monsters come into a peaceful world: the player puts down their den. They go
// with it.
#include "common/core/collections.h"
#include "mobs/monsters/enemy_mob.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/player.h"
#include "ports/on_cell.h"
#include "voxel/behaviours/template_spawner_voxel_events.h"
#include "voxel/core/standing.h"

using Dunmarl::VoxelInfo;
using engine::vec3;

namespace {

/// On the cell of a den. The chunk makes it anew with each mesh, so it keeps nothing: those that
/// came from here have their home here.
class MonsterSource : public engine::Component, public Dunmarl::OnCell {
 public:
  static constexpr float Wakes = 24;  // when the player is so near

  std::vector<std::shared_ptr<engine::Template>> monsters;  // in turn
  float delay = 5;                                          // seconds from one to the next
  int maxMonsters = 3;                                      // that live at a time
  DESCRIBE(MonsterSource, engine::Component, monsters, delay, maxMonsters)
  REQUIRED(monsters)

  void SetCell(const VoxelInfo& cell) override {
    Owner().SetAngles({0, cell.GetVoxelFinalRotationInDegrees(), 0});
  }
  void OnStart() override { StartRoutine(LetThemOut()); }

  static std::vector<Mob*> ThoseFrom(vec3 den) {
    std::vector<Mob*> all;
    if (auto* mobs = MobsManager::get())
      for (const auto& mob : mobs->spawnedMobs())
        if (mob->home == den && Combat::IsEnemy(mob->Owner())) all.push_back(mob);
    return all;
  }

 private:
  engine::Routine LetThemOut() {
    const vec3 den = Owner().Position();
    for (;;) {
      co_await engine::Seconds(delay);
      const Player* player = FindPrey();
      auto* mobs = MobsManager::get();
      if (!player || !mobs || glm::distance(player->Feet(), den) > Wakes) continue;
      const auto out = ThoseFrom(den);
      if (std::ssize(out) >= maxMonsters) continue;
      if (Mob* mob = LetOut(*mobs, NextOf(out))) mob->home = den;
    }
  }

  /// The first that isn't there yet.
  std::shared_ptr<engine::Template> NextOf(const std::vector<Mob*>& out) const {
    for (const auto& kind : monsters)
      if (std::ranges::none_of(
              out, [&](const Mob* mob) { return mob->KindName() == kind->Prototype().Name(); }))
        return kind;
    return GetRandomItem(monsters);
  }

  Mob* LetOut(MobsManager& mobs, const std::shared_ptr<engine::Template>& kind) const {
    const vec3 before = Owner().Position() + 1.5f * Owner().Forward() - 0.5f * engine::Up;
    const auto place = Dunmarl::Standing::Nearest(before, {.width = 0.8f, .height = 1.7f});
    return place ? mobs.Spawn({.kind = kind, .place = *place}) : nullptr;
  }
};
REGISTER_COMPONENT(MonsterSource)

class MonsterSpawnerEvents : public Dunmarl::TemplateSpawnerVoxelEvents {
 public:
  DESCRIBE(MonsterSpawnerEvents, Dunmarl::TemplateSpawnerVoxelEvents)

  void OnBlockDestroy(const VoxelInfo& cell) override {
    for (Mob* mob : MonsterSource::ThoseFrom(cell.Position())) mob->Vanish();
    TemplateSpawnerVoxelEvents::OnBlockDestroy(cell);
  }
};
REGISTER_COMPONENT(MonsterSpawnerEvents)

}  // namespace
