#include "tests/voxel/world.h"
#include "voxel/behaviours/voxel_events.h"

using namespace Dunmarl;

TEST_F(VoxelTest, TheTableHasNoGaps) {
  StartWorld();
  EXPECT_EQ(Engine::Blocks.size(), 31u);
  for (int id : {3, 31, 65535}) EXPECT_EQ(Engine::GetVoxelType(id).index, 0);
  EXPECT_EQ(&Engine::GetVoxelTemplate(65535), &Engine::GetVoxelTemplate(0));
  EXPECT_TRUE(Engine::Traits[5].solidCube);
  EXPECT_FALSE(Engine::Traits[12].solidCube);
}

TEST_F(VoxelTest, TwoBlocksOfOneIdStopTheStart) {
  engine->lVoxels.push_back(engine->lVoxels[1]);
  StartWorld();
  EXPECT_NE(log.find("Two blocks have the id 1"), log.npos) << log;
  EXPECT_FALSE(Engine::Initialized);
}

TEST(BlockFile, TheRecordSaysWhatABlockIs) {
  auto file = BlockFile::FromText(R"(<blocks blockCategory="organic" canRotate="true">
    <Voxel index="7" VName="Bell" canRotate="false" VTexture="1 2, 3 4"> <VoxelEvents/> </Voxel>
    <Voxel index="8"/>
  </blocks>)",
                                  "test");
  ASSERT_EQ(file->Blocks().size(), 2u);
  EXPECT_EQ(file->Problems(), 0);
  Voxel& bell = *file->Blocks()[0];
  EXPECT_EQ(bell.Owner().Name(), "block_7");
  EXPECT_EQ(bell.blockCategory, Voxel::Category::organic);
  EXPECT_FALSE(bell.canRotate);
  EXPECT_EQ(bell.VTexture[1], engine::vec2(3, 4));
  EXPECT_FALSE(bell.Owner().Get<DefaultVoxelEvents>());
  EXPECT_TRUE(file->Blocks()[1]->Owner().Get<DefaultVoxelEvents>());
}

TEST_F(VoxelTest, MistakesInABlockFileAreNamedWithTheirLine) {
  auto file = BlockFile::FromText("<blocks>\n<Voxel index='1' VNam='x'/>\n<Voxel/></blocks>", "f");
  EXPECT_EQ(file->Problems(), 2);
  EXPECT_NE(log.find("f:2"), log.npos) << log;
  EXPECT_NE(log.find("f:3"), log.npos) << log;
}
