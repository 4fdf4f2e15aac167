// The survival mode with two toy armies. In each world the player joins one of them, and the other
// attacks every night.
//
//   <ArmyManager east="Factions/sunrise" west="Factions/sunset" ...>
//     <waveConfigs> <monsterConfigs monsterTemplate="mobs/ShootingEnemy/ShootingEnemy"/>
//     </waveConfigs> ...
//   </ArmyManager>
#pragma once

#include "nights/survival_manager.h"
#include "ports/craftable.h"
#include "ports/factions.h"

namespace Gameplay {

/// One of the two armies that the player can join. Each is a file in the folder "Factions/".
struct Faction : engine::DataRecord {
  engine::vec3 playerPosition{0};  // the player's start, relative to the world's start position
  std::string craftableList;       // the folder of the recipes that only this faction has
  std::shared_ptr<engine::Template> vehicleController;  // the vehicle that the player starts in
  Uniform uniform;
  DESCRIBE(Faction, void, playerPosition, craftableList, vehicleController, uniform)
};

class ArmyManager : public SurvivalManager, public Factions {
 public:
  std::shared_ptr<Faction> east, west;
  std::vector<std::shared_ptr<engine::Template>> friendlySoldiersTemplates;
  bool isRecruitSoldierEnabled = true;  // townspeople whom the player befriends become soldiers
  int mostRecruits = 6;                 // the largest size of the player's squad
  bool fightAtNight = true;             // false puts the fights into daylight
  /// If set, the same wave starts again at every dusk and every dawn, and no night is counted.
  bool dayNightCycleLite = false;
  DESCRIBE(ArmyManager, SurvivalManager, east, west, friendlySoldiersTemplates,
           isRecruitSoldierEnabled, mostRecruits, fightAtNight, dayNightCycleLite)

  bool Joined() override { return !east || chosen(); }
  void SetFaction(Side side) override;
  std::string Recipes() override;
  const Uniform* UniformOf(bool enemies) override;
  bool Recruit(engine::Object& person) override;
  bool IsRecruitSoldierEnabled() override { return isRecruitSoldierEnabled; }

  /// Whether the squad can take another recruit. If not, a toast says so.
  bool HasRoomForRecruit() const;

  void OnFrame() override;

 protected:
  GlobalSettings::TimeOfDay SurvivalTimeOfDay() const override;
  PlayerDeath::Message KilledMessage() const override;
  void RestartAtDayOne() override;
  void StartNight() override;
  void StartDay() override;
  bool IsWaveBeaten() const override;
  void OnWaveBeaten() override;

 private:
  /// The player's side in the current world; null before the choice.
  const Faction* chosen() const;
  static void SetPlayerPosition(const Faction& faction);
  /// The recipe of the side's starting vehicle; null before a side is chosen.
  const Craftable* RecipeOfVehicle() const;
  void SpawnAndMountVehicle(float hitPoints);

  /// The state of the player's starting vehicle at dusk, which is restored when a lost night is
  /// retried.
  struct Garage {
    int night = -1;  // the night at whose dusk the vehicle's state was saved; -1 if none is saved
    float hitPoints = 0;  // the vehicle's health at dusk; 0 if the player had no vehicle
    DESCRIBE(Garage, void, night, hitPoints)
  };
  WorldRecord<Garage> garage_{"army.garage"};
  WorldRecord<bool> hasBegun_{
      "army.begun"};        // the player has been given the side's start and vehicle
  float pointsAtDusk_ = 0;  // the player's rank points when the fight began
};

/// Replaces its object by a friendly soldier as soon as it starts.
class Recruit : public engine::Component {
 public:
  DESCRIBE(Recruit, engine::Component)
  void OnStart() override;
};

}  // namespace Gameplay
