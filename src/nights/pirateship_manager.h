// Days to build in, and hours in which pirates come over the water: the rule of a game that has
// this service in place of the SurvivalManager, and whose waves are made of ships.
#pragma once

#include "nights/survival_manager.h"

namespace Gameplay {

class PirateshipManager : public SurvivalManager {
 public:
  DESCRIBE(PirateshipManager, SurvivalManager)

 protected:
  /// Out at sea, where the player doesn't look, and from where there is a way to him.
  std::optional<engine::vec3> GetSpawnPosition(const engine::Template& monster) const override;
};

}  // namespace Gameplay
