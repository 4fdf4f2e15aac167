#include "player/movement/player_travels.h"

#include "engine/store/store.h"
#include "framework/stats/stats_manager.h"
#include "player/movement/player_movement.h"
#include "ports/quests.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(PlayerTravels)

using Common::Managers::Manager, Common::Managers::StatsManager;
using engine::vec3;

namespace {
constexpr const char* MovementDistanceTierKey = "MovementDistanceTierKey";
/// From the world's start; each is reported once ever.
constexpr std::array MovementDistanceTiers{10, 320, 1000};

Quests::Way WayOf(const PlayerMovement& body) {
  using enum Quests::Way;
  if (body.IsMounted()) return RIDING;
  if (body.Underwater()) return SWIMMING;
  return body.isFlying() ? FLYING : WALKING;
}
}  // namespace

void PlayerTravels::OnCreated() {
  currentMovementDistanceTier_ = std::max(0, engine::Store::GetInt(MovementDistanceTierKey));
  lastPosition_ = Owner().Position();
}

void PlayerTravels::OnPhysicsStep() {
  constexpr float Farthest = 4;  // in one step; what is farther was no way
  const vec3 position = Owner().Position();
  const float distance = glm::distance(std::exchange(lastPosition_, position), position);
  auto* body = Owner().Get<PlayerMovement>();
  // A vehicle tells its own way.
  if (!body || !body->Running() || body->IsParked()) return positionYGrounded_.reset();
  if (!body->IsGrounded())
    positionYGrounded_ = std::max(positionYGrounded_.value_or(position.y), position.y);
  else if (auto from = std::exchange(positionYGrounded_, std::nullopt))
    Quests::get().OnFall(engine::RoundToInt(*from - position.y));
  if (distance <= 0 || distance >= Farthest) return;
  Quests::get().OnPlayerWalk(position, distance, WayOf(*body));
  ReportMilestone();
}

void PlayerTravels::ReportMilestone() {
  if (currentMovementDistanceTier_ >= MovementDistanceTiers.size() || !Engine::EngineInstance)
    return;
  int tier = MovementDistanceTiers[currentMovementDistanceTier_];
  vec3 way = Owner().Position() - Engine::EngineInstance->startPlayerPosition;
  if (way.x * way.x + way.z * way.z <= float(tier * tier)) return;
  if (Manager::Contains<StatsManager>()) Manager::Get<StatsManager>().PlayerMovement(tier);
  engine::Store::Set(MovementDistanceTierKey, int(++currentMovementDistanceTier_));
}

}  // namespace Dunmarl
