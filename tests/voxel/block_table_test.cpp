// Checks the rules that every block of the game must follow.
#include "engine/core/resources.h"
#include "engine/graphics/texture.h"
#include "tests/engine/fixture.h"
#include "voxel/behaviours/auto_connection_rails_voxel_events.h"
#include "voxel/behaviours/template_spawner_voxel_events.h"
#include "voxel/behaviours/voxel_door_open_close.h"
#include "voxel/types/block_file.h"
#include "voxel/types/collectible_voxel.h"

using namespace Dunmarl;

namespace {
// Loads all block files of the game and indexes their blocks by id for the tests below. A faulty
// file or a repeated id is reported in the constructor, so it fails every test of this fixture.
class BlockTable : public EngineTest {
 protected:
  BlockTable() {
    engine::Resources::MountContent();
    files = engine::LoadAll<BlockFile>("blocks");
    for (const auto& file : files) {
      // Expectations are used here because a fatal ASSERT can't return from a constructor.
      EXPECT_EQ(file->Problems(), 0) << file->path << "\n" << log;
      for (Voxel* block : file->Blocks()) {
        // If the id is taken, emplace keeps the earlier block, which lets the message name both.
        EXPECT_TRUE(blocks.emplace(block->index, block).second)
            << block->VName << " has the id of " << blocks[block->index]->VName;
      }
    }
  }
  std::vector<std::shared_ptr<BlockFile>> files;
  // Sorted by id, so the last entry has the largest one. The pointers refer to blocks of `files`,
  // which is declared first and therefore destroyed later.
  std::map<int, Voxel*> blocks;
};

TEST_F(BlockTable, BlockIdsInStoredWorldsNeverChange) {
  const std::pair<int, const char*> fixed[] = {{0, "Air"},
                                               {1, "Dirt"},
                                               {2, "Grass"},
                                               {5, "Stone"},
                                               {6, "Oak trunk"},
                                               {9, "Oak leaves"},
                                               {12, "Water"},
                                               {41, "Snow"},
                                               {67, "Jungle leaves"},
                                               {68, "Spruce leaves"},
                                               {69, "Jungle trunk"},
                                               {72, "Spruce trunk"},
                                               {74, "Paving stones"},
                                               {101, "Sand"},
                                               {159, "Tall grass"},
                                               {262, "Animals"},
                                               {771, "Road"},
                                               {772, "Road line"},
                                               {1118, "Blueprint"},
                                               {1277, "Chest"},
                                               {1555, "Ice"}};
  for (auto [id, name] : fixed) {
    // This has to be fatal, because operator[] would insert a null block for a missing id and the
    // next line would read through it.
    ASSERT_TRUE(blocks.contains(id)) << name;
    EXPECT_EQ(blocks[id]->VName, name);
  }
  for (int flower : {140, 141, 150, 151, 152, 153, 154, 155, 156, 157, 158, 159})
    EXPECT_TRUE(blocks.contains(flower) && blocks[flower]->isThatFlower) << flower;
  // Larger ids can't be written into a chunk's text.
  EXPECT_LT(blocks.rbegin()->first, 0xD800);
}

TEST_F(BlockTable, EveryBlockUsesPaintedTiles) {
  auto sheet = engine::Load<engine::Texture>("blocks/sheet");
  ASSERT_TRUE(sheet);
  // A tile is 32 by 32 pixels and counts as painted if at least one pixel isn't fully transparent.
  // For example, i = 33 is the pixel in column 1 and row 1 of the tile.
  auto painted = [&](engine::vec2 tile) {
    for (int i = 0; i < 32 * 32; ++i)
      if (sheet->Get(int(tile.x) * 32 + i % 32, int(tile.y) * 32 + i / 32).a) return true;
    return false;
  };
  for (auto [id, block] : blocks) {
    if (block->editorOnly) continue;
    for (engine::vec2 tile : block->VTexture) {
      // Fatal, so that painted() doesn't look up pixels outside the sheet of 32 by 32 tiles.
      ASSERT_TRUE(tile.x >= 0 && tile.x < 32 && tile.y >= 0 && tile.y < 32) << block->VName;
      EXPECT_TRUE(painted(tile)) << block->VName;
    }
    bool item = block->Owner().Get<CollectibleVoxel>();
    // Air and collectible items must have neither tiles nor a mesh; every other block needs at
    // least one of them.
    EXPECT_EQ(!block->VTexture.empty() || block->VMesh, id != 0 && !item) << block->VName;
    EXPECT_EQ(block->VMaterial != nullptr, id != 0) << block->VName;
    EXPECT_EQ(block->VCustomMesh, block->VMesh != nullptr) << block->VName;
    // The texture coordinates are moved only if a custom mesh also names tiles. A mesh without
    // tiles keeps its own coordinates.
    EXPECT_EQ(block->moveUvsByVTexture, block->VCustomMesh && !block->VTexture.empty());
  }
  EXPECT_FALSE(painted({0, 0})) << "the tile of blocks that only the editor shows";
}

TEST_F(BlockTable, EveryBlockInTheInventoryHasAnIcon) {
  std::map<Voxel::Category, int> count;
  for (auto [id, block] : blocks) {
    // Blocks without a category are left out, so they need neither a name nor an icon.
    if (block->blockCategory == Voxel::Category::none) continue;
    ++count[block->blockCategory];
    EXPECT_FALSE(block->VName.empty()) << id;
    // Cubes, plants and doors use their tile as the icon. Other blocks need a rendered icon.
    bool byTile =
        !block->VCustomMesh || block->isThatFlower || block->Owner().Get<VoxelDoorOpenClose>();
    EXPECT_EQ(block->useCustomSprite, !byTile) << block->VName << ": run build-icons";
  }
  // Blocks must turn up in exactly five categories, so this number has to change when a category
  // is added or emptied.
  EXPECT_EQ(count.size(), 5u);
}

TEST_F(BlockTable, BlocksHaveConsistentMeshesCollidersAndBehaviours) {
  for (auto [id, block] : blocks) {
    SCOPED_TRACE(block->VName);
    auto* behaviour = block->Owner().Get<VoxelEvents>();
    EXPECT_EQ(behaviour != nullptr, id != 0);
    // The greedy mesher draws no faces for a transparent cube, so it would look like a hole.
    EXPECT_TRUE(block->VTransparency != Transparency::transparent || id == 0 || block->VCustomMesh);
    if (block->isThatFlower) {
      EXPECT_EQ(block->VColliderType, ColliderType::cube) << "can't be aimed at";
      EXPECT_LE(block->VColliderHeight, 0.2f) << "can't be stepped over";
    }
    // Air has no behaviour, and the checks below would read through null.
    if (!behaviour) continue;
    // hasStartBehaviour runs the behaviour at each mesh rebuild. A connecting block would then
    // change cells, which triggers the next rebuild, and so on forever.
    if (auto* family = block->Owner().Get<AutoConnectionVoxelEvents>()) {
      EXPECT_FALSE(block->hasStartBehaviour);
      EXPECT_GE(family->blockConnectionsID.size(), 6u);
      for (int shape : family->blockConnectionsID) {
        ASSERT_TRUE(blocks.contains(shape));
        // Each shape must list the same family, in the same order, whichever shape the block has
        // at the moment. If one list differed, a block could change into a shape that leads to
        // other blocks.
        EXPECT_EQ(blocks[shape]->Owner().Get<AutoConnectionVoxelEvents>()->blockConnectionsID,
                  family->blockConnectionsID);
      }
    } else {
      // typeid looks through the pointer, so this is the name of the actual class and not of
      // VoxelEvents.
      std::string type = engine::DottedName(typeid(*behaviour));
      bool attaches = false;
      // A behaviour needs hasStartBehaviour exactly if its class name contains one of these words:
      // VoxelDoorOpenClose matches "Door", for instance. A new behaviour that must run at mesh
      // rebuilds has to match a word here, or its block fails the test.
      for (const char* other : {"TemplateSpawner", "Switch", "Torch", "Door", "ChangeClothes",
                                "Chest", "Blueprint", "MobsSpawner"})
        attaches |= type.find(other) != type.npos;
      EXPECT_EQ(block->hasStartBehaviour, attaches) << type;
    }
  }
}
}  // namespace
