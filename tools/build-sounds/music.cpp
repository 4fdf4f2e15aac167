/*
 * Turns a piece of music from text into two channels of samples. A Performance first counts the
 * beats of all parts to size its mix, then goes through the parts in order and plays their phrases
 * over the chords. A phrase becomes a row of steps, whose tokens turn into frequencies with the
 * help of the current chord, and Add lays the synthesised sounds into the shared mix. The echo is
 * made from the complete mix, and a loop is folded only after that, so that it includes the echo.
 */
#include "music.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <random>
#include <sstream>
#include <stdexcept>

namespace {
// The mix is six seconds longer than its beats, which leaves room for the last notes and the echo
// to fade.
constexpr float BeatsInBar = 4, SecondsToFade = 6;

struct Chord {
  int root;                // the root note, in half tones above c
  std::vector<int> tones;  // half tones above the root
};

// The first of several equal names wins. Shared instruments are appended after the music's own, so
// its own one hides a shared one of the same name.
template <class List>
const auto& Named(const List& list, const std::string& name) {
  for (const auto& item : list)
    if (item.name == name) return item;
  throw std::runtime_error("there is no \"" + name + "\"");
}

std::vector<std::string> Words(const std::string& text, char between = ' ') {
  std::vector<std::string> words;
  std::istringstream in(text);
  for (std::string word; std::getline(in, word, between);)
    if (!word.empty() && word != "|") words.push_back(word);
  return words;
}

// The root is a letter with an optional sharp or flat, and the rest is the kind: "F#m7" gives root
// 6 and the tones 0, 3, 7, 10.
Chord ChordOf(const std::string& name) {
  static const std::map<std::string, std::vector<int>> kinds{
      {"", {0, 4, 7}},         {"m", {0, 3, 7}},    {"7", {0, 4, 7, 10}},  {"m7", {0, 3, 7, 10}},
      {"maj7", {0, 4, 7, 11}}, {"sus4", {0, 5, 7}}, {"add9", {0, 2, 4, 7}}};
  std::size_t letters = name.size() > 1 && (name[1] == '#' || name[1] == 'b') ? 2 : 1;
  int root = KeyOf(char(std::tolower(name[0])) + name.substr(1, letters - 1) + "0");
  auto kind = kinds.find(name.substr(letters));
  if (root < 0 || kind == kinds.end()) throw std::runtime_error("no chord: " + name);
  return {root % 12, kind->second};
}

/// Returns the chord of each beat in the text of a part's chords.
std::vector<Chord> ChordsOf(const std::string& text) {
  std::vector<Chord> beats;
  for (const auto& bar : Words(text)) {
    auto shared = Words(bar, ':');
    // Spreads the bar's chords over its four beats. Two chords give the indices 0, 0, 1, 1, and
    // three give 0, 0, 1, 2.
    for (int beat = 0; beat < BeatsInBar; ++beat)
      beats.push_back(ChordOf(shared[beat * shared.size() / int(BeatsInBar)]));
  }
  return beats;
}

// Climbs from `low` in half tones and counts the keys that belong to the chord. For C with low 48,
// number 4 passes 48, 52 and 55 and returns 60. `number` must be at least 1, as it is counted down
// to 0.
int ToneOf(const Chord& chord, int number, int low) {
  for (int key = low;; ++key) {
    int above = (key - chord.root + 120) % 12;
    if (std::find(chord.tones.begin(), chord.tones.end(), above) != chord.tones.end() &&
        --number == 0)
      return key;
  }
}

/// Returns the frequency of a note in hertz, or 1 for a drum, whose layers have their own pitch.
float NoteOf(const std::string& token, const Chord& chord, int low) {
  if (token == "x" || token == "o") return 1;
  // The lowest root at or above `low`: low 50 and root 0 give 50 + 10 = 60.
  if (token == "r") return HertzOf(low + (chord.root - low % 12 + 12) % 12);
  if (token.size() == 1 && token[0] >= '1' && token[0] <= '9')
    return HertzOf(ToneOf(chord, token[0] - '0', low));
  int key = KeyOf(token);
  if (key < 0) throw std::runtime_error("no note: " + token);
  return HertzOf(key);
}

class Performance {
 public:
  explicit Performance(const Music& music) : music_(music) {
    float beats = 0;
    for (const Part& part : music.part) beats += ChordsOf(part.chords).size();
    std::size_t samples = std::lround((beats * 60 / music.tempo + SecondsToFade) * Rate);
    mix_ = {Signal(samples), Signal(samples)};
  }

  Stereo Play() {
    float beat = 0;
    for (const Part& part : music_.part) {
      auto chords = ChordsOf(part.chords);
      for (const auto& name : part.phrases) Play(Named(music_.phrase, name), chords, beat);
      beat += chords.size();
    }
    Stereo echo = Echo(mix_);
    for (std::size_t i = 0; i < mix_.left.size(); ++i) {
      mix_.left[i] += music_.room * echo.left[i];
      mix_.right[i] += music_.room * echo.right[i];
    }
    // Whatever sounds after the last beat is added to the beginning, where the next round needs
    // it. 16 beats at tempo 120 last 8 seconds, so a sample at 8.5 seconds lands at 0.5.
    if (music_.loop)
      for (Signal* side : {&mix_.left, &mix_.right}) {
        Signal once(std::lround(double(beat) * 60 / music_.tempo * Rate));
        for (std::size_t i = 0; i < side->size(); ++i) once[i % once.size()] += (*side)[i];
        *side = std::move(once);
      }
    // This gives the mix away, so a Performance can play only once.
    return std::move(mix_);
  }

 private:
  void Play(const Phrase& phrase, const std::vector<Chord>& chords, float start) {
    const Instrument& instrument = Named(music_.instrument, phrase.instrument);
    auto tokens = Words(phrase.notes);
    int low = KeyOf(phrase.low), steps = std::lround(chords.size() / phrase.step);
    if (tokens.empty() || low < 0)
      throw std::runtime_error("\"" + phrase.name + "\" lacks notes, or low is none");
    auto token = [&](int step) -> const std::string& { return tokens[step % tokens.size()]; };
    for (int step = 0; step < steps; ++step) {
      if (token(step) == "-" || token(step) == ".") continue;
      // Dashes lengthen the note even into the next repetition of the phrase, since token() wraps
      // around, but not beyond the part.
      int held = 1;
      while (step + held < steps && token(step + held) == "-") ++held;
      float late = step % 2 ? music_.swing : 0;
      float seconds = (start + (step + late) * phrase.step) * 60 / music_.tempo;
      // A held note keeps the chord of its first step. With steps of half a beat, step 5 belongs
      // to beat 2.
      const Chord& chord = chords[int(step * phrase.step)];
      for (const auto& note : Words(token(step), '+'))
        Add(instrument, phrase, NoteOf(note, chord, low), held * phrase.step * 60 / music_.tempo,
            seconds, note == "o" ? 0.45f : 1);
    }
  }

  void Add(const Instrument& instrument, const Phrase& phrase, float hertz, float length,
           float seconds, float force) {
    // Timing and loudness vary a little, as with a human player.
    auto variation = [this] { return random_() / float(random_.max()) * 2 - 1; };
    force *= phrase.volume * (1 + 0.08f * variation());
    auto at = std::size_t(std::max(0.0f, seconds + 0.004f * variation()) * Rate);
    Signal& sound = Sound(instrument, hertz, length);
    // Keeps the power equal at any position: pan -1 is left only, 0 gives both sides 0.71, and 1
    // is right only.
    float side = (phrase.pan + 1) * M_PI / 4;
    float left = force * std::cos(side), right = force * std::sin(side);
    for (std::size_t i = 0; i < sound.size() && at < mix_.left.size(); ++i, ++at) {
      mix_.left[at] += left * sound[i];
      mix_.right[at] += right * sound[i];
    }
  }

  /// Returns the cached sound of an instrument for this frequency and length.
  Signal& Sound(const Instrument& instrument, float hertz, float length) {
    // Volume, pan and variation are applied in Add, so that equal notes can share one sound. A
    // drum has frequency 1 and gets length 0, which selects the length of its layers.
    Signal& sound = sounds_[{instrument.name, hertz, length}];
    if (sound.empty()) sound = ::Play(instrument.layer, hertz, hertz == 1 ? 0 : length);
    return sound;
  }

  const Music& music_;
  Stereo mix_;
  std::map<std::tuple<std::string, float, float>, Signal> sounds_;
  // The fixed seed makes every build of the same music vary in the same way.
  std::minstd_rand random_{7};
};
}  // namespace

Stereo Perform(const Music& music) { return Performance(music).Play(); }
