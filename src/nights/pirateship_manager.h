// The survival mode at sea. It replaces the SurvivalManager in an edition whose waves are ships:
// they raid during fixed hours of the day, and spawn on the water.
#pragma once

#include "nights/own_vehicle.h"
#include "nights/survival_manager.h"

namespace Gameplay {

class PirateshipManager : public SurvivalManager {
 public:
  int firstShip = -1;  // the craftable id of the ship that is moored for a new player; -1 for none
  float comeFrom = 0.5f, comeUntil = 0.92f;  // the times of day (0..1) between which pirates raid
  DESCRIBE(PirateshipManager, SurvivalManager, firstShip, comeFrom, comeUntil)

  std::string PhaseTitle() const override;
  std::string PhaseName() const override;
  void RestartAtDayOne() override;
  void OnFrame() override;

 protected:
  GlobalSettings::TimeOfDay SurvivalTimeOfDay() const override;
  Hours PhaseHours(const SunController& sun) const override;
  std::string Warning() const override;
  PlayerDeath::Message KilledMessage() const override;
  void OnGotUp() override;
  void StartNight() override;
  /// Lets the pirates sail home. A badly damaged ship sinks instead, so that the player gets the
  /// cargo that he fought for.
  void DismissEnemies() override;
  void OnWaveBeaten() override;
  std::optional<engine::vec3> GetSpawnPosition(const engine::Template& monster) const override;

 private:
  bool IsRaidTime() const;
  void SetPeaceful(bool peaceful);
  OwnVehicle Ship() const;
  void MoorShipIfDue();
  void BringShipBack();

  struct Harbour {
    bool hasShip = false;  // false while a ship is to be moored; it stays true if the ship sinks
    /// The hit points of the player's ship when the last pirate raid began; 0 if the ship had sunk,
    /// -1 before any raid.
    float hitPoints = -1;
    /// The number of nights survived when the last pirate raid began; -1 before any raid.
    int fights = -1;
    bool isPeaceful = false;  // today's pirate raid has been beaten
    DESCRIBE(Harbour, void, hasShip, hitPoints, fights, isPeaceful)
  };
  WorldRecord<Harbour> harbour_{"pirates.harbour"};
  double nextMooringTime_ = 0;
};

}  // namespace Gameplay
