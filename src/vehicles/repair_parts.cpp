// Spare parts of destroyed enemy machines. They fly to the player and repair the vehicle that he
// drives.
//
//   <SpawnItemsOnDeath idToSpawn="1" howMuchToSpawn="3"/>      beside the Health of the machine
#include "combat/health.h"
#include "engine/core/clock.h"
#include "framework/scene/object_pool.h"
#include "player/player.h"
#include "vehicles/fixable.h"

using Common::Managers::Manager;
using engine::vec3;

namespace {

/// A spare part. It flies off in the direction that it faces, and then homes in on the player.
class ShootAndReturn : public ObjectPoolItem {
 public:
  float speed = 10;  // units a second
  DESCRIBE(ShootAndReturn, ObjectPoolItem, speed)

  void Init(int poolId) override {
    flightTime_ = 0;
    ObjectPoolItem::Init(poolId);
  }
  void OnFrame() override {
    constexpr float MIN_DISTANCE_TO_TARGET = 1, Homing = 0.1f;
    const Player* player = Player::get();
    if (!player) return End();
    const vec3 toPlayer = player->Owner().Position() - Owner().Position();
    const float seconds = engine::Clock::Delta(), step = speed * seconds;
    if (glm::length(toPlayer) < MIN_DISTANCE_TO_TARGET + step) {
      const engine::Object* seat = player->Carrier();
      if (const auto* vehicle = seat ? seat->GetInParents<Fixable>() : nullptr) vehicle->Fix(false);
      return End();
    }
    flightTime_ += seconds;
    Owner().SetRotation(glm::slerp(Owner().Rotation(), engine::LookRotation(toPlayer),
                                   engine::Clamp01(speed * Homing * flightTime_ * flightTime_)));
    Owner().SetPosition(Owner().Position() + Owner().Forward() * step);
  }

 private:
  float flightTime_ = 0;  // seconds
};
REGISTER_COMPONENT(ShootAndReturn)

/// Spawns pooled objects such as spare parts when the Health on its object reaches zero.
class SpawnItemsOnDeath : public ObjectPoolSpawnerBase {
 public:
  float spawnChance = 70;  // the chance in percent that anything is spawned
  DESCRIBE(SpawnItemsOnDeath, ObjectPoolSpawnerBase, spawnChance)

  void OnStart() override {
    if (auto* health = Owner().Get<Health>())
      health->onHpChangeAction.Add(*this, [this, health] {
        if (health->IsDead() && !std::exchange(isDone_, true)) Spawn();
      });
  }
  void Spawn() override {
    if (engine::Random::Range(0.0f, 100.0f) >= spawnChance ||
        !Manager::Contains<ObjectPoolManager>())
      return;
    for (int i = 0; i < howMuchToSpawn; ++i) {
      auto* item = Manager::Get<ObjectPoolManager>().GetObject(idToSpawn);
      if (!item) return;
      item->Owner().SetPosition(Owner().Position());
      item->Owner().SetRotation(
          engine::LookRotation(engine::Random::InsideUnitSphere() + engine::Up));
    }
  }

 private:
  bool isDone_ = false;
};
REGISTER_COMPONENT(SpawnItemsOnDeath)

}  // namespace
