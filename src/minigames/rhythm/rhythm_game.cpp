/*
 * Turns a growing beat count into markers, judges taps on them and tracks lives and progress. Pass
 * announces each whole beat once, and OnBeat spawns markers, drops missed ones and moves on to the
 * next sequence. Move recomputes the positions that TryToTap and the fall check then judge.
 * Results reach the reactors as callbacks, in the order of the reactor list.
 */
#include "minigames/rhythm/rhythm_game.h"

#include <algorithm>
#include <cmath>

#include "engine/core/math.h"

namespace {
constexpr int SilentBeats = 8;
}

// Characters other than 1 to 9 count as rests. The index isn't checked, so it must lie within the
// pattern.
int Sequence::operator[](std::size_t beat) const {
  const char digit = beatsSchema[beat];
  return digit >= '1' && digit <= '9' ? digit - '0' : 0;
}
int Sequence::Hits() const {
  int hits = 0;
  for (std::size_t beat = 0; beat < beatsSchema.size(); ++beat) hits += (*this)[beat] > 0;
  return hits;
}

RhythmGame::RhythmGame(const std::vector<SequencesList>& difficulties, int lives)
    : difficulties_(difficulties), hp_(lives) {}

// Lives carry over from the previous difficulty; only the progress and the choice of sequence
// start afresh.
void RhythmGame::StartCurrentDifficulty() {
  currentSequence_ = nullptr;
  levelProgress_ = 0;
  previous_ = -1;
  Notify([this](RhythmReactor& reactor) { reactor.SetTempo(difficulty().tempo / 2); });
}

void RhythmGame::Pass(double beats) {
  if (beatsAnnounced_ == 0) StartCurrentDifficulty();
  // A late frame catches up beat by beat. If beat 3 was the last one announced and 5.5 comes in,
  // beats 4 and 5 are each handled at their exact positions before the markers move to 5.5.
  while (stage_ == Stage::Plays && beats > beatsAnnounced_) {
    Move(beatsAnnounced_);
    ++beatsAnnounced_;
    OnBeat();
  }
  if (stage_ == Stage::Plays) Move(beats);
}

void RhythmGame::OnBeat() {
  if (currentSequence_ && nextBeatIndex_ < currentSequence_->size())
    if (const int beatType = (*currentSequence_)[std::size_t(nextBeatIndex_)]) {
      // Pass has already advanced the counter, so one less is the beat being announced.
      blobs_.push_back({beatType, double(beatsAnnounced_ - 1)});
      Notify([=](RhythmReactor& reactor) { reactor.OnSpawnBlob(beatType); });
    }
  // Falls are checked only on whole beats, one marker at a time. In an eight-beat sequence a
  // marker is at 0.14 after eight beats and at about 0.03 after nine, so it falls on the ninth.
  if (!tutorial_ && !blobs_.empty() && blobs_.front().position <= FALL) {
    const int beatType = blobs_.front().beatType;
    blobs_.pop_front();
    Notify([=](RhythmReactor& reactor) { reactor.OnBlobFall(beatType); });
    LoseLife();
    if (stage_ != Stage::Plays) return;
  }
  Notify([this](RhythmReactor& reactor) { reactor.OnBeat(nextBeatIndex_); });
  // A marker needs as many beats to reach the ring as its sequence has. So the last marker arrives
  // after twice the sequence's length, and only then the next sequence begins.
  if (++nextBeatIndex_ >= (currentSequence_ ? 2 * currentSequence_->size() : SilentBeats))
    NextSequence();
}

void RhythmGame::NextSequence() {
  nextBeatIndex_ = correctBitsInSequenceCounter_ = 0;
  tutorial_ = levelProgress_ == 0 && currentDifficulty_ == 0;
  if (levelProgress_ >= float(difficulty().progressToFinish)) {
    if (std::size_t(currentDifficulty_) + 1 < difficulties_.size()) {
      ++currentDifficulty_;
      return StartCurrentDifficulty();
    }
    stage_ = Stage::Won;
    return Notify([](RhythmReactor& reactor) { reactor.OnSuccessScene(); });
  }
  const auto& list = difficulty().list;
  const int count = static_cast<int>(list.size());
  int next = engine::Random::Range(0, count);
  // Takes the following entry instead of a repeat, wrapping at the end: with three sequences, a
  // second 2 becomes 0.
  if (count > 1 && next == previous_) next = (next + 1) % count;
  previous_ = next;
  currentSequence_ = &list[std::size_t(next)];
}

void RhythmGame::Move(double beats) {
  const double length = currentSequence_ ? currentSequence_->size() : SilentBeats;
  for (Blob& blob : blobs_) {
    const float before = blob.position;
    // Computed from the spawn beat instead of in steps, so errors don't add up. With eight beats,
    // a marker is at 0.57 after four.
    blob.position = float(1 - (1 - PERFECT_TAP_ANCHOR) * (beats - blob.beat) / length);
    // In the tutorial a marker stops exactly in the ring, even if the frame was late.
    if (tutorial_) blob.position = std::max(blob.position, PERFECT_TAP_ANCHOR);
    if (blob.position <= SHOOT_ZONE && before > SHOOT_ZONE)
      Notify([&](RhythmReactor& reactor) { reactor.OnBlobInShootZone(blob.beatType); });
  }
}

bool RhythmGame::WaitsForTap() const {
  return tutorial_ && stage_ == Stage::Plays && !blobs_.empty() &&
         blobs_.front().position <= PERFECT_TAP_ANCHOR;
}

RhythmGame::TapEffect RhythmGame::TryToTap(double seconds) {
  if (stage_ != Stage::Plays || seconds < tapCooldownEndTime_ || (tutorial_ && !WaitsForTap()) ||
      blobs_.empty() || blobs_.front().position >= WRONG_TAP_TOLERANCE)
    return TapEffect::TAP_NO_EFFECT;
  tapCooldownEndTime_ = seconds + TAP_CD;
  const Blob blob = blobs_.front();
  blobs_.pop_front();
  // In the tutorial the marker waits in the ring, so every tap is correct.
  if (!tutorial_ && std::abs(PERFECT_TAP_ANCHOR - blob.position) >= CORRECT_TAP_TOLERANCE) {
    levelProgress_ = std::max(0.0f, levelProgress_ - 0.75f);
    Notify([&](RhythmReactor& reactor) { reactor.OnIncorrectHit(blob.beatType); });
    LoseLife();
    return TapEffect::TAP_INCORRECT;
  }
  ++levelProgress_;
  Notify([&](RhythmReactor& reactor) { reactor.OnCorrectHit(blob.beatType); });
  // The counter restarts with each sequence, so one missed marker keeps it below the total.
  if (currentSequence_ && ++correctBitsInSequenceCounter_ == currentSequence_->Hits()) {
    ++levelProgress_;
    Notify([](RhythmReactor& reactor) { reactor.OnCorrectSequence(); });
  }
  return TapEffect::TAP_CORRECT;
}

void RhythmGame::LoseLife() {
  if (--hp_ > 0) return;
  // Set before the callback, because reactors read the stage to learn the result.
  stage_ = Stage::Lost;
  Notify([](RhythmReactor& reactor) { reactor.OnFailureScene(); });
}
