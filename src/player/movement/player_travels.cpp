/*
 * Compares the player's position between physics steps and turns the difference into walk, fall
 * and milestone reports. OnCreated restores the milestone index and takes the starting position;
 * OnPhysicsStep then drives everything else, with ReportMilestone as its last step.
 */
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
/// Distances from the world's start position, in units. The first time that the player reaches each
/// one is reported to the statistics.
constexpr std::array MovementDistanceTiers{10, 320, 1000};

Quests::Way KindOfTravel(const PlayerMovement& body) {
  using enum Quests::Way;
  // The order decides mixed cases: a rider under water counts as RIDING.
  if (body.IsMounted()) return RIDING;
  if (body.Underwater()) return SWIMMING;
  return body.isFlying() ? FLYING : WALKING;
}
}  // namespace

void PlayerTravels::OnCreated() {
  // The index is unsigned, so a negative stored value would become a huge one.
  currentMovementDistanceTier_ = std::max(0, engine::Store::GetInt(MovementDistanceTierKey));
  lastPosition_ = Owner().Position();
}

void PlayerTravels::OnPhysicsStep() {
  constexpr float MaxStep = 4;  // units in a physics step; a longer one is a teleport
  const vec3 position = Owner().Position();
  // The last position advances before the early returns below, so a drive isn't counted as one
  // long step afterwards.
  const float distance = glm::distance(std::exchange(lastPosition_, position), position);
  auto* body = Owner().Get<PlayerMovement>();
  // Vehicles report their distances themselves.
  if (!body || !body->Running() || body->IsParked()) return positionYGrounded_.reset();
  // A fall counts from its highest point: leaving the ground at 10, rising to 11.2 and landing at
  // 6 reports 5.
  if (!body->IsGrounded())
    positionYGrounded_ = std::max(positionYGrounded_.value_or(position.y), position.y);
  else if (auto from = std::exchange(positionYGrounded_, std::nullopt))
    Quests::get().OnFall(engine::RoundToInt(*from - position.y));
  if (distance <= 0 || distance >= MaxStep) return;
  Quests::get().OnPlayerWalk(position, distance, KindOfTravel(*body));
  ReportMilestone();
}

void PlayerTravels::ReportMilestone() {
  if (currentMovementDistanceTier_ >= MovementDistanceTiers.size() || !Engine::EngineInstance)
    return;
  int tier = MovementDistanceTiers[currentMovementDistanceTier_];
  vec3 offset = Owner().Position() - Engine::EngineInstance->startPlayerPosition;
  // Only horizontal distance counts. The first tier needs more than 10 units, compared as squares:
  // 100.
  if (offset.x * offset.x + offset.z * offset.z <= float(tier * tier)) return;
  if (Manager::Contains<StatsManager>()) Manager::Get<StatsManager>().PlayerMovement(tier);
  // Storing the advanced index keeps a tier from being reported again after a restart.
  engine::Store::Set(MovementDistanceTierKey, int(++currentMovementDistanceTier_));
}

}  // namespace Dunmarl
