// What an explosion leaves: hundreds of things that fall, and then lie around. Beside it, the same
// number of objects with a sprite, which would do nothing but be drawn.
#include <benchmark/benchmark.h>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/scene.h"
#include "engine/graphics/camera.h"
#include "framework/states/loading_state.h"
#include "interactive/pickups.h"
#include "screens/play/play.h"

namespace {
using Common::Managers::Manager, Common::Managers::StateMachineManager;

/// The game as it is played, without a window.
struct Play {
  Play() {
    engine::Loop::Reset();
    engine::Clock::UseSteppedTime();
    engine::Resources::MountContent();
    engine::Scenes::LoadNow("Boot");
    engine::Loop::Run(0.1);
    Manager::Get<StateMachineManager>().SetState<States::LoadLevelState>();
    while (!States::IsPlaying()) engine::Loop::Run(0.1);
    engine::Loop::Run(5);
    player = engine::FindTagged("Player");
    camera = player->GetInChildren<engine::Camera>();
  }
  ~Play() { engine::Loop::Reset(); }

  engine::vec3 Somewhere() const {
    using engine::Random::Range;
    return player->Position() + engine::vec3(Range(3.0f, 12.0f), 8, Range(3.0f, 12.0f));
  }
  engine::Ref<engine::Object> player;
  engine::Ref<engine::Camera> camera;
};

void Lie(benchmark::State& state) {
  Play play;
  auto& pickups = *engine::FindFirst<Pickups>();
  for (int i = 0; i < state.range(0); ++i) Pickups::Drop(CoinPickup(1), play.Somewhere());
  engine::Loop::Run(state.range(1));
  engine::DrawList list;
  for (auto _ : state) {
    pickups.OnFrame();
    list.entries.clear();
    pickups.Draw(*play.camera, list);
  }
}
BENCHMARK(Lie)
    ->ArgNames({"things", "seconds"})
    ->Args({500, 0})
    ->Args({500, 5})
    ->Unit(benchmark::kMicrosecond);

void Sprites(benchmark::State& state) {
  Play play;
  auto coin = engine::Load<engine::Sprite>("widgets/icons/coin");
  std::vector<engine::SpriteRenderer*> all;
  for (int i = 0; i < state.range(0); ++i) {
    auto& one = engine::CreateObject("coin").Add<engine::SpriteRenderer>();
    one.sprite = coin;
    one.facesCamera = true;
    one.Owner().SetPosition(play.Somewhere());
    all.push_back(&one);
  }
  engine::DrawList list;
  for (auto _ : state) {
    list.entries.clear();
    for (auto* one : all) one->Draw(*play.camera, list);
  }
}
BENCHMARK(Sprites)->Arg(500)->Unit(benchmark::kMicrosecond);
}  // namespace
