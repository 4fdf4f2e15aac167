/*
 * Checks the land shown beyond the loaded chunks, and the ground that hides things behind it. The
 * fixture generates a plain with one step in it, moves a player across it and runs frames until
 * chunks and far land are finished. The tests then look at the bounds of all visible meshes: one
 * layer at a position is right, none is a gap, and two mean that a chunk and the far land overlap.
 * The last two tests use no far land, but feed handmade chunks to a `SolidGround` and ask whether
 * it hides a box from an eye.
 */
#include "voxel/stream/far_land.h"

#include "common/scene/camera_handle.h"
#include "tests/voxel/world.h"

namespace {
using namespace Dunmarl;
using engine::vec3;

/// Generates flat ground whose top layer is at y = 5, and at y = 13 from x = 96 on.
class TestPlain : public TerrainGenerator {
 public:
  DESCRIBE(TestPlain, TerrainGenerator)
  void GenerateVoxelData(int, ChunkCells& chunk) override {
    // Heights are compared in world coordinates, so chunks below the ground are filled completely
    // and chunks above it stay empty. Chunk 6 starts at cell 6 * 16 = 96, whose left side is at x
    // = 95.5.
    for (int z = 0; z < 16; ++z)
      for (int y = 0; y < 16 && chunk.InWorld(0, y, 0).y <= (chunk.ChunkIndex.x < 6 ? 5 : 13); ++y)
        for (int x = 0; x < 16; ++x) chunk.SetVoxelSimple(x, y, z, 5);
  }
};

class FarLandTest : public VoxelTest {
 protected:
  FarLandTest() {
    Engine::TerrainGenerator = object->Add<TestPlain>();
    FarLand::ViewDistance = 150;
    farLand = object->Add<FarLand>();
    camera = engine::CreateObject("camera").Add<engine::Camera>();
    camera->Owner().Add<CameraHandle>();
    player->Add<ChunkLoader>();
    // Spawning starts last, when the generator, the far land and the player's loader are in place.
    manager->StartChunkSpawning();
  }
  // The distance is static and would otherwise carry over into later tests.
  ~FarLandTest() override { FarLand::ViewDistance = 45; }

  // Runs a single frame, so the land around the new position may still be unfinished. Call
  // `Arrive` to wait for it.
  void GoTo(vec3 position) {
    player->SetPosition(position);
    Frame();
  }
  void Arrive() {
    // The limit turns land that never completes into a failed check instead of an endless loop.
    for (int frame = 0; frame < 10000 && (!farLand->Complete() || manager->SpawningChunks());
         ++frame)
      Frame();
    Frame();
  }
  /// Counts the visible meshes that cover a position, seen from above.
  static int Layers(float x, float z) {
    int count = 0;
    for (engine::Model* model : engine::FindAll<engine::Model>()) {
      engine::Bounds box = model->WorldBounds();
      // The point takes its height from the box itself, so only x and z decide. Hidden meshes
      // don't count.
      count += model->visible && box.Contains({x, box.center.y, z});
    }
    return count;
  }
  /// Returns the height of the highest visible mesh that covers a position.
  static float Top(float x, float z) {
    // Stays at minus infinity if nothing covers the position, which fails a comparison with a real
    // height.
    float top = -INFINITY;
    for (engine::Model* model : engine::FindAll<engine::Model>())
      if (engine::Bounds box = model->WorldBounds();
          model->visible && box.Contains({x, box.center.y, z}))
        top = std::max(top, box.Max().y);
    return top;
  }

  engine::Ref<FarLand> farLand;
  engine::Ref<engine::Camera> camera;
  engine::Ref<engine::Object> player = engine::CreateObject("player");
};

TEST_F(FarLandTest, AllLandWithinTheViewDistanceIsShownOnce) {
  GoTo({8, 20, 8});
  Arrive();
  for (vec3 position : {vec3(8, 20, 8), vec3(40, 20, 8), vec3(200, 20, -170)}) {
    GoTo(position);
    Arrive();
    // Samples have whole coordinates while cells end at halves, so none lies on a border where two
    // boxes meet. The radius of 140 stays 10 inside the view distance.
    for (float x = -140; x <= 140; x += 7)
      for (float z = -140; z <= 140; z += 7)
        if (x * x + z * z < 140 * 140) {
          ASSERT_EQ(Layers(position.x + x, position.z + z), 1)
              << position.x + x << " " << position.z + z;
        }
  }
}

TEST_F(FarLandTest, NoGapOpensInTheLandWhileThePlayerMoves) {
  GoTo({8, 20, 8});
  Arrive();
  // The player moves 4 per frame, up to x = 244, and never waits for the land. Overlaps are
  // accepted meanwhile, so the check asks for at least one layer.
  for (int step = 0; step < 60; ++step) {
    GoTo({8 + 4.0f * float(step), 20, 8});
    farLand->OnLateFrame();  // chunks are unloaded after a frame was drawn
    for (float offset = -100; offset <= 100; offset += 10)
      ASSERT_GE(Layers(player->Position().x + offset, 8.25f), 1) << step << ", " << offset;
  }
}

TEST_F(FarLandTest, TheCameraSeesOnlyAsFarAsTheLandIsFinished) {
  GoTo({8, 20, 8});
  EXPECT_LT(camera->farClip, 50);
  Arrive();
  // The view isn't expected to reach its full range as soon as the land is complete, so it gets
  // more frames. A shorter distance, as set below, must apply within one frame.
  for (int frame = 0; frame < 200; ++frame) Frame();
  EXPECT_EQ(camera->farClip, 150);
  FarLand::ViewDistance = 60;
  Frame();
  EXPECT_EQ(camera->farClip, 60);
}

TEST_F(FarLandTest, ATowerIsVisibleFromFarAway) {
  GoTo({8, 20, 8});
  Arrive();
  for (int y = 6; y < 30; ++y)
    for (int x : {4, 5})
      for (int z : {4, 5}) Put(x, y, z, 5);
  Frame();
  GoTo({140, 20, 8});
  Arrive();
  // With the chunk unloaded, the far land alone can show the tower.
  EXPECT_FALSE(ChunkAt(0, 0, 0));
  // The highest cell is y = 29 and ends at 29.5. The tolerance leaves room for coarser shapes.
  EXPECT_NEAR(Top(5, 5), 29.5f, 1);
}

TEST_F(FarLandTest, LandThatIsChangedFromAfarIsShownOnce) {
  GoTo({8, 20, 8});
  Arrive();
  // This chunk is loaded only because the one beside it needs its cells.
  const int edge = Engine::ChunkSpawnDistance + 1, side = Engine::ChunkSideLength;
  ASSERT_TRUE(ChunkAt(edge, 0, 0));
  Put(edge * side + 3, 5, 8, 0);
  Frame();
  Frame();
  EXPECT_EQ(Layers(float(edge * side) + 8.25f, 8.25f), 1);
  // The player goes from chunk 0 to chunk 1, which brings chunk `edge` from one beyond the spawn
  // distance to just within it.
  GoTo({float(side) + 8, 20, 8});
  Arrive();
  EXPECT_TRUE(ChunkAt(edge + 1, 0, 0)) << "a chunk within the distance needs all its neighbours";
  EXPECT_EQ(Layers(float(edge * side) + 8.25f, 8.25f), 1);
}

TEST_F(FarLandTest, SidesAreDrawnOnlyDownToTheGroundBeforeThem) {
  GoTo({8, 20, 8});
  Arrive();
  // If no side face is found, these stay infinite and the checks at the end fail.
  float low = INFINITY, high = -INFINITY;
  for (engine::Model* model : engine::FindAll<engine::Model>())
    if (engine::Bounds box = model->WorldBounds();
        model->visible && box.Min().x > 63 && std::abs(box.center.z - 8) < 32)
      for (const engine::Vertex& vertex : model->mesh->vertices)
        if (vertex.normal.x < 0) {
          const vec3 corner(model->Owner().Matrix() * engine::vec4(vertex.position, 1));
          // The step is the one place where a side may look left. A side at the border of a mesh
          // would have another x.
          EXPECT_NEAR(corner.x, 95.5f, 0.01f);
          low = std::min(low, corner.y);
          high = std::max(high, corner.y);
        }
  // The side spans from the top of the lower ground, 5 + 0.5, to that of the higher ground, 13 +
  // 0.5.
  EXPECT_NEAR(low, 5.5f, 0.01f);
  EXPECT_NEAR(high, 13.5f, 0.01f);
}

TEST_F(VoxelTest, GroundHidesWhatLiesBehindIt) {
  SolidGround ground;
  ChunkCells chunk;
  // The ground's top layer is at y = 5, and a wall from x = 32 to 33 reaches up to y = 14.
  auto read = [&](int x, int z, bool gap) {
    // One chunk is refilled for each read. Its y index is 0, so heights in the chunk are also
    // heights in the world.
    chunk.Reset({x, 0, z}, 16);
    for (int cell = 0; cell < 4096; ++cell) {
      const Index at = chunk.IndexOf(cell);
      if (at.y <= 5 || (x == 2 && at.x < 2 && at.y <= 14 && !(gap && at.z == 8)))
        chunk.SetVoxelSimple(cell, 5);
    }
    return ground.Read(chunk);
  };
  for (int x = 0; x < 6; ++x)
    for (int z = -4; z < 4; ++z) EXPECT_FALSE(read(x, z, false));
  // The wall's top is at 14.5, about 24 away from the eye. A line of sight over it has climbed to
  // about 23 at x = 64, above a box of height 16 but below one of height 25.
  const vec3 eye{8, 8, 8};
  auto box = [](float top, float x = 64) {
    return engine::Bounds::Between({x, 0, 0}, {x + 16, top, 16});
  };
  EXPECT_TRUE(ground.Hides(eye, box(16)));
  EXPECT_FALSE(ground.Hides(eye, box(25))) << "it rises above the wall";
  EXPECT_FALSE(ground.Hides(eye, box(10, 17))) << "it stands before the wall";
  EXPECT_FALSE(ground.Hides({8, 20, 8}, box(16))) << "the eye looks over the wall";
  EXPECT_FALSE(ground.Hides({8, 3, 8}, box(16))) << "the eye is inside the ground";
  // The gap is at z = 8, straight ahead of the eye. `Read` returned false for all chunks above,
  // and returns true now that the ground hides less.
  EXPECT_TRUE(read(2, 0, true)) << "a gap makes the wall lower";
  EXPECT_FALSE(ground.Hides(eye, box(16)));
}

TEST_F(VoxelTest, CrownsHideWhatLiesBehindThemAndTheGroundBelow) {
  SolidGround ground;
  ChunkCells chunk;
  // A roof from y = 9 to 14 hangs over x = 32 and 33. Behind it, the ground rises from y = 5 to 11.
  auto read = [&](int x, int z, bool hole) {
    chunk.Reset({x, 0, z}, 16);
    for (int cell = 0; cell < 4096; ++cell) {
      const Index at = chunk.IndexOf(cell);
      const bool roof = x == 2 && at.x < 2 && at.y >= 9 && at.y <= 14;
      // The hole goes through the whole roof at z = 8, again in line with the eye.
      if (at.y <= (x < 3 ? 5 : 11) || (roof && !(hole && at.z == 8))) chunk.SetVoxelSimple(cell, 5);
    }
    ground.Read(chunk);
  };
  ground.MoveTo({0, 0, 0});
  for (int x = 0; x < 6; ++x)
    for (int z = -4; z < 4; ++z) read(x, z, false);
  // A line of sight that slips under the roof is below 8.5 at x = 33.5, so it is still below 9
  // where the ground rises to 11.5 at x = 47.5. Roof and ground together cover the box.
  const vec3 eye{8, 8, 8};
  const auto box = engine::Bounds::Between({80, 0, 0}, {96, 16, 16});
  EXPECT_FALSE(ground.Hides(eye, box)) << "crowns may look smaller there";
  // The roof is about 24 away from the eye and the near side of the box 72, both less than 80.
  ground.SetCrownDistance(80);
  EXPECT_TRUE(ground.Hides(eye, box));
  EXPECT_FALSE(ground.Hides({8, 20, 8}, box)) << "the eye looks over the roof";
  EXPECT_FALSE(ground.Hides({32, 12, 8}, box)) << "the eye is inside the roof";
  read(2, 0, true);
  EXPECT_FALSE(ground.Hides(eye, box)) << "the roof has a hole";
}

}  // namespace
