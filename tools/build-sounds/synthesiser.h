// Makes sounds out of waves, noise, filters and envelopes.
//
//   <sound name="jump">
//     <layer wave="Triangle" pitch="260 520" length="0.15" fall="0.2"/>
//     <layer wave="Noise" bandpass="900 1800" length="0.05" volume="0.2"/>
//   </sound>
#pragma once

#include <cmath>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/values.h"

constexpr int Rate = 48000;

/// A pitch or a filter's edge, in hertz or as the name of a note ("c5", "f#3"). Of two values, the
/// second is reached at the end of the sound.
struct Glide {
  float from = 0, to = 0;
  /// `share` of the way, 0..1.
  float At(float share) const { return from == to ? from : from * std::pow(to / from, share); }
};

/// The piano key of a note name, 69 for "a4"; -1 if it is none.
int KeyOf(std::string_view note);
float HertzOf(float key);

namespace engine {
template <>
struct Value<Glide> {
  static bool Read(std::string_view text, Glide& out, ReadContext& from);
};
}  // namespace engine

enum class Wave { Sine, Triangle, Saw, Square, Noise, String };
DESCRIBE_ENUM(Wave, Sine, Triangle, Saw, Square, Noise, String)

/// One wave with its own course; a sound is some of them together.
struct Layer {
  Wave wave = Wave::Sine;
  Glide pitch{1, 1};  // in an instrument: multiples of the note
  float volume = 1;
  // Seconds
  float start = 0;
  float length = 0.1;  // in an instrument: the note's own
  float attack = 0.003;
  float fall = 0;             // until it has faded away; 0 keeps it up
  float release = 0.03;       // after its length
  engine::vec2 repeat{1, 0};  // how often, how many seconds apart
  engine::vec2 vibrato{0};    // how often a second, how many half tones
  /// Another sine bends the wave: its multiple of the pitch, how much, and its `fall`. Makes bells
  /// and wood.
  engine::vec3 bend{0};
  // Filters; none is there by itself
  Glide lowpass, highpass, bandpass;
  float resonance = 0.7;
  DESCRIBE(Layer, void, wave, pitch, volume, start, length, attack, fall, release, repeat, vibrato,
           bend, lowpass, highpass, bandpass, resonance)
};

/// One channel of samples, `Rate` a second.
using Signal = std::vector<float>;

/// All layers together. An instrument's are asked for a note and its length.
Signal Play(const std::vector<Layer>& layers, float note = 1, float length = 0);

struct Stereo {
  Signal left, right;
};
/// What a room answers to a sound.
Stereo Echo(const Stereo& dry);
