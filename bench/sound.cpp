// A frame with playing sounds, with and without a sound device.
#include <benchmark/benchmark.h>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/object.h"
#include "engine/sound/device.h"
#include "engine/sound/sound_source.h"

using namespace engine;

// Times whole frames of 0.01 seconds while a number of sources play the same clip, with a recorder
// opened as the device if the second argument is 1.
static void SoundFrame(benchmark::State& state) {
  Loop::Reset();
  Clock::UseSteppedTime();
  Resources::MountContent();
  if (state.range(1)) SoundDevice::OpenRecorder(48000);
  auto clip = Load<Sound>("Audio/player_die");
  for (int i = 0; i < state.range(0); ++i) {
    auto& source = CreateObject("source").Add<SoundSource>();
    source.clip = clip;
    // Without looping, sources could end during a long measurement.
    source.loop = true;
    source.Play();
  }
  // This first frame and the background work stay out of the time.
  Loop::Frame(0.01);
  SoundDevice::FinishBackground();
  for (auto _ : state) Loop::Frame(0.01);
  Loop::Reset();
}
BENCHMARK(SoundFrame)->ArgNames({"playing", "device"})->ArgsProduct({{0, 30, 300}, {0, 1}});
