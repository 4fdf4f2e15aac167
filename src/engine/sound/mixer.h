// The audio mixer: groups of sounds, and named volume and pitch controls for them.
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

/// A named control for one group: either its volume in decibels (0 is as recorded, -80 is silent)
/// or its pitch as a factor.
struct MixerLevel {
  std::string name, group;
  LevelKind kind = LevelKind::Decibels;
  float value = 0;
  DESCRIBE(MixerLevel, void, name, group, kind, value)
  REQUIRED(name, group, value)
};

struct Mixer : DataRecord {
  /// The names of the groups. The first is the master group, whose levels affect all sounds.
  std::vector<std::string> groups;
  std::vector<MixerLevel> levels;
  DESCRIBE(Mixer, void, groups, levels)
  REQUIRED(groups)

  /// The value of the named level; 0 if there is no such level.
  float Level(std::string_view name) const;
  void SetLevel(std::string_view name, float value);
  bool HasGroup(std::string_view name) const;

  /// The volume factor that the levels of this group and of the master group give together.
  float Gain(std::string_view group) const;
  /// The pitch factor that the levels of this group and of the master group give together.
  float Pitch(std::string_view group) const;

  /// Routes all sounds through this mixer from now on. With null, no mixer levels apply.
  static void Use(std::shared_ptr<Mixer> mixer);
  static const std::shared_ptr<Mixer>& InUse();

 private:
  bool Reaches(const MixerLevel& level, std::string_view group) const;
};

/// The overall volume, from 0 (silent) to 1 (full).
namespace Listener {
float Volume();
void SetVolume(float volume);
}  // namespace Listener

}  // namespace engine
