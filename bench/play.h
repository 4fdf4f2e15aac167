// Runs the whole game without a window, for benchmarks that need a player in a world.
#pragma once

#include <benchmark/benchmark.h>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/scene.h"
#include "engine/device.h"
#include "engine/store/store.h"
#include "screens/loading/loading_state.h"
#include "screens/play/play.h"

/// While this exists, the game runs, and the player stands in the first world and has seen its
/// tutorials. `folder` is for saved data; if it is empty, nothing is saved.
struct Play {
  explicit Play(const std::string& folder = {}) {
    engine::Loop::Reset();
    engine::Device::SetDataFolder(folder);
    if (!folder.empty() && !engine::Store::Open())
      throw std::runtime_error("no store in " + folder);
    engine::Clock::UseSteppedTime();
    engine::Resources::MountContent();
    engine::Scenes::LoadNow("Boot");
    for (const char* key : {"hasShownClothsChanging", "hasShownMultiPageTutorial"})
      engine::Store::Set(key, 1);
    engine::Store::Set("guides.firstSteps", 2);
    engine::Loop::Run(0.1);
    using namespace Common::Managers;
    Manager::Get<StateMachineManager>().SetState<States::LoadLevelState>();
    for (int visit = 0; visit < 2; ++visit) {  // a cut-scene interrupts play once
      while (!States::IsPlaying()) engine::Loop::Run(0.1);
      engine::Loop::Run(2.5);
    }
  }
  ~Play() { engine::Loop::Reset(); }
};
