// The rules of all rhythm games. Knows neither music nor screen: whoever plays it tells how many
// beats were heard.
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

/// One digit a beat: 0 is silent, 1 to 9 are to be hit.
struct Sequence {
  std::string beatsSchema = "00000000";
  DESCRIBE(Sequence, void, beatsSchema)
  int operator[](std::size_t beat) const;
  int size() const { return static_cast<int>(beatsSchema.size()); }
  int Hits() const;
};

struct SequencesList {
  int progressToFinish = 1;  // a hit is one, and so is a sequence without a mistake
  float tempo = 1;           // beats a second
  std::shared_ptr<engine::Sound> musicClip;
  std::vector<Sequence> list;
  DESCRIBE(SequencesList, void, progressToFinish, tempo, musicClip, list)
  REQUIRED(musicClip, list)
};

class RhythmGame {
 public:
  enum class TapEffect { TAP_CORRECT, TAP_INCORRECT, TAP_NO_EFFECT };
  enum class Stage { Plays, Won, Lost };
  // Places on the lane: markers come at 1 and are to be hit here
  static constexpr float PERFECT_TAP_ANCHOR = 0.14f, CORRECT_TAP_TOLERANCE = 0.04f,
                         WRONG_TAP_TOLERANCE = 0.5f, SHOOT_ZONE = 0.22f, FALL = 0.1f;
  static constexpr double TAP_CD = 0.2;  // seconds after a tap in which no other one counts

  struct Blob {
    int beatType;
    double beat;  // on which it came
    float position = 1;
  };

  /// The easiest first; both must outlive the game.
  RhythmGame(const std::vector<SequencesList>& difficulties, int lives);

  std::vector<RhythmReactor*> reactors;

  /// Since the beginning. Never fewer than before.
  void Pass(double beats);
  TapEffect TryToTap(double seconds);

  Stage stage() const { return stage_; }
  int hp() const { return hp_; }
  int currentDifficulty() const { return currentDifficulty_; }
  const SequencesList& difficulty() const { return difficulties_[currentDifficulty_]; }
  /// Nothing is to be hit yet: the music is new.
  bool getsReady() const { return currentSequence_ == nullptr; }
  float levelProgress() const { return levelProgress_; }
  const std::deque<Blob>& blobs() const { return blobs_; }
  /// The first one is right to be hit, and he who learns it has all the time for it: the music
  /// waits.
  bool WaitsForTap() const;

 private:
  void StartCurrentDifficulty();
  void NextSequence();
  void OnBeat();
  void Move(double beats);
  void LoseLife();
  template <class Call>
  void Tell(Call call) {
    for (RhythmReactor* reactor : reactors) call(*reactor);
  }

  const std::vector<SequencesList>& difficulties_;
  Stage stage_ = Stage::Plays;
  int hp_, currentDifficulty_ = 0;
  const Sequence* currentSequence_ = nullptr;
  int previous_ = -1;  // of the list
  int beatsAnnounced_ = 0, nextBeatIndex_ = 0, correctBitsInSequenceCounter_ = 0;
  float levelProgress_ = 0;
  bool tutorial_ = false;
  double tapCooldownEndTime_ = 0;
  std::deque<Blob> blobs_;  // the oldest first
};
