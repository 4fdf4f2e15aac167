/*
 * Turns a mixer's decibel and pitch levels into plain factors, and holds the mixer and listener
 * volume that all voices share. Voices ask for these factors anew when they work out their own
 * gain and speed, so a changed level is heard without restarting a sound. The reset phase drops
 * the mixer and restores full volume.
 */
#include "engine/sound/mixer.h"

#include <algorithm>
#include <cmath>

#include "engine/core/loop.h"

namespace engine {

namespace {
constexpr float Silence = -80;

std::shared_ptr<Mixer> inUse;
float listenerVolume = 1;

LoopStep resetMixer(Phase::Reset, [] {
  inUse = nullptr;
  listenerVolume = 1;
});
}  // namespace

float Mixer::Level(std::string_view name) const {
  for (const auto& level : levels)
    if (level.name == name) return level.value;
  return 0;
}

void Mixer::SetLevel(std::string_view name, float value) {
  for (auto& level : levels)
    if (level.name == name) level.value = value;
}

bool Mixer::HasGroup(std::string_view name) const {
  return std::find(groups.begin(), groups.end(), name) != groups.end();
}

bool Mixer::Reaches(const MixerLevel& level, std::string_view group) const {
  // A source with an empty group still gets the levels of the first group through the second test.
  return level.group == group || (!groups.empty() && level.group == groups[0]);
}

float Mixer::Gain(std::string_view group) const {
  float gain = 1;
  // Levels multiply: -20 dB gives 0.1, and two such levels give 0.01. At -80 or below the factor
  // is exactly 0, which makes a voice give up its device source.
  for (const auto& level : levels)
    if (level.kind == LevelKind::Decibels && Reaches(level, group))
      gain *= level.value <= Silence ? 0 : std::pow(10.0f, level.value / 20);
  return gain;
}

float Mixer::Pitch(std::string_view group) const {
  float pitch = 1;
  for (const auto& level : levels)
    if (level.kind == LevelKind::Pitch && Reaches(level, group)) pitch *= level.value;
  return pitch;
}

void Mixer::Use(std::shared_ptr<Mixer> mixer) { inUse = std::move(mixer); }
const std::shared_ptr<Mixer>& Mixer::InUse() { return inUse; }

float Listener::Volume() { return listenerVolume; }
void Listener::SetVolume(float volume) { listenerVolume = std::clamp(volume, 0.0f, 1.0f); }

}  // namespace engine
