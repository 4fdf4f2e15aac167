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

/// A frequency, in hertz or as the name of a note ("c5", "f#3"). If there are two values, it glides
/// from the first to the second until the end of the sound.
struct Glide {
  float from = 0, to = 0;
  /// Returns the frequency after a fraction (0..1) of the sound's length.
  float At(float fraction) const {
    return from == to ? from : from * std::pow(to / from, fraction);
  }
};

/// Returns the MIDI number of a note, such as 69 for "a4", or -1 if the name is invalid.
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

/// One wave with its own envelope and filters. A sound is the sum of its layers.
struct Layer {
  Wave wave = Wave::Sine;
  Glide pitch{1, 1};  // in an instrument: multiples of the note
  float volume = 1;
  // Times in seconds
  float start = 0;
  float length = 0.1;  // in an instrument the note's length replaces it
  float attack = 0.003;
  float fall = 0;             // how long the sound takes to fade; 0: it doesn't fade
  float release = 0.03;       // the fade-out after `length`
  engine::vec2 repeat{1, 0};  // the number of times it sounds, and the seconds between them
  engine::vec2 vibrato{0};    // the frequency in hertz, and the depth in half tones
  /// Phase modulation by a sine wave: its multiple of the pitch, its strength and its `fall`. It
  /// gives the sound of bells and wood.
  engine::vec3 bend{0};
  // Filters, which are off by default
  Glide lowpass, highpass, bandpass;
  float resonance = 0.7;
  DESCRIBE(Layer, void, wave, pitch, volume, start, length, attack, fall, release, repeat, vibrato,
           bend, lowpass, highpass, bandpass, resonance)
};

/// One channel of samples, `Rate` a second.
using Signal = std::vector<float>;

/// Renders all layers of a sound. For an instrument, `note` is the frequency in hertz, and `length`
/// the note's length in seconds.
Signal Play(const std::vector<Layer>& layers, float note = 1, float length = 0);

struct Stereo {
  Signal left, right;
};
/// Returns the reverberation of a sound in a room, without the sound itself.
Stereo Echo(const Stereo& dry);
