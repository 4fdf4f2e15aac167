// Days to build in, and hours in which pirates come over the water: the rule of a game that has
// this service in place of the SurvivalManager, and whose waves are made of ships.
#pragma once

#include "nights/survival_manager.h"

namespace Gameplay {

class PirateshipManager : public SurvivalManager {
 public:
  int firstShip = -1;  // the recipe of the one that waits before the shore of a new world
  DESCRIBE(PirateshipManager, SurvivalManager, firstShip)

  void OnFrame() override;

 protected:
  /// Out at sea, with a way to the player: where he doesn't look, or else in a bank of fog.
  std::optional<engine::vec3> GetSpawnPosition(const engine::Template& monster) const override;

 private:
  void MoorShip();

  struct Harbour {
    bool hasShip = false;  // or had one
    DESCRIBE(Harbour, void, hasShip)
  };
  WorldRecord<Harbour> harbour_{"pirates.harbour"};
  double looksAgain_ = 0;
};

}  // namespace Gameplay
