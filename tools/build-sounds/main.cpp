// Builds the game's sounds and music from the texts in tools/sounds. Run it in the game's folder:
//
//   build-sounds                  all sounds and music
//   build-sounds jump title       only those with these names
//
// It prints length, loudness and size of each.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <iostream>
#include <set>

#include "engine/core/resources.h"
#include "music.h"
#include "ogg_file.h"

namespace fs = std::filesystem;

namespace {
constexpr const char *Sources = "tools/sounds", *Target = "content/Audio";

struct Effect {
  std::string name;
  float volume = 0;   // decibels relative to the other sounds
  float room = 0.08;  // the strength of the echo
  float loop = 0;     // the length of the loop in seconds, 0 for none; it is seamless
  std::vector<Layer> layer;
  DESCRIBE(Effect, void, name, volume, room, loop, layer)
};

struct Collection : engine::DataRecord {
  std::vector<Effect> sound;
  std::vector<Music> music;
  std::vector<Instrument> instrument;  // shared by all music of the file
  DESCRIBE(Collection, void, sound, music, instrument)
};

float Decibels(float level) { return 20 * std::log10(std::max(level, 1e-6f)); }
float Level(float decibels) { return std::pow(10.0f, decibels / 20); }

float Peak(const Signal& signal) {
  float peak = 0;
  for (float s : signal) peak = std::max(peak, std::abs(s));
  return peak;
}

/// Returns the root mean square of the loudest section of `seconds`. Low frequencies count less, as
/// for the human ear.
float Loudness(const Signal& signal, float seconds) {
  float loudest = 0, sum = 0, deep = 0;
  std::size_t length = std::min<std::size_t>(seconds * Rate, signal.size());
  for (std::size_t i = 0, counted = 0; i < signal.size(); ++i) {
    deep += 0.025f * (signal[i] - deep);
    sum += (signal[i] - deep) * (signal[i] - deep);
    if (++counted < length) continue;
    loudest = std::max(loudest, sum / length);
    sum = 0;
    counted = 0;
  }
  return std::sqrt(loudest);
}

void Scale(Signal& signal, float factor) {
  for (float& s : signal) s *= factor;
}

std::size_t SilentFrom(const Signal& signal) {
  std::size_t end = signal.size();
  while (end > 0 && std::abs(signal[end - 1]) < Level(-60)) --end;
  return end;
}

/// Cuts the signal off at a sample, and fades out the last seconds before it, so that it doesn't
/// click.
void FadeOut(Signal& signal, std::size_t at, float seconds) {
  signal.resize(at);
  std::size_t fade = std::min<std::size_t>(at, seconds * Rate);
  for (std::size_t i = 0; i < fade; ++i) signal[at - 1 - i] *= float(i) / fade;
}

void Save(const std::string& name, const Signal& left, const Signal& right, float quality,
          float loudness) {
  fs::path file = fs::path(Target) / (name + ".ogg");
  if (!WriteOgg(file, left, right, quality))
    throw std::runtime_error("can't write " + file.string());
  std::printf("%-18s %7.2f s  peak %6.1f dB  loudness %6.1f dB  %7.1f kB\n", name.c_str(),
              double(left.size()) / Rate, Decibels(std::max(Peak(left), Peak(right))),
              Decibels(loudness), fs::file_size(file) / 1000.0);
}

void Build(const Effect& effect) {
  Signal signal = Play(effect.layer);
  Signal echo = Echo({signal, {}}).left;
  signal.resize(echo.size());
  for (std::size_t i = 0; i < echo.size(); ++i) signal[i] += effect.room * echo[i];

  if (effect.loop > 0) {
    Signal once(std::size_t(effect.loop * Rate));
    for (std::size_t i = 0; i < signal.size(); ++i) once[i % once.size()] += signal[i];
    signal = std::move(once);
  }

  Scale(signal, Level(effect.volume - 18) / Loudness(signal, 0.05f));
  Scale(signal, std::min(1.0f, Level(-3) / Peak(signal)));
  if (effect.loop <= 0) FadeOut(signal, SilentFrom(signal), 0.01f);
  Save(effect.name, signal, {}, 0.4f, Loudness(signal, 0.05f));
}

void Build(const Music& music) {
  Stereo sound = Perform(music);
  float seconds = float(sound.left.size()) / Rate;
  float loudness = std::max(Loudness(sound.left, seconds), Loudness(sound.right, seconds));
  for (Signal* side : {&sound.left, &sound.right}) {
    Scale(*side, Level(-19) / loudness);
    for (float& s : *side) s = std::tanh(s);  // a soft limiter for the few highest peaks
  }
  if (!music.loop) {
    std::size_t end = std::max(SilentFrom(sound.left), SilentFrom(sound.right));
    for (Signal* side : {&sound.left, &sound.right}) FadeOut(*side, end, 1);
  }
  Save(music.name, sound.left, sound.right, 0.2f, Loudness(sound.left, seconds));
}
}  // namespace

int main(int count, char** arguments) {
  std::set<std::string> asked(arguments + 1, arguments + count);
  std::set<fs::path> files;
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(Sources, error)) files.insert(entry.path());
  if (error) {
    std::cerr << "No folder " << Sources << " here: run it in the game's folder\n";
    return 1;
  }
  fs::create_directories(Target);
  int problems = 0;
  for (const auto& file : files) {
    auto collection = engine::ReadDataRecord<Collection>(file);
    if (!collection) return 1;
    auto buildAll = [&](const auto& list) {
      for (const auto& item : list) {
        if (!asked.empty() && !asked.count(item.name)) continue;
        try {
          Build(item);
        } catch (const std::runtime_error& problem) {
          std::cerr << file.string() << ": " << item.name << ": " << problem.what() << "\n";
          ++problems;
        }
      }
    };
    for (Music& music : collection->music)
      music.instrument.insert(music.instrument.end(), collection->instrument.begin(),
                              collection->instrument.end());
    buildAll(collection->sound);
    buildAll(collection->music);
  }
  return problems ? 1 : 0;
}
