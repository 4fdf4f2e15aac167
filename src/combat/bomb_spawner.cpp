#include "combat/projectile.h"
#include "engine/core/clock.h"
#include "player/player.h"
#include "ports/survival.h"

namespace {
using engine::vec3;

/// Drops bombs on a player who stays on foot for too long at night, until he enters a vehicle. A
/// roof protects him, and so does moving on.
class BombSpawner : public engine::Component {
 public:
  std::shared_ptr<engine::Template> bombTemplate;         // has a Shell
  float timeToStartSpawning = 20, timeBetweenSpawns = 5;  // seconds
  float relativeSpawnHeight = 20;
  DESCRIBE(BombSpawner, engine::Component, bombTemplate, timeToStartSpawning, timeBetweenSpawns,
           relativeSpawnHeight)
  REQUIRED(bombTemplate)

  void OnFrame() override {
    const Player* player = Player::get();
    if (!player || player->IsInVehicle() || !Survival::get().nightActivated()) onFoot_ = 0;
    onFoot_ += engine::Clock::Delta();
    if (onFoot_ <= timeToStartSpawning) return;
    onFoot_ -= timeBetweenSpawns;
    constexpr float Ahead = 3;  // units in front of this object at which the bomb appears
    const vec3 position =
        Owner().Position() + Owner().Forward() * Ahead + engine::Up * relativeSpawnHeight;
    using namespace Dunmarl::Standing;
    if (At(position) != Matter::Air) return;  // the player is underground
    if (auto* bomb = Combat::Spawn(*bombTemplate, position).Get<Shell>()) {
      bomb->victims = Combat::IsPlayer;
      bomb->Launch(position, vec3(0));
    }
  }

 private:
  float onFoot_ = 0;  // seconds that the player has been on foot tonight
};
REGISTER_COMPONENT(BombSpawner)
}  // namespace
