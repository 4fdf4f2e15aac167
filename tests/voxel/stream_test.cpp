/*
 * Checks which chunks are loaded, meshed and unloaded as the player moves, and when listeners and
 * the mesh creator hear of it. Enter puts the player into a chunk; other tests spawn single chunks
 * with SpawnChunkFromServer and run the frames themselves. A chunk that is still Fresh counts as
 * not yet meshed.
 */
#include <chrono>
#include <thread>

#include "tests/voxel/world.h"

using namespace Dunmarl;

TEST_F(VoxelTest, ChunksLoadAroundThePlayerWithTheirNeighbours) {
  Enter({0, 0, 0});
  auto meshed = [](int x, int y, int z) { return ChunkAt(x, y, z) && !ChunkAt(x, y, z)->Fresh; };
  EXPECT_TRUE(meshed(3, 0, 0));
  EXPECT_TRUE(meshed(0, 3, 0));
  // (3, 0, 1) is the square root of 10 away, about 3.16, and so just out of reach.
  EXPECT_FALSE(meshed(3, 0, 1));
  EXPECT_FALSE(meshed(0, 4, 0));
  EXPECT_TRUE(ChunkAt(0, 4, 0)) << "its cells are needed, but no mesh";
  EXPECT_EQ(ChunkManager::Chunks.size(), 401u);
  EXPECT_EQ(std::ranges::count_if(ChunkManager::Chunks, [](auto& c) { return !c.second->Fresh; }),
            203);
}

TEST_F(VoxelTest, FarChunksAreUnloaded) {
  Enter({0, 0, 0});
  Enter({-1, 0, 0});
  EXPECT_TRUE(ChunkAt(3, 0, 0)) << "4 chunks away, and already spawned";
  EXPECT_TRUE(ChunkAt(4, 0, 0) == nullptr || !ChunkAt(4, 0, 0)->Spawned);
  // One step further, (3, 0, 0) is 5 chunks away and no longer kept.
  Enter({-2, 0, 0});
  EXPECT_FALSE(ChunkAt(3, 0, 0));
}

TEST_F(VoxelTest, FarChunksDontLoadWhileTheGameIsPaused) {
  engine::Clock::SetScale(0);
  Enter({0, 0, 0});
  EXPECT_FALSE(ChunkAt(3, 0, 0));
  engine::Clock::SetScale(1);
  for (int i = 0; i < 3; ++i) Frame();
  EXPECT_TRUE(ChunkAt(3, 0, 0));
}

namespace {
class SlowMachine : public engine::Component {
 public:
  DESCRIBE(SlowMachine, engine::Component)
  void OnFrame() override { std::this_thread::sleep_for(std::chrono::milliseconds(30)); }
};
}  // namespace

TEST_F(VoxelTest, ChunksLoadEvenAtALowFrameRate) {
  // Makes the 30 ms that SlowMachine sleeps in a frame count as passed time.
  engine::Clock::UseRealTime();
  object->Add<SlowMachine>();
  Enter({0, 0, 0});
  ASSERT_TRUE(ChunkAt(0, 0, 0));
  EXPECT_FALSE(ChunkAt(0, 0, 0)->Fresh);
}

TEST_F(VoxelTest, ListenersHearOfAChunkOnlyOnceTheChunkBelowItIsLoaded) {
  // Multisets, so that a chunk announced twice would be noticed.
  std::multiset<Index> came, went;
  ChunkManager::ChunkSpawned.Add(*manager, [&](Chunk& chunk) { came.insert(chunk.ChunkIndex); });
  ChunkManager::ChunkDespawned.Add(*manager, [&](Chunk& chunk) { went.insert(chunk.ChunkIndex); });
  manager->StartChunkSpawning();
  ChunkManager::SpawnChunkFromServer({0, 1, 0});
  Frame();
  EXPECT_TRUE(came.empty());
  ChunkManager::SpawnChunkFromServer({0, 0, 0});
  Frame();
  // The chunk at y = 0 isn't announced itself, as none is loaded below it.
  EXPECT_EQ(came, (std::multiset{Index(0, 1, 0)}));
  ChunkAt(0, 1, 0)->FlagToRemove();
  Frame();
  EXPECT_EQ(went, came);
}

TEST_F(VoxelTest, AChunkWithoutAMeshIsUnloadedAfterItsTimeout) {
  StartWorld([](Engine& engine) { engine.lChunkTimeout = 0.5f; });
  ChunkManager::SpawnChunkFromServer({0, 0, 0});
  Pass(0.4);
  EXPECT_TRUE(ChunkAt(0, 0, 0));
  Pass(0.2);
  EXPECT_FALSE(ChunkAt(0, 0, 0));
}

namespace {
/// The chunks for which TestMesher was asked to build a mesh.
std::vector<Index> meshed;
class TestMesher : public engine::Component, public IMeshCreator {
 public:
  DESCRIBE(TestMesher, engine::Component)
  void Init() override {}
  void InitSubmeshArrays(std::span<const std::shared_ptr<engine::Material>>, Chunk&) override {}
  void Generate(Chunk& chunk, bool) override { meshed.push_back(chunk.ChunkIndex); }
  void LogSizes() override {}
};
}  // namespace

TEST_F(VoxelTest, AMeshIsRebuiltAfterAChangeOrWhenANeighbourLoads) {
  Engine::MeshCreator = object->Add<TestMesher>();
  manager->StartChunkSpawning();
  Chunk& chunk = ChunkManager::SpawnChunkFromServer({0, 0, 0});
  chunk.DisableMesh = false;
  // The list is shared by the whole program, so earlier requests are dropped first.
  meshed.clear();
  Put(5, 5, 5, 1);
  Put(6, 5, 5, 1);
  Frame();
  Frame();
  // Two changes before the same frame lead to one rebuild.
  EXPECT_EQ(meshed, std::vector{Index(0, 0, 0)});
  ChunkManager::SpawnChunkFromServer({1, 0, 0});
  Frame();
  Frame();
  // The second request comes from the arrival of the neighbour at x = 1.
  EXPECT_EQ(meshed, (std::vector{Index(0, 0, 0), Index(0, 0, 0)}));
}
