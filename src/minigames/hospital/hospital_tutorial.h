#pragma once

#include <optional>
#include <string>
#include <vector>

#include "guides/generic_tutorial.h"

/// Guides a new player through the phases, one after the other. Every hint can be ignored, and its
/// phase is then done too. The cure screen shows the hints of its two phases itself. This component
/// needs a HospitalManager and a GenericTutorial on the same object.
class HospitalTutorial : public engine::Component {
 public:
  /// The store key that is 1 once the tutorial is over.
  static constexpr auto TUTORIAL_FINISHED = "hospital.manager.tutorial.finished";
  enum class Phase { MeetPatient, FirstCure, OpenMenu, Equipment, Superstar };
  struct TutorialConfig {
    /// The key of the saved value that is 1 once this tutorial phase is done.
    std::string TUTORIAL_STEP;
    DESCRIBE(TutorialConfig, void, TUTORIAL_STEP)
  };
  /// One for each Phase, in order; a phase without one is skipped.
  std::vector<TutorialConfig> tutorialConfig;
  DESCRIBE(HospitalTutorial, engine::Component, tutorialConfig)

  bool tutorialFinished() const;
  /// True if the player hasn't been through this phase of the hospital tutorial, and the tutorial
  /// isn't finished.
  bool IsDue(Phase phase) const;
  /// True once the hospital tutorial's phases up to OpenMenu are done. Until then no superstar (a
  /// rare patient with a bonus) appears, and a cure can't fail.
  bool IsFirstTutorialPhaseCompleted() const;
  /// Records a cure: it completes the phases up to FirstCure, and curing a superstar finishes the
  /// whole tutorial.
  void TryToFinishTutorial(bool superstar);

  void OnStart() override;
  void OnFrame() override;

 private:
  void SetCompleted(Phase phase, bool completed = true);
  /// Shows the hints `steps` for a tutorial phase. The phase counts as done when they end, however
  /// they end.
  void Show(Phase phase, std::vector<GenericTutorial::TutorialStep> steps);
  void MeetPatient();
  void ShowButton();
  void ShowEquipment();

  std::optional<Phase> shownPhase_;
  float secondsInPlay_ = 0;  // seconds since the gameplay screen last became the top screen
  double hintBegan_ = 0;  // when the current hint began, in real seconds since the program started
  bool hintBeganInPlay_ = false;
};
