// A game of two toy armies. The player joins one of them in each world; the other one comes each
// night, wave by wave.
//
//   <ArmyManager east="factions/sunrise" west="factions/sunset" ...>
//     <waveConfigs> <monsterConfigs monsterTemplate="mobs/ShootingEnemy/ShootingEnemy"/>
//     </waveConfigs> ...
//   </ArmyManager>
#pragma once

#include "nights/survival_manager.h"
#include "ports/craftable.h"
#include "ports/factions.h"

namespace Gameplay {

/// A side that one can be on: a file of its own.
struct Faction : engine::DataRecord {
  engine::vec3 playerPosition{0};  // where its player begins, from where the world begins
  std::string craftableList;       // the folder of its recipes
  std::shared_ptr<engine::Template> vehicleController;  // what he has from the beginning
  Uniform uniform;
  DESCRIBE(Faction, void, playerPosition, craftableList, vehicleController, uniform)
};

class ArmyManager : public SurvivalManager, public Factions {
 public:
  std::shared_ptr<Faction> east, west;
  std::vector<std::shared_ptr<engine::Template>> friendlySoldiersTemplates;
  bool isRecruitSoldierEnabled = true;  // people who trust the player join his army
  int mostRecruits = 6;                 // at a time
  bool fightAtNight = true;
  /// Enemies come by day and by night, always the same wave.
  bool dayNightCycleLite = false;
  DESCRIBE(ArmyManager, SurvivalManager, east, west, friendlySoldiersTemplates,
           isRecruitSoldierEnabled, mostRecruits, fightAtNight, dayNightCycleLite)

  // Factions
  bool Joined() override { return !east || chosen(); }
  void SetFaction(Side side) override;
  std::string Recipes() override;
  const Uniform* UniformOf(bool enemies) override;
  bool Recruit(engine::Object& person) override;
  bool IsRecruitSoldierEnabled() override { return isRecruitSoldierEnabled; }

  /// The player can lead one more; else he is told so.
  bool HasRoomForRecruit() const;

  void OnFrame() override;

 protected:
  GlobalSettings::TimeOfDay SurvivalTimeOfDay() const override;
  void BeginAtDayOne() override;
  void StartNight() override;
  void StartDay() override;
  bool IsWaveBeaten() const override;
  void OnWaveBeaten() override;

 private:
  /// None until he has joined one.
  const Faction* chosen() const;
  static void SetPlayerPosition(const Faction& faction);
  /// That his side gives him; none before he has one.
  const Craftable* RecipeOfVehicle() const;
  bool HasVehicle() const;
  void SpawnAndMountVehicle();

  /// What he had when that night began, and has again if he fights it once more.
  struct Garage {
    int night = -1;
    bool hadVehicle = false;
    DESCRIBE(Garage, void, night, hadVehicle)
  };
  WorldRecord<Garage> garage_{"army.garage"};
  WorldRecord<bool> hasBegun_{"army.begun"};  // this world, for a player of a side
};

/// Turns into a soldier of the player's, who takes the place of its object.
class Recruit : public engine::Component {
 public:
  DESCRIBE(Recruit, engine::Component)
  void OnStart() override;
};

}  // namespace Gameplay
