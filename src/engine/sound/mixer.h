// Groups of sounds, and the levels that the game turns by name.
//
//   <Mixer groups="Master, UI, Music">
//     <levels name="mainVolume" group="Master" kind="Decibels" value="0"/>
//     <levels name="masterPitch" group="Master" kind="Pitch" value="1"/>
//   </Mixer>
//
//   Mixer::Use(Load<Mixer>("Audio/Mixers/Mixer"));
//   Mixer::InUse()->SetLevel("mainVolume", -80);
#pragma once

#include "engine/core/resources.h"

namespace engine {

enum class LevelKind { Decibels, Pitch };
DESCRIBE_ENUM(LevelKind, Decibels, Pitch)

/// Turns one group: in decibels, where 0 is as recorded and -80 silent, or by its speed.
struct MixerLevel {
  std::string name, group;
  LevelKind kind = LevelKind::Decibels;
  float value = 0;
  DESCRIBE(MixerLevel, void, name, group, kind, value)
  REQUIRED(name, group, value)
};

struct Mixer : DataRecord {
  /// The first is the master: its levels act on all sounds.
  std::vector<std::string> groups;
  std::vector<MixerLevel> levels;
  DESCRIBE(Mixer, void, groups, levels)
  REQUIRED(groups)

  /// 0 for a level that there is not.
  float Level(std::string_view name) const;
  void SetLevel(std::string_view name, float value);
  bool HasGroup(std::string_view name) const;

  /// What the levels make of a group: a factor of its loudness and of its speed.
  float Gain(std::string_view group) const;
  float Pitch(std::string_view group) const;

  /// The mixer that all sounds run through from now on; none leaves them as they are.
  static void Use(std::shared_ptr<Mixer> mixer);
  static const std::shared_ptr<Mixer>& InUse();

 private:
  bool Reaches(const MixerLevel& level, std::string_view group) const;
};

/// The player's ears: 0 hears nothing, 1 everything.
namespace Listener {
float Volume();
void SetVolume(float volume);
}  // namespace Listener

}  // namespace engine
