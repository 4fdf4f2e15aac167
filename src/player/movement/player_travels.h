#pragma once

#include <optional>

#include "engine/core/object.h"

namespace Dunmarl {

/// On the player's object: tells quests and statistics how far he goes, and how deep he falls.
class PlayerTravels : public engine::Component {
 public:
  DESCRIBE(PlayerTravels, engine::Component)

  void OnCreated() override;
  void OnPhysicsStep() override;

 private:
  void ReportMilestone();

  engine::vec3 lastPosition_{0};
  std::optional<float> positionYGrounded_;  // the highest since the feet left the ground
  std::size_t currentMovementDistanceTier_ = 0;
};

}  // namespace Dunmarl
