// Hundreds of pickups, as after an explosion. For comparison, there is a benchmark with as many
// objects that only draw a sprite.
#include <chrono>

#include "bench/play.h"
#include "engine/graphics/camera.h"
#include "interactive/pickups.h"
#include "player/inventory/player_data.h"
#include "voxel/core/engine.h"

namespace {
// Each benchmark creates an Explorer, and its Play base has the world running before the
// constructor body looks up the player and the camera. Pickups and sprites are then placed
// relative to that player. The first two benchmarks call Draw directly on one reused list, while
// the others go through block destruction or whole frames of the loop. The loop is reset when the
// Explorer goes out of scope.
struct Explorer : Play {
  Explorer() {
    player = engine::FindTagged("Player");
    camera = player->GetInChildren<engine::Camera>();
  }

  // The offsets on both horizontal axes are positive, so things appear in one quadrant beside the
  // player, 8 above them, and have room to fall.
  engine::vec3 RandomPosition() const {
    using engine::Random::Range;
    return player->Position() + engine::vec3(Range(3.0f, 12.0f), 8, Range(3.0f, 12.0f));
  }
  engine::Ref<engine::Object> player;
  engine::Ref<engine::Camera> camera;
};

/// A frame of pickups that are falling (0 seconds) or lie on the ground (5 seconds).
void UpdateAndDrawPickups(benchmark::State& state) {
  Explorer play;
  auto& pickups = *engine::FindFirst<Pickups>();
  for (int i = 0; i < state.range(0); ++i) Pickups::Drop(CoinPickup(1), play.RandomPosition());
  engine::Loop::Run(state.range(1));
  engine::DrawList list;
  for (auto _ : state) {
    // Only the pickups are updated and drawn here. A whole Loop::Frame would add the rest of the
    // game to the time.
    pickups.OnFrame();
    list.entries.clear();
    pickups.Draw(*play.camera, list);
  }
}
BENCHMARK(UpdateAndDrawPickups)
    ->ArgNames({"things", "seconds"})
    ->Args({500, 0})
    ->Args({500, 5})
    ->Unit(benchmark::kMicrosecond);

void DrawSprites(benchmark::State& state) {
  Explorer play;
  auto coin = engine::Load<engine::Sprite>("widgets/icons/coin");
  std::vector<engine::SpriteRenderer*> all;
  for (int i = 0; i < state.range(0); ++i) {
    auto& sprite = engine::CreateObject("coin").Add<engine::SpriteRenderer>();
    sprite.sprite = coin;
    sprite.facesCamera = true;
    sprite.Owner().SetPosition(play.RandomPosition());
    all.push_back(&sprite);
  }
  engine::DrawList list;
  for (auto _ : state) {
    list.entries.clear();
    for (auto* sprite : all) sprite->Draw(*play.camera, list);
  }
}
BENCHMARK(DrawSprites)->Arg(500)->Unit(benchmark::kMicrosecond);

/// Destroys 600 blocks of stone at once, each of which drops pickups.
void Explode(benchmark::State& state) {
  Explorer play;
  // The block of 10 x 6 x 10 = 600 cells starts 30 above the player. The cells are looked up once
  // and refilled in each iteration.
  const engine::vec3 corner = play.player->Position() + engine::vec3(0, 30, 0);
  std::vector<Dunmarl::VoxelInfo> cells;
  for (int y = 0; y < 6; ++y)
    for (int x = 0; x < 10; ++x)
      for (int z = 0; z < 10; ++z)
        cells.push_back(Dunmarl::Engine::PositionToVoxelInfo(corner + engine::vec3(x, y, z)));
  for (auto _ : state) {
    // Placing the stone again and running the game for 0.1 seconds stay out of the time, which
    // covers only the destruction.
    state.PauseTiming();
    for (const auto& cell : cells) cell.SetVoxel(Dunmarl::Engine::usefulIDs.stoneBlockID, true);
    engine::Loop::Run(0.1);
    state.ResumeTiming();
    for (const auto& cell : cells) Dunmarl::Voxel::DestroyBlock(cell);
  }
  state.counters["things"] = double(engine::FindFirst<Pickups>()->Count());
}
BENCHMARK(Explode)->Unit(benchmark::kMillisecond);

/// 600 resources fly to the player. Measures the slowest frame until all have arrived.
void Gather(benchmark::State& state) {
  Explorer play;
  auto& pickups = *engine::FindFirst<Pickups>();
  auto& items = PlayerData::get().playerItems;
  for (int id = 0; id < 300; ++id) items.AddCraftable(id, 1);  // as after a long game
  for (auto _ : state) {
    // The remainder gives resources 0 to 8, so 600 drops contain each of them 66 or 67 times.
    for (int i = 0; i < 600; ++i)
      Pickups::Drop(ResourcePickup(i % 9), play.player->Position(), engine::vec3(0));
    double slowest = 0;
    while (pickups.Count() > 0) {
      const auto start = std::chrono::steady_clock::now();
      engine::Loop::Frame(1.0 / 60);
      const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
      slowest = std::max(slowest, passed.count());
    }
    // One iteration reports its slowest frame instead of its total, so the result is the mean of
    // these maxima.
    state.SetIterationTime(slowest);
  }
}
// The count is fixed because the reported time is much shorter than the real one, and the library
// would otherwise choose far too many iterations.
BENCHMARK(Gather)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);
}  // namespace
