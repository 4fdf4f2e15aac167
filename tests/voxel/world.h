// A small world of blocks for a test.
#pragma once

#include "tests/engine/fixture.h"
#include "voxel/core/engine.h"
#include "voxel/types/block_file.h"

/// Has the blocks air (0), dirt (1), grass (2), stone (5), water (12), glass (20) and a flower
/// (30).
class VoxelTest : public EngineTest {
 protected:
  VoxelTest() {
    blocks = Dunmarl::BlockFile::FromText(R"(<blocks>
      <Voxel index="0" VTransparency="transparent" VColliderType="none"/>
      <Voxel index="1"/>
      <Voxel index="2" isItSomeKindOfGrass="true"/>
      <Voxel index="5"/>
      <Voxel index="12" VTransparency="overlay" VColliderType="none"/>
      <Voxel index="20" VTransparency="semiTransparent"/>
      <Voxel index="30" isThatFlower="true" VTransparency="transparent"/>
    </blocks>)",
                                          "blocks of the test");
    object = engine::CreateObject("Engine");
    object->SetActive(false);
    manager = object->Add<Dunmarl::ChunkManager>();
    manager->ChunkObject = engine::Template::FromText(
        "<object name='Chunk' layer='Terrain'> <Chunk/> <Model/> </object>", "chunk of the test");
    engine = object->Add<Dunmarl::Engine>();
    for (Dunmarl::Voxel* block : blocks->Blocks()) engine->lVoxels.push_back({*block, nullptr, 0});
  }
  void StartWorld() { object->SetActive(true); }

  std::shared_ptr<Dunmarl::BlockFile> blocks;
  engine::Ref<engine::Object> object;
  engine::Ref<Dunmarl::ChunkManager> manager;
  engine::Ref<Dunmarl::Engine> engine;
};
