// What is seen and heard of a rhythm game: a stage, a gallery, two who dance. Beat types are the
// digits of its sequences, from 1 on.
#pragma once

#include "framework/states/state.h"
#include "framework/stats/stats_manager.h"

class RhythmReactor {
 public:
  virtual ~RhythmReactor() = default;

  virtual void OnSpawnBlob(int /*beatType*/) {}
  /// It can soon be hit.
  virtual void OnBlobInShootZone(int /*beatType*/) {}
  virtual void OnCorrectHit(int /*beatType*/) {}
  virtual void OnIncorrectHit(int /*beatType*/) {}
  /// Nobody hit it.
  virtual void OnBlobFall(int /*beatType*/) {}
  /// All of a sequence were hit.
  virtual void OnCorrectSequence() {}
  virtual void OnBeat(int /*beatIndex*/) {}
  /// How fast the motions of one beat go.
  virtual void SetTempo(float /*speed*/) {}
  virtual void OnSuccessScene() {}
  virtual void OnFailureScene() {}
};

/// The scene of a game that begins. It gives back all that it borrowed when it ends.
struct RhythmScene : RhythmReactor {
  using GameType = Common::Managers::StatsManager::MinigameType;
  virtual GameType GetGameType() const = 0;
  virtual void Update() {}
  /// What the scene is about is still there.
  virtual bool CanGoOn() const { return true; }
};

namespace States {
struct RhythmicMinigameStateStartParameter : StartParameter {
  std::shared_ptr<RhythmScene> graphicScene;
};
}  // namespace States
