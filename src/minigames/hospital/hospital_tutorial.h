#pragma once

#include <optional>
#include <string>
#include <vector>

#include "guides/generic_tutorial.h"

/// Guides a new doctor: it spawns the first patient and, once the player has enough coins, points
/// at the next piece of equipment. Every hint can be ignored. The cure screen shows the hints of
/// its two phases itself. This component goes beside the HospitalManager and a GenericTutorial.
class HospitalTutorial : public engine::Component {
 public:
  static constexpr auto TUTORIAL_FINISHED = "hospital.manager.tutorial.finished";  // a store key
  enum class Phase { MeetPatient, FirstCure, OpenMenu, BuyEquipment, Superstar };
  struct TutorialConfig {
    std::string TUTORIAL_STEP;  // the store key that is 1 once the phase is done
    DESCRIBE(TutorialConfig, void, TUTORIAL_STEP)
  };
  std::vector<TutorialConfig> tutorialConfig;  // in the order of Phase; one that is missing is done
  DESCRIBE(HospitalTutorial, engine::Component, tutorialConfig)

  bool tutorialFinished() const;
  /// True if the player hasn't been through this phase, and the tutorial isn't finished.
  bool IsDue(Phase phase) const;
  /// True after the first cure. Until then there are no superstars, and a cure can't fail.
  bool IsFirstTutorialPhaseCompleted() const { return !IsDue(Phase::FirstCure); }
  /// Called after every cure. Curing a superstar finishes the tutorial.
  void TryToFinishTutorial(bool superstar);

  void OnStart() override;
  void OnFrame() override;

 private:
  void SetCompleted(Phase phase, bool completed = true);
  /// Highlights an element, and completes the phase. Does nothing if the element is null.
  void Show(Phase phase, engine::Object* element, GenericTutorial::Shape shape, std::string key,
            std::string words);
  void MeetPatient();
  void ShowButton();
  void ShowEquipment();

  float secondsInPlay_ = 0;  // since the play screen came to the top
  double hintBegan_ = 0;     // real seconds since the program started
  bool hintBeganInPlay_ = false;
};
