/*
 * Makes an object's music fade and pan with the camera and run in step with its neighbours. On
 * start, the source takes over the playing time of the oldest neighbour if both have the same
 * clip. Each frame then sets volume and pan, and the resulting volume decides whether the claim
 * that hushes the background music is held.
 */
#include "interactive/music_sync.h"

#include "common/scene/camera_handle.h"
#include "engine/sound/sound_source.h"
#include "framework/audio/music_manager.h"
#include "framework/audio/sound.h"
#include "framework/states/state.h"
#include "voxel/behaviours/persistent_object.h"

REGISTER_COMPONENT(MusicSync)

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using engine::SoundSource;
using Gameplay::Audio::MusicManager;

namespace {
constexpr float MaxVolume = 0.6f;
/// Two music sources that are this close together are the same one: while a chunk is rebuilt, the
/// old copy still exists.
constexpr float SameSource = 0.5f;  // units
}  // namespace

void MusicSync::OnStart() {
  auto* own = Owner().Get<SoundSource>();
  const PersistentObject* oldest = nullptr;
  for (const MusicSync* other : engine::FindAll<MusicSync>()) {
    float distance = glm::distance(Owner().Position(), other->Owner().Position());
    // This also skips the object itself, at distance 0. With a range of 10, sources from just over
    // 0.5 up to 10 units away count.
    if (distance <= SameSource || distance > range) continue;
    auto* placed = other->Owner().Get<PersistentObject>();
    if (placed && (!oldest || placed->IsOlderThan(*oldest))) oldest = placed;
  }
  auto* leader = oldest ? oldest->Owner().Get<SoundSource>() : nullptr;
  // Only the oldest neighbour is compared, so a younger one with the same clip isn't tried.
  if (own && leader && leader->clip == own->clip) own->SetTime(leader->Time());
}

void MusicSync::OnFrame() {
  auto* own = Owner().Get<SoundSource>();
  if (!own) return;
  auto here = Common::Managers::Audio::Sound::InTheWorld(nullptr, heard);
  here.volume = here.loudest = MaxVolume;
  if (CameraHandle::Main()) {
    here.CalculateVolumeFromDistanceLinear(Owner());
    here.CalculatePanStereoFromPosition(Owner());
  }
  // The rhythm game plays its own music.
  const engine::Type* rhythm = engine::Type::Find("RhythmicMinigameState");
  own->volume =
      rhythm && Manager::Get<StateMachineManager>().IsCurrentStateA(*rhythm) ? 0 : here.volume;
  own->pan = here.panStereo;
  if (own->volume == 0)
    hush_.Release();
  else if (!hush_ && Manager::Contains<MusicManager>())
    hush_ = Common::Claim(Manager::Get<MusicManager>().hushed);
}
