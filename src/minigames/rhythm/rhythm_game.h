// The rules of all rhythm games, without music or graphics. The caller passes in the number of
// beats played so far.
//
//   RhythmGame game(difficulties, 5);
//   game.reactors = {&scene, &view};
//   game.Pass(controller.CalculateBeatsPassed());   // in each frame
//   if (tapped) game.TryToTap(seconds);
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "engine/sound/sound.h"
#include "minigames/rhythm/rhythm_reactor.h"

/// A rhythm pattern with one digit for each beat: 0 is a rest, and 1 to 9 spawn a marker to tap.
/// The digit is the marker's beat type, which picks a dance move and a sound.
struct Sequence {
  std::string beatsSchema = "00000000";
  DESCRIBE(Sequence, void, beatsSchema)
  int operator[](std::size_t beat) const;
  int size() const { return static_cast<int>(beatsSchema.size()); }
  int Hits() const;
};

struct SequencesList {
  /// The points that complete this difficulty: 1 per hit, and 1 per flawless sequence.
  int progressToFinish = 1;
  float tempo = 1;  // beats a second
  std::shared_ptr<engine::Sound> musicClip;
  std::vector<Sequence> list;
  DESCRIBE(SequencesList, void, progressToFinish, tempo, musicClip, list)
  REQUIRED(musicClip, list)
};

class RhythmGame {
 public:
  enum class TapEffect { TAP_CORRECT, TAP_INCORRECT, TAP_NO_EFFECT };
  enum class Stage { Plays, Won, Lost };
  // Positions and distances on the lane. A marker spawns at 1 and moves towards 0; it should be hit
  // at PERFECT_TAP_ANCHOR.
  static constexpr float PERFECT_TAP_ANCHOR = 0.14f, CORRECT_TAP_TOLERANCE = 0.04f,
                         WRONG_TAP_TOLERANCE = 0.5f, SHOOT_ZONE = 0.22f, FALL = 0.1f;
  static constexpr double TAP_CD = 0.2;  // the cooldown between two taps, in seconds

  struct Blob {
    int beatType;
    double beat;  // the number of the music's beat on which this marker spawned
    float position = 1;
  };

  /// Starts a game that runs through `difficulties`, the easiest first. The list must outlive the
  /// game.
  RhythmGame(const std::vector<SequencesList>& difficulties, int lives);

  std::vector<RhythmReactor*> reactors;

  /// Advances the rhythm game to `beats`, the total number of beats played, which must not
  /// decrease.
  void Pass(double beats);
  TapEffect TryToTap(double seconds);

  Stage stage() const { return stage_; }
  int hp() const { return hp_; }
  int currentDifficulty() const { return currentDifficulty_; }
  const SequencesList& difficulty() const { return difficulties_[currentDifficulty_]; }
  /// True during the silent beats with which each difficulty starts.
  bool getsReady() const { return currentSequence_ == nullptr; }
  float levelProgress() const { return levelProgress_; }
  const std::deque<Blob>& blobs() const { return blobs_; }
  /// True while the tutorial has stopped the oldest marker at the hit position until the player
  /// taps. The caller should pause the music meanwhile.
  bool WaitsForTap() const;

 private:
  void StartCurrentDifficulty();
  void NextSequence();
  void OnBeat();
  void Move(double beats);
  void LoseLife();
  template <class Call>
  void Notify(Call call) {
    for (RhythmReactor* reactor : reactors) call(*reactor);
  }

  const std::vector<SequencesList>& difficulties_;
  Stage stage_ = Stage::Plays;
  int hp_, currentDifficulty_ = 0;
  const Sequence* currentSequence_ = nullptr;
  /// The index of the latest sequence in the difficulty's list; -1 before the first.
  int previous_ = -1;
  int beatsAnnounced_ = 0, nextBeatIndex_ = 0, correctBitsInSequenceCounter_ = 0;
  float levelProgress_ = 0;
  bool tutorial_ = false;
  double tapCooldownEndTime_ = 0;
  std::deque<Blob> blobs_;  // the markers to tap that are moving along the lane, oldest first
};
