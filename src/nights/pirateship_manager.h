// Days to build in, and hours in which pirates come over the water: the rule of a game that has
// this service in place of the SurvivalManager, and whose waves are made of ships.
#pragma once

#include "nights/survival_manager.h"

namespace Gameplay {

class PirateshipManager : public SurvivalManager {
 public:
  int firstShip = -1;  // the recipe of the one that waits before the shore of a new world
  float comeFrom = 0.5f, comeUntil = 0.92f;  // parts of a day
  DESCRIBE(PirateshipManager, SurvivalManager, firstShip, comeFrom, comeUntil)

  std::string PhaseTitle() const override;
  std::string PhaseName() const override;
  void BeginAtDayOne() override;
  void OnFrame() override;

 protected:
  GlobalSettings::TimeOfDay SurvivalTimeOfDay() const override;
  Hours PhaseHours(const SunController& sun) const override;
  std::string Warning() const override;
  void StartNight() override;
  void OnWaveBeaten() override;
  std::optional<engine::vec3> GetSpawnPosition(const engine::Template& monster) const override;

 private:
  bool IsTheirHour() const;
  void SetPeaceful(bool peaceful);
  std::string KindOfShip() const;
  float HitPointsOfShip() const;
  void MoorShip();

  struct Harbour {
    bool hasShip = false;     // or had one; else one comes
    float hitPoints = -1;     // that it has then; below 0: all
    int fights = -1;          // that were over when the last one began
    bool isPeaceful = false;  // they were beaten today
    DESCRIBE(Harbour, void, hasShip, hitPoints, fights, isPeaceful)
  };
  WorldRecord<Harbour> harbour_{"pirates.harbour"};
  double looksAgain_ = 0;
};

}  // namespace Gameplay
