// The world of blocks: generating, storing, entering and changing it. A frame time includes the
// drawing, at 1280 x 720.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <ctime>
#include <filesystem>

#include "engine/core/clock.h"
#include "engine/core/scene.h"
#include "engine/device.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/window.h"
#include "engine/store/store.h"
#include "ports/world_folders.h"
#include "voxel/core/engine.h"
#include "voxel/store/chunk_data_files.h"
#include "voxel/store/chunk_text.h"
#include "worlds/storage/files_loader.h"

namespace {
using namespace Dunmarl;
using engine::vec3;

double Milliseconds(clockid_t clock = CLOCK_MONOTONIC) {
  timespec now;
  clock_gettime(clock, &now);
  return now.tv_sec * 1e3 + now.tv_nsec / 1e6;
}

/// Stores a world as the game does.
struct StoredWorld : FilesLoader {
  std::string GetCurrentPath() override { return "/bench"; }
};

/// The scene of a world, with a camera in place of the player.
class World {
 public:
  World() {
    engine::Loop::Reset();
    engine::Device::SetDataFolder(folder_);
    if (!engine::Store::Open()) throw std::runtime_error("The store can't be opened");
    engine::Window::Open("bench", 1280, 720, true);
    engine::Resources::MountContent();
    engine::Clock::UseRealTime();
    Engine::ResetWorld();
    engine::Scenes::LoadNow("Gameplay");
    engine::DestroyNow(engine::FindTagged("Player"));
    player = engine::CreateObject("player");
    player->SetPosition({8, 30, 8});
    player->Add<engine::Camera>().farClip = 45;
    Frame();
  }
  ~World() {
    engine::Loop::Reset();
    engine::Window::Close();
    engine::Device::SetDataFolder("");
    std::filesystem::remove_all(folder_);
  }

  /// Lets the player enter the world, and runs frames until all chunks around are loaded.
  void Enter() {
    player->Add<ChunkLoader>();
    Engine::ChunkManagerInstance->StartChunkSpawning();
    do Frame();
    while (Engine::ChunkManagerInstance->SpawningChunks());
    for (int i = 0; i < 3; ++i) Frame();
  }

  /// Runs a frame, and calls `action` at its start.
  void Frame(const std::function<void()>& action = [] {}) {
    double start = Milliseconds(), work = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
    action();
    engine::Loop::Frame(std::max((start - last_) / 1000, 0.001));
    glFinish();
    last_ = start;
    longest_ = std::max(longest_, Milliseconds() - start);
    longestWork_ = std::max(longestWork_, Milliseconds(CLOCK_THREAD_CPUTIME_ID) - work);
  }
  /// Starts to measure the longest frame anew.
  void ResetLongest() { longest_ = longestWork_ = 0; }
  /// Reports the longest frame in milliseconds, and the longest processor time of the main thread
  /// in a frame, which other programs on the machine disturb less.
  void Report(benchmark::State& state) const {
    for (auto [name, value] : {std::pair("longestFrame", longest_), {"longestWork", longestWork_}})
      state.counters[name] = std::max<double>(state.counters[name], value);
  }

  engine::Ref<engine::Object> player;

 private:
  double longest_ = 0, longestWork_ = 0;
  StoredWorld stored_;
  std::string folder_ = std::filesystem::temp_directory_path() / "pebblewick-bench";
  double last_ = Milliseconds();
};

std::vector<Chunk*> AllChunks() {
  std::vector<Chunk*> all;
  for (const auto& [index, chunk] : ChunkManager::Chunks) all.push_back(chunk);
  return all;
}

void GenerateChunk(benchmark::State& state) {
  World world;
  ChunkCells chunk;
  int i = 0;
  for (auto _ : state) {
    ++i;
    chunk.Reset({i % 20, i / 20 % 3, i / 60}, 16);
    Engine::TerrainGenerator->Generate(chunk, false);
  }
}
BENCHMARK(GenerateChunk)->Unit(benchmark::kMicrosecond);

/// Encodes the chunks around the player one by one. The counter "bytes" is the average size of a
/// text.
void EncodeChunk(benchmark::State& state) {
  World world;
  world.Enter();
  auto chunks = AllChunks();
  std::size_t i = 0, bytes = 0;
  for (auto _ : state) {
    const Chunk& chunk = *chunks[i++ % chunks.size()];
    bytes += CompressData(chunk.VoxelData, chunk.VoxelRotation).size();
  }
  state.counters["bytes"] = benchmark::Counter(double(bytes), benchmark::Counter::kAvgIterations);
}
BENCHMARK(EncodeChunk)->Unit(benchmark::kMicrosecond);

void DecodeChunk(benchmark::State& state) {
  World world;
  world.Enter();
  std::vector<std::string> texts;
  for (Chunk* chunk : AllChunks())
    texts.push_back(CompressData(chunk->VoxelData, chunk->VoxelRotation));
  ChunkCells cells({0, 0, 0}, 16);
  std::size_t i = 0;
  for (auto _ : state)
    DecompressData(texts[i++ % texts.size()], cells.VoxelData, cells.VoxelRotation);
}
BENCHMARK(DecodeChunk)->Unit(benchmark::kMicrosecond);

/// The time until all chunks around the player are loaded.
void EnterWorld(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    auto world = std::make_unique<World>();
    world->ResetLongest();
    state.ResumeTiming();
    world->Enter();
    state.PauseTiming();
    world->Report(state);
    state.counters["chunks"] = double(ChunkManager::Chunks.size());
    world.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(EnterWorld)->Unit(benchmark::kMillisecond)->Iterations(3);

/// Flies straight ahead for ten seconds. Speed 0 measures the same view without loading chunks. The
/// counter "holes" counts chunks near the player that had no mesh yet.
void Fly(benchmark::State& state) {
  World world;
  world.Enter();
  world.ResetLongest();
  int holes = 0, frames = 0;
  for (auto _ : state) {
    double start = Milliseconds(), now = start;
    for (; now - start < 10000; now = Milliseconds(), ++frames) {
      world.player->SetPosition(vec3(8 + (now - start) / 1000 * state.range(0), 30, 8));
      world.Frame();
      Index at = Engine::PositionToChunkIndex(world.player->Position());
      for (int x = -2; x <= 2; ++x)
        for (int z = -2; z <= 2; ++z) {
          Chunk* chunk = ChunkManager::GetChunkComponent(at + Index(x, 0, z));
          holes += !chunk || chunk->Fresh;
        }
    }
  }
  world.Report(state);
  state.counters["frames"] = frames;
  state.counters["holes"] = holes;
}
BENCHMARK(Fly)->ArgName("speed")->Arg(0)->Arg(8)->Arg(25)->Iterations(1)->Unit(
    benchmark::kMillisecond);

/// Water flows into an empty cave of 60 x 12 x 60 cells.
void WaterIntoCave(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    auto world = std::make_unique<World>();
    world->Enter();
    for (int x = -30; x < 30; ++x)
      for (int y = -14; y < -2; ++y)
        for (int z = -30; z < 30; ++z) Engine::PositionToVoxelInfo(vec3(x, y, z)).SetVoxel(0, true);
    for (int i = 0; i < 3; ++i) world->Frame();
    world->ResetLongest();
    state.ResumeTiming();
    world->Frame([] {
      Voxel::PlaceBlock(Engine::PositionToVoxelInfo(vec3(0, -3, 0)),
                        Engine::usefulIDs.waterBlockID);
    });
    for (int i = 0; i < 10; ++i) world->Frame();
    state.PauseTiming();
    world->Report(state);
    world.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(WaterIntoCave)->Unit(benchmark::kMillisecond)->Iterations(3);

/// Destroys 600 blocks of the ground in one frame.
void Explosion(benchmark::State& state) {
  World world;
  world.Enter();
  world.ResetLongest();
  for (auto _ : state) {
    state.PauseTiming();
    auto forEachCell = [](auto visit) {
      for (int x = -5; x <= 5; ++x)
        for (int y = -5; y <= 5; ++y)
          for (int z = -5; z <= 5; ++z)
            if (x * x + y * y + z * z <= 27) visit(Engine::PositionToVoxelInfo(vec3(x, y, z)));
    };
    forEachCell([](const VoxelInfo& cell) { cell.SetVoxel(5, true); });
    world.Frame();
    state.ResumeTiming();
    world.Frame([&] { forEachCell(Voxel::DestroyBlock); });
  }
  world.Report(state);
}
BENCHMARK(Explosion)->Unit(benchmark::kMillisecond);

/// Saves a world in which all chunks around the player have changed. They belong to eight regions,
/// all of which are full.
void SaveWorld(benchmark::State& state) {
  World world;
  world.Enter();
  auto chunks = AllChunks();
  std::map<std::string, std::string> regions;
  for (int i = 0; i < 8; ++i) {
    Region region;
    for (std::size_t slot = 0; slot < region.slots.size(); ++slot) {
      const Chunk& chunk = *chunks[slot % chunks.size()];
      region.slots[slot] = CompressData(chunk.VoxelData, chunk.VoxelRotation);
    }
    regions[Index(-(i & 1), -(i >> 1 & 1), -(i >> 2)).ToString()] = region.ToText();
  }
  double bytes = 0;
  for (const auto& [name, text] : regions) bytes += text.size();
  WorldFolders::get().SaveRegions(Engine::WorldPath, std::move(regions));
  for (Chunk* chunk : chunks) chunk->isDirty = true;
  world.ResetLongest();
  for (auto _ : state) {
    for (Chunk* chunk : chunks) chunk->SetVoxelSimple(0, chunk->GetVoxelSimple(0) ^ 1);
    Engine::SaveWorld();
    do world.Frame();
    while (ChunkDataFiles::SavingChunks);
  }
  world.Report(state);
  state.counters["megabytes"] = bytes / 1e6;
}
BENCHMARK(SaveWorld)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
