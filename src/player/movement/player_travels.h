#pragma once

#include <optional>

#include "engine/core/object.h"

namespace Dunmarl {

/// Reports the distances that the player travels and falls to quests and statistics.
class PlayerTravels : public engine::Component {
 public:
  DESCRIBE(PlayerTravels, engine::Component)

  void OnCreated() override;
  void OnPhysicsStep() override;

 private:
  void ReportMilestone();

  engine::vec3 lastPosition_{0};
  std::optional<float> positionYGrounded_;  // the greatest height since the player left the ground
  std::size_t currentMovementDistanceTier_ = 0;
};

}  // namespace Dunmarl
