/*
 * Keeps two caches of sound clips. Init fills the one for GameSound values up front, while clips
 * asked for by file name are loaded on first use. Before Init, lookups by GameSound therefore find
 * null.
 */
#include "framework/audio/clips_manager.h"

#include "common/scene/misc.h"
#include "engine/core/log.h"

namespace Gameplay::Audio {

REGISTER_COMPONENT(ClipsManager)

namespace {
std::string FileName(GameSound sound) {
  return Common::Utils::Misc::CustomNameToKey(engine::NameOf(sound));
}
}  // namespace

void ClipsManager::Init() {
  for (std::size_t i = 0; i < pairs_.size(); ++i) {
    // The index doubles as the enumerator's value, so GameSound has to count up from 0 without
    // gaps.
    std::string name = FileName(GameSound(i));
    pairs_[i] = engine::Load<engine::Sound>("Audio/" + name);
    if (!pairs_[i]) engine::Log::Warning("Couldn't load clip ", name);
  }
}

std::shared_ptr<engine::Sound> ClipsManager::GetClipFor(GameSound sound) const {
  const auto& clip = pairs_.at(static_cast<std::size_t>(sound));
  if (!clip) engine::Log::Warning("Can't find sound ", FileName(sound));
  return clip;
}

std::shared_ptr<engine::Sound> ClipsManager::GetClipFor(const std::string& clipName) {
  // This adds a null entry for a new name. If the load fails, the entry stays null, so the next
  // call tries the file again.
  auto& clip = named_[clipName];
  if (!clip) clip = engine::Load<engine::Sound>("Audio/" + clipName);
  if (!clip) engine::Log::Warning("Can't find sound ", clipName);
  return clip;
}

}  // namespace Gameplay::Audio
