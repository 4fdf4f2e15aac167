/*
 * Synthesises sounds from layers and adds reverberation. Play renders the layers, with their
 * repetitions, into one growing signal. For every sample, Add moves the phase on, reads the wave
 * there, filters it and applies the loudness. Echo returns only the reverberation, so callers mix
 * it with the dry sound themselves. KeyOf and HertzOf translate the names of notes, for the
 * pitches in layers as well as for music.
 */
#include "synthesiser.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>
#include <random>

namespace {
constexpr float Tau = 2 * M_PI;

/// A state-variable filter: low, band and high pass in one.
struct Filter {
  float low = 0, band = 0;

  enum Kind { Low, Band, High };
  // `low` and `band` hold the state between samples, so each filtered signal needs its own Filter,
  // run once per sample. The limit of 0.45 keeps the tangent finite, as it grows without bound
  // towards half the sample rate. `resonance` must not be 0.
  float Run(Kind kind, float in, float hertz, float resonance) {
    float g = std::tan(M_PI * std::clamp(hertz, 10.0f, 0.45f * Rate) / Rate), k = 1 / resonance;
    float high = (in - (g + k) * band - low) / (1 + g * (g + k));
    float newBand = g * high + band, newLow = g * newBand + low;
    band = 2 * newBand - band;
    low = 2 * newLow - low;
    return kind == Low ? newLow : kind == Band ? k * newBand : high;
  }
};

/// Returns a correction (PolyBLEP) that smooths the jump of a saw or square wave, to avoid
/// aliasing.
float Rounding(float phase, float step) {
  // Just after the jump the result runs from -1 to 0, and just before it from 0 to 1. Subtracted
  // from a saw, which jumps from 1 to -1, it makes both ends meet at 0.
  if (phase < step) {
    float t = phase / step;
    return t + t - t * t - 1;
  }
  if (phase > 1 - step) {
    float t = (phase - 1) / step;
    return t * t + t + t + 1;
  }
  return 0;
}

/// A plucked string (Karplus-Strong): noise in a loop, which is filtered in each round.
class String {
 public:
  String(float hertz, std::minstd_rand& random) : loop_(std::max(4, int(Rate / hertz + 0.2f))) {
    float last = 0;
    for (float& sample : loop_) {
      float noise = random() / float(random.max()) * 2 - 1;
      sample = last = 0.5f * (noise + last);
    }
    // A constant offset would pass the averaging in Next() and fade only slowly, so it is removed
    // here.
    float mean = std::accumulate(loop_.begin(), loop_.end(), 0.0f) / loop_.size();
    for (float& sample : loop_) sample -= mean;
    // The loop delays by its size, less half a sample for the averaging in Next(), and the
    // all-pass adds the rest. A period of 100.3 samples gives a loop of 100 and a shift of 0.8:
    // 100 - 0.5 + 0.8 = 100.3.
    shift_ = Rate / hertz + 0.5f - loop_.size();
  }
  float Next() {
    float now = loop_[at_], next = loop_[(at_ + 1) % loop_.size()];
    float out = 0.5f * (now + next);
    // An all-pass delays by the fraction of a sample that tunes the string.
    float c = (1 - shift_) / (1 + shift_);
    float tuned = c * (out - tunedBefore_) + outBefore_;
    outBefore_ = out;
    tunedBefore_ = tuned;
    // Every round loses a little, and the averaging dampens high tones faster than low ones.
    loop_[at_] = 0.998f * tuned;
    at_ = (at_ + 1) % loop_.size();
    return 2 * out;
  }

 private:
  std::vector<float> loop_;
  std::size_t at_ = 0;
  float shift_, outBefore_ = 0, tunedBefore_ = 0;
};

// The level drops to a thousandth, or by 60 dB, in `fall` seconds. Without a fall it stays at 1.
float Decay(float time, float fall) { return fall > 0 ? std::exp(-6.9f * time / fall) : 1; }

void Add(const Layer& layer, float note, float length, float start, std::minstd_rand& random,
         Signal& out) {
  // Layer pitches are multiples of the note. With note 1 they are plain hertz.
  Glide pitch{layer.pitch.from * note, layer.pitch.to * note};
  std::optional<String> string;
  // A string is tuned once, to the first pitch. Glide, vibrato and bend don't affect it.
  if (layer.wave == Wave::String) string.emplace(pitch.from, random);
  Filter low, high, band;
  double phase = 0;
  int first = int(start * Rate), count = int((length + layer.release) * Rate);
  if (int(out.size()) < first + count) out.resize(first + count);
  for (int i = 0; i < count; ++i) {
    // Glides end with the note's length and keep their last value during the release.
    float time = float(i) / Rate, elapsed = std::min(time / length, 1.0f);
    // The vibrato is measured in half tones and grows to full strength in the first quarter of a
    // second.
    float wobble =
        layer.vibrato.y * std::min(time * 4, 1.0f) * std::sin(Tau * layer.vibrato.x * time);
    float step = pitch.At(elapsed) * std::exp2(wobble / 12) / Rate;
    phase += step;
    // Shifts the phase by up to `bend.y` radians, at `bend.x` times the note's frequency. `phase`
    // is never wrapped, so that this sine stays continuous even if `bend.x` isn't whole.
    float bend =
        layer.bend.y * Decay(time, layer.bend.z) * std::sin(2 * M_PI * layer.bend.x * phase);
    double bent = phase + bend / Tau;
    auto p = static_cast<float>(bent - std::floor(bent));  // the position in the wave, 0..1

    float s = 0;
    switch (layer.wave) {
      case Wave::Sine:
        s = std::sin(Tau * p);
        break;
      case Wave::Triangle:
        s = 1 - 4 * std::abs(p - 0.5f);
        break;
      case Wave::Saw:
        s = 2 * p - 1 - Rounding(p, step);
        break;
      case Wave::Square:
        // The square jumps up at 0 and down at 0.5, so the second correction is shifted by half a
        // wave and has the opposite sign.
        s = (p < 0.5f ? 1 : -1) + Rounding(p, step) - Rounding(std::fmod(p + 0.5f, 1.0f), step);
        break;
      case Wave::Noise:
        s = random() / float(random.max()) * 2 - 1;
        break;
      case Wave::String:
        s = string->Next();
        break;
    }
    if (layer.lowpass.from > 0)
      s = low.Run(Filter::Low, s, layer.lowpass.At(elapsed), layer.resonance);
    if (layer.highpass.from > 0)
      s = high.Run(Filter::High, s, layer.highpass.At(elapsed), layer.resonance);
    if (layer.bandpass.from > 0)
      s = band.Run(Filter::Band, s, layer.bandpass.At(elapsed), layer.resonance);

    float loudness = layer.volume * std::min(time / layer.attack, 1.0f) * Decay(time, layer.fall);
    // Halfway through the release a quarter of the loudness is left, and nothing at its end.
    if (time > length) loudness *= std::pow(1 - (time - length) / layer.release, 2);
    out[first + i] += s * loudness;
  }
}

/// Returns the reverberation for one channel: damped comb filters, followed by all-pass filters.
Signal EchoOf(const Signal& dry, int spread) {
  struct Comb {
    std::vector<float> line;
    float dull = 0;
  };
  std::vector<Comb> combs;
  // The different delays keep the combs' repeats from coinciding, which would sound like a single
  // ringing tone.
  for (int delay : {1687, 1601, 2053, 2251, 1877, 1949}) combs.push_back({Signal(delay + spread)});
  std::vector<Signal> spreaders;
  for (int delay : {605, 480, 371}) spreaders.push_back(Signal(delay + spread));

  // One more second leaves room for the echo after the sound has ended.
  Signal wet(dry.size() + Rate);
  for (std::size_t i = 0; i < wet.size(); ++i) {
    float in = i < dry.size() ? dry[i] : 0, sum = 0;
    for (auto& comb : combs) {
      float& slot = comb.line[i % comb.line.size()];
      sum += slot;
      // Smoothing inside the loop makes high tones die away sooner. The factor 0.8 below must stay
      // under 1, or the echo would never fade.
      comb.dull += 0.6f * (slot - comb.dull);
      slot = in + 0.8f * comb.dull;
    }
    for (auto& line : spreaders) {
      float& slot = line[i % line.size()];
      float delayed = slot;
      slot = sum + 0.5f * delayed;
      sum = delayed - 0.5f * slot;
    }
    wet[i] = sum / combs.size();
  }
  return wet;
}
}  // namespace

// Numbers keys as MIDI does: c4 is 60 and a4 is 9 + 12 * 5 = 69. Anything but a small letter, an
// optional # or b and one digit gives -1.
int KeyOf(std::string_view note) {
  constexpr int White[] = {9, 11, 0, 2, 4, 5, 7};
  if (note.size() < 2 || note[0] < 'a' || note[0] > 'g') return -1;
  int key = White[note[0] - 'a'];
  if (note[1] == '#') ++key;
  if (note[1] == 'b') --key;
  char octave = note.back();
  if (octave < '0' || octave > '9' || note.size() != (note[1] == '#' || note[1] == 'b' ? 3u : 2u))
    return -1;
  return key + 12 * (octave - '0' + 1);
}

float HertzOf(float key) { return 440 * std::exp2((key - 69) / 12); }

// Reads one or two words, each a note or a positive number of hertz. "a4" stays at 440, and "200
// 50" goes from 200 to 50.
bool engine::Value<Glide>::Read(std::string_view text, Glide& out, ReadContext& from) {
  auto read = [&](std::string_view word, float& hertz) {
    int key = KeyOf(word);
    if (key >= 0) hertz = HertzOf(key);
    return key >= 0 || (Value<float>::Read(word, hertz, from) && hertz > 0);
  };
  auto gap = text.find(' ');
  if (!read(text.substr(0, gap), out.from)) return false;
  out.to = out.from;
  return gap == text.npos || read(text.substr(gap + 1), out.to);
}

Signal Play(const std::vector<Layer>& layers, float note, float length) {
  Signal out;
  // The seed depends only on the note, so equal calls give equal noise.
  std::minstd_rand random(1 + std::uint32_t(note * 16));
  for (const Layer& layer : layers)
    for (int i = 0; i < int(layer.repeat.x); ++i)
      Add(layer, note, length > 0 ? length : layer.length, layer.start + i * layer.repeat.y, random,
          out);
  return out;
}

// The right channel's delays are 37 samples longer, so that the two echoes differ and sound wide.
Stereo Echo(const Stereo& dry) { return {EchoOf(dry.left, 0), EchoOf(dry.right, 37)}; }
