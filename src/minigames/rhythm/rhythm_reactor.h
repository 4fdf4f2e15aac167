// The callbacks through which a rhythm game drives its graphics and sounds. A blob is a marker on
// the lane, and its beat type is its digit in the sequence, from 1 to 9.
#pragma once

#include "framework/states/state.h"
#include "framework/stats/stats_manager.h"

class TamePanelController;

class RhythmReactor {
 public:
  virtual ~RhythmReactor() = default;

  virtual void OnSpawnBlob(int /*beatType*/) {}
  /// Called when a beat's marker nears the ring in which the player must tap it.
  virtual void OnBlobInShootZone(int /*beatType*/) {}
  virtual void OnCorrectHit(int /*beatType*/) {}
  virtual void OnIncorrectHit(int /*beatType*/) {}
  /// Called when a beat's marker has passed the target ring without a tap.
  virtual void OnBlobFall(int /*beatType*/) {}
  /// Called when the player has hit every beat marker of a sequence.
  virtual void OnCorrectSequence() {}
  virtual void OnBeat(int /*beatIndex*/) {}
  /// Called when a difficulty starts, with the playback speed for the scene's animators.
  virtual void SetTempo(float /*speed*/) {}
  virtual void OnSuccessScene() {}
  virtual void OnFailureScene() {}
};

/// The 3D side of one rhythm game: a dance, a show or the duck gallery. Its destructor restores
/// whatever it changed in the world.
struct RhythmScene : RhythmReactor {
  using GameType = Common::Managers::StatsManager::MinigameType;
  virtual GameType GetGameType() const = 0;
  virtual void Update() {}
  /// Shows the dance partner's trust in the player on the taming panel. Returns false if the scene
  /// has no partner who can be tamed.
  virtual bool UpdateTamePanel(TamePanelController&) const { return false; }
  /// False once the player's partner, the stage or the player is gone. The rhythm game's screen
  /// then closes.
  virtual bool CanGoOn() const { return true; }
};

namespace States {
struct RhythmicMinigameStateStartParameter : StartParameter {
  std::shared_ptr<RhythmScene> graphicScene;
};
}  // namespace States
