#pragma once

#include <deque>
#include <optional>

#include "common/scene/lens.h"
#include "engine/animation/animator.h"
#include "engine/canvas/area.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/core/template.h"
#include "framework/states/pellmor_ui_state.h"
#include "minigames/rhythm/rhythm_controller.h"
#include "minigames/rhythm/rhythm_game.h"
#include "mobs/pets/tame_panel.h"
#include "screens/widgets/simple_repeat_button.h"

namespace States {

class RhythmicMinigameStateConnector : public UIConnector {
 public:
  engine::Ref<GameUI::SimpleRepeatButton> tapButton;  // covers the screen; Space presses it, too
  engine::Ref<engine::Button> returnButton;
  /// `lane` holds the beat markers, `helpInfoPanel` shows while the tutorial waits for a tap, and
  /// `hpParent` has one child for each life.
  engine::Ref<engine::Object> lane, helpInfoPanel, hpParent;
  engine::Ref<engine::Area> circleBorder;
  engine::Ref<engine::Image> circle, levelProgress;
  engine::Ref<engine::Text> getReadyText;
  /// The loudspeaker's animator; gets the trigger "Bump" whenever a beat marker spawns.
  engine::Ref<engine::Animator> speaker;
  /// The template of a beat marker; it has an Area and an Animator.
  std::shared_ptr<engine::Template> bitTemplate;
  std::vector<engine::Color> bitColors;        // the markers' colours, by beat type
  engine::Ref<TamePanelController> tamePanel;  // optional; shows a dance partner's trust
  DESCRIBE(RhythmicMinigameStateConnector, UIConnector, tapButton, returnButton, lane,
           helpInfoPanel, hpParent, circleBorder, circle, levelProgress, getReadyText, speaker,
           bitTemplate, bitColors, tamePanel)
  REQUIRED(tapButton, returnButton, lane, helpInfoPanel, hpParent, circleBorder, circle,
           levelProgress, getReadyText, speaker, bitTemplate, bitColors)
};

/// The screen of every rhythm game. Its start parameter holds the RhythmScene. The world is paused
/// while it is open.
class RhythmicMinigameState : public PellmorUIState<RhythmicMinigameStateConnector>,
                              public RhythmReactor {
 public:
  std::vector<SequencesList> sequencesPerDifficulty;
  DESCRIBE(RhythmicMinigameState, PellmorUIState<RhythmicMinigameStateConnector>,
           sequencesPerDifficulty)
  REQUIRED(sequencesPerDifficulty)

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }
  World world() const override { return {.drawn = true}; }

  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void FinishState() override;
  void OnReturn();

  const RhythmGame* game() const { return game_ ? &*game_ : nullptr; }

 private:
  void OnSpawnBlob(int beatType) override;
  void OnCorrectHit(int beatType) override;
  void OnIncorrectHit(int) override { RemoveFirstBlob(false); }
  void OnBlobFall(int) override { RemoveFirstBlob(false); }
  void OnBeat(int beatIndex) override;
  void SetTempo(float speed) override;
  void OnSuccessScene() override { End("dance.success", "Success!"); }
  void OnFailureScene() override { End("dance.failure", "Failed!"); }

  void End(const char* key, const char* english);
  void SetMessage(const char* key, const char* english);
  void ShowBlobs();
  void RemoveFirstBlob(bool correct);
  void DoFOVBump();

  std::shared_ptr<RhythmScene> graphicScene_;
  std::optional<RhythmController> rhythmController_;
  std::optional<RhythmGame> game_;
  /// The on-screen marker of each Blob in `game_`, oldest first.
  std::deque<engine::Ref<engine::Area>> markers_;
  double returnsAt_ = 0;  // the Clock::UnscaledTime at which the screen closes; 0 during the song
  /// The Clock::UnscaledTime of the last hit or miss, of the last camera zoom pulse, and of the
  /// last beat.
  double judgedAt_ = 0, fovBumpedAt_ = 0, beatAt_ = 0;
  bool held_ = false;
  Lens::Change lens_;
};

}  // namespace States
