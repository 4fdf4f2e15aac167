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
  std::shared_ptr<engine::Template> bombTemplate;         // a Shell that falls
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
    constexpr float Ahead = 3;
    const vec3 place =
        Owner().Position() + Owner().Forward() * Ahead + engine::Up * relativeSpawnHeight;
    using namespace Dunmarl::Standing;
    if (At(place) != Matter::Air) return;  // he is below ground
    if (auto* bomb = Combat::Appear(*bombTemplate, place).Get<Shell>()) {
      bomb->victims = Combat::IsPlayer;
      bomb->Launch(place, vec3(0));
    }
  }

 private:
  float onFoot_ = 0;
};
REGISTER_COMPONENT(BombSpawner)
}  // namespace
