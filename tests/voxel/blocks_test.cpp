/*
 * Tests the basic rules of blocks in a small world with a few test blocks: how block files are
 * read, how blocks are placed, dug and notified, and how water flows. Most tests set up cells with
 * Put, act through Voxel::PlaceBlock, Voxel::DestroyBlock or a behaviour's OnMouseDown, and then
 * read the cells back. The Blocks fixture adds a layer of grass and a TestPlayer, which implements
 * the ports for the player, drops and pets, so that a test can see what the game was told. The
 * water tests at the end build their own terrain on top of it.
 */
#include "ports/drops.h"
#include "ports/pets.h"
#include "ports/player_port.h"
#include "tests/voxel/world.h"
#include "voxel/behaviours/collider_events_sender.h"
#include "voxel/store/chunk_text.h"
#include "voxel/types/collectible_voxel.h"

using namespace Dunmarl;

// For tests that only read block files and need no world.
struct BlockFiles : EngineTest {};

TEST_F(VoxelTest, UnusedBlockIdsReferToAir) {
  EXPECT_EQ(Engine::Blocks.size(), 31u);
  for (int id : {3, 31, 65535}) EXPECT_EQ(Engine::GetVoxelType(id).index, 0);
  // Compares addresses: an unknown id must give the very same template as air, not just an equal
  // one.
  EXPECT_EQ(&Engine::GetVoxelTemplate(65535), &Engine::GetVoxelTemplate(0));
  EXPECT_EQ(Engine::Traits[5].solidHeight, 1);
  EXPECT_EQ(Engine::Traits[12].solidHeight, 0);
}

TEST_F(VoxelTest, TheWorldDoesntStartIfTwoBlocksHaveTheSameId) {
  // The callback runs before the blocks are registered, so the world starts with block 1 listed
  // twice.
  StartWorld([](Engine& engine) { engine.lVoxels.push_back(engine.lVoxels[1]); });
  EXPECT_NE(log.find("Two blocks have the id 1"), log.npos) << log;
  EXPECT_FALSE(Engine::Initialized);
}

TEST_F(VoxelTest, AMaterialIndexOutOfRangeIsReported) {
  // The fixture has already started a world with valid indices, which must not have logged
  // anything about them.
  EXPECT_EQ(log.find("material index"), log.npos) << log;
  blocks->Blocks()[1]->VSubmeshIndex = -1;
  blocks->Blocks()[2]->VSubmeshIndex = 7;
  StartWorld();
  EXPECT_NE(log.find("Voxel 1 has a material index lower than 0"), log.npos) << log;
  EXPECT_NE(log.find("Voxel 2 has the material index 7"), log.npos) << log;
}

TEST_F(VoxelTest, EachFaceOfABlockUsesItsOwnTile) {
  auto file = BlockFile::FromText(
      "<blocks> <Voxel index='1' VCustomSides='true' VTexture='1 1, 2 2, 3 3'/>"
      "<Voxel index='2' VTexture='4 4, 5 5'/> <Voxel index='3' VCustomSides='true'/> </blocks>",
      "test");
  // The x coordinate is enough to tell the tiles apart, since each tile in this file has a
  // different one.
  auto x = [&](int block, int facing) {
    return Engine::GetTextureOffset(*file->Blocks()[block], facing).x;
  };
  EXPECT_EQ(x(0, 1), 2);
  // Facing 5 lies beyond the three listed tiles, so the last one is used.
  EXPECT_EQ(x(0, 5), 3);
  // Without VCustomSides every facing uses the first tile, here 4 and not 5. A block without tiles
  // gets 0.
  EXPECT_EQ(x(1, 1), 4);
  EXPECT_EQ(x(2, 1), 0);
}

TEST_F(BlockFiles, ABlockInheritsTheAttributesOfItsFile) {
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
  // Bell names a behaviour of its own, so the default one isn't added. Block 8 names none and gets
  // it.
  EXPECT_FALSE(bell.Owner().Get<DefaultVoxelEvents>());
  EXPECT_TRUE(file->Blocks()[1]->Owner().Get<DefaultVoxelEvents>());
}

TEST_F(VoxelTest, ErrorsInABlockFileAreLoggedWithTheirLine) {
  auto file = BlockFile::FromText("<blocks>\n<Voxel index='1' VNam='x'/>\n<Voxel/></blocks>", "f");
  EXPECT_EQ(file->Problems(), 2);
  EXPECT_NE(log.find("f:2"), log.npos) << log;
  EXPECT_NE(log.find("f:3"), log.npos) << log;
}

TEST_F(BlockFiles, TheGamesBlockFilesHaveNoErrorsAndUniqueIds) {
  engine::Resources::MountContent();
  std::map<int, std::string> blocks;
  for (const auto& file : engine::LoadAll<BlockFile>("blocks")) {
    EXPECT_EQ(file->Problems(), 0) << file->path;
    for (Voxel* block : file->Blocks()) {
      EXPECT_LT(block->index, FirstForbiddenId) << block->VName;
      // try_emplace keeps the first name if the id is taken, so the message can show both blocks.
      auto [first, isNew] = blocks.try_emplace(block->index, block->VName);
      EXPECT_TRUE(isNew) << block->index << " is " << first->second << " and " << block->VName;
    }
  }
  for (int needed : {0, 1, 2, 5, 12, 41, 101, 771, 772, 1555})
    EXPECT_TRUE(blocks.contains(needed)) << needed;
}

TEST(Rotations, TurnClockwiseInQuarterTurns) {
  using namespace RotationsUtility;
  EXPECT_EQ(RotateFacing(Facing::forward, 1), Facing::right);
  EXPECT_EQ(RotateFacing(Facing::left, 1), Facing::forward);
  EXPECT_EQ(RotateFacing(Facing::up, 3), Facing::up);
  EXPECT_EQ(RotateMeshRotation(2, MeshRotation::left), MeshRotation::right);
  // 255 is 63 full turns and three quarter turns, so it acts as one quarter turn back.
  EXPECT_EQ(RotateMeshRotation(255, MeshRotation::none), MeshRotation::left);
  EXPECT_EQ(MeshRotationToDegrees(MeshRotation::right), 90);
}

namespace {
/// A player with a camera, who counts the placed blocks and records the dropped ones.
struct TestPlayer : PlayerPort, Drops, Pets {
  engine::Object& camera = engine::CreateObject("camera");
  int placed = 0;
  std::vector<int> drops;
  VoxelInfo petCell;
  bool found = false;

  const engine::Object* Eyes() override { return &camera; }
  void BlockPlaced() override { ++placed; }
  void Spawn(std::uint16_t block, engine::vec3) override { drops.push_back(block); }
  // Assigns the result of the comparison, so `found` tells only about the latest dig. Returning
  // true claims the dig for the pet.
  bool DigUp(const VoxelInfo& cell, engine::vec3) override { return found = cell == petCell; }
};
}  // namespace

/// A chunk of air with a layer of grass at y = 4.
class Blocks : public VoxelTest {
 protected:
  // The chunk has to be there before its cells can be set. Grass covers only x and z from 0 to 7,
  // a quarter of the chunk's area.
  Blocks() {
    ChunkManager::SpawnChunkFromServer({0, 0, 0});
    for (int x = 0; x < 8; ++x)
      for (int z = 0; z < 8; ++z) Put(x, 4, z, 2);
  }
  int At(int x, int y, int z) { return Cell(x, y, z).GetVoxel(); }
  TestPlayer player;
};

TEST_F(Blocks, ARotatableBlockFacesThePlayerWhoPlacesIt) {
  // The larger horizontal part of the view decides and the height is ignored: (0.2, -0.5, -0.8)
  // points mostly to -z and gives 2. In a tie, such as (0.6, 0, 0.6), z wins.
  std::pair<engine::vec3, int> cases[] = {{{0.2f, -0.5f, -0.8f}, 2},
                                          {{-0.9f, 0, 0.3f}, 3},
                                          {{0.9f, 0, -0.3f}, 1},
                                          {{0.6f, 0, 0.6f}, 0},
                                          {{0.3f, 0, 0.9f}, 0}};
  for (auto [view, rotation] : cases) {
    player.camera.SetRotation(engine::LookRotation(view));
    EXPECT_TRUE(Voxel::PlaceBlock(Cell(3, 5, 3), 25));
    EXPECT_EQ(Cell(3, 5, 3).GetVoxelRotation(), rotation) << view.x << " " << view.z;
    Put(3, 5, 3, 30);
    // Block 5 can't rotate, so it gets rotation 0 whatever the view is, even where a turned block
    // stood before.
    Voxel::PlaceBlock(Cell(3, 5, 3), 5);
    EXPECT_EQ(Cell(3, 5, 3).GetVoxelRotation(), 0);
    Put(3, 5, 3, 0);
  }
}

TEST_F(Blocks, PlaceBlockReturnsWhetherTheBlockWasPlaced) {
  player.placed = 0;
  EXPECT_FALSE(Voxel::PlaceBlock(Cell(3, 5, 3), 26)) << "algae in the air";
  EXPECT_EQ(At(3, 5, 3), 0);
  // No chunk is loaded at x = 99, so there is no cell to place into.
  EXPECT_FALSE(Voxel::PlaceBlock(Cell(99, 0, 0), 5));
  Put(4, 5, 3, 25);
  for (int block : {5, 12}) EXPECT_FALSE(Voxel::PlaceBlock(Cell(4, 5, 3), block)) << block;
  EXPECT_EQ(At(4, 5, 3), 25) << "the lantern must stay";
  // Refused placements must not be reported to the player port.
  EXPECT_EQ(player.placed, 0);
  Put(3, 5, 3, 12);
  EXPECT_TRUE(Voxel::PlaceBlock(Cell(3, 5, 3), 26));
  EXPECT_EQ(player.placed, 1);
}

TEST_F(Blocks, GrassBelowASolidBlockBecomesDirt) {
  Voxel::PlaceBlock(Cell(1, 5, 1), 5);
  // Block 20 isn't solid in this sense, so the grass below it survives.
  Voxel::PlaceBlock(Cell(2, 5, 2), 20);
  EXPECT_EQ(At(1, 4, 1), 1);
  EXPECT_EQ(At(2, 4, 2), 2);
}

TEST_F(Blocks, AFlowerBreaksWithTheBlockBelowAndCanBeBuiltOver) {
  Put(1, 5, 1, 30);
  Voxel::DestroyBlock(Cell(1, 4, 1));
  EXPECT_EQ(At(1, 5, 1), 0);
  // The flower is dropped first, so it breaks before the grass below it is gone.
  EXPECT_EQ(player.drops, (std::vector{30, 2}));

  Put(2, 5, 2, 30);
  ExampleInventory::HeldBlock = 5;
  auto* flower = VoxelEventsInstancesCache::GetInstanceForVoxelId(30);
  // The held block replaces the flower itself instead of going against the aimed face.
  EXPECT_TRUE(flower->OnMouseDown(AddButton, Cell(2, 5, 2)));
  EXPECT_EQ(At(2, 5, 2), 5);
}

TEST_F(Blocks, ABlockIsPlacedAgainstTheAimedFaceEvenInTheNextChunk) {
  ChunkManager::SpawnChunkFromServer({1, 0, 0});
  Put(15, 5, 3, 5);
  // Both indices are relative to chunk (0, 0, 0). x = 16 is past its last cell, 15, and must be
  // resolved to cell 0 of the next chunk.
  VoxelInfo aimed({15, 5, 3}, {16, 5, 3}, *ChunkAt(0, 0, 0));
  ExampleInventory::HeldBlock = 1;
  auto* stone = VoxelEventsInstancesCache::GetInstanceForVoxelId(5);
  EXPECT_TRUE(stone->OnMouseDown(AddButton, aimed));
  EXPECT_EQ(At(16, 5, 3), 1);
  EXPECT_TRUE(stone->OnMouseDown(DigButton, aimed));
  EXPECT_EQ(At(15, 5, 3), 0);
}

TEST_F(Blocks, ABuriedPetIsFoundOnlyByDiggingInItsCell) {
  ChunkManager::SpawnChunkFromServer({1, 0, 0});
  // Cell 3 of the next chunk has the same index within its chunk as (3, 4, 3), so a comparison
  // that ignored the chunk would find the pet too early.
  Put(16 + 3, 4, 3, 2);
  player.petCell = Cell(16 + 3, 4, 3);
  Voxel::DestroyBlock(Cell(3, 4, 3));
  EXPECT_FALSE(player.found);
  Voxel::DestroyBlock(player.petCell);
  EXPECT_TRUE(player.found);
  // Two blocks were dug but only one was dropped: the dig that finds the pet gives no block.
  EXPECT_EQ(player.drops.size(), 1u);
}

TEST_F(Blocks, BlockBehavioursWorkAfterTheWorldIsReloaded) {
  auto* before = VoxelEventsInstancesCache::GetInstanceForVoxelId(5);
  // Destroys the cached behaviour, so the lookup after the restart must supply a new one and not
  // the old pointer.
  engine::DestroyNow(&before->Owner());
  StartWorld();
  ChunkManager::SpawnChunkFromServer({0, 0, 0});
  Put(1, 1, 1, 5);
  auto* stone = VoxelEventsInstancesCache::GetInstanceForVoxelId(5);
  ASSERT_TRUE(stone);
  EXPECT_TRUE(stone->OnMouseDown(DigButton, Cell(1, 1, 1)));
  EXPECT_EQ(At(1, 1, 1), 0);
}

namespace {
// Global, because the block file creates the Footsteps component and the test has no object of its
// own to read from.
std::string visits;
class Footsteps : public VoxelEvents {
 public:
  DESCRIBE(Footsteps, VoxelEvents)
  void OnBlockEnter(engine::Object&, const VoxelInfo&) override { visits += "enter "; }
  void OnBlockStay(engine::Object&, const VoxelInfo&) override { visits += "stay "; }
};
REGISTER_COMPONENT(Footsteps)
}  // namespace

TEST_F(Blocks, ABlockIsNotifiedWhenAnObjectEntersAndStays) {
  auto file = BlockFile::FromText("<b> <Voxel index='40'> <Footsteps/> </Voxel> </b>", "test");
  Engine::SetBlock(40, *file->Blocks()[0], 0);
  Put(1, 1, 1, 40);
  engine::Object& walker = engine::CreateObject("walker");
  walker.SetPosition({1, 1, 1});
  walker.Add<ColliderEventsSender>();
  visits.clear();
  Pass(0.06);
  // Entering is reported once, and the later notifications are all stays.
  EXPECT_EQ(visits, "enter stay stay ");
}

TEST_F(Blocks, ADroppedItemIsDestroyedBelowTheWorld) {
  engine::Ref<engine::Object> item = engine::CreateObject("item");
  item->Add<CollectibleVoxel>();
  // The limit lies between -63.9 and -64.5. The Ref turns false once its object is destroyed.
  item->SetPosition({0, -63.9f, 0});
  Frame();
  EXPECT_TRUE(item);
  item->SetPosition({0, -64.5f, 0});
  Frame();
  EXPECT_FALSE(item);
}

// Water

TEST_F(Blocks, PouredWaterFillsAPool) {
  for (int x = 0; x < 8; ++x)  // a pool two cells deep, with a hole in its bottom
    for (int z = 0; z < 8; ++z)
      for (int y : {5, 6})
        if (x == 0 || z == 0 || x == 7 || z == 7) Put(x, y, z, 5);
  // The hole is one cell deep. Stone below it and around that cell keeps the water from running
  // out.
  Put(3, 4, 3, 0);
  Put(3, 3, 3, 5);
  for (int side : {-1, 1}) {
    Put(3 + side, 3, 3, 5);
    Put(3, 3, 3 + side, 5);
  }
  player.placed = 0;
  EXPECT_TRUE(Voxel::PlaceBlock(Cell(1, 5, 1), 12));
  // The corner opposite the source is reached, and so is the hole, but (1, 6, 1) above the source
  // stays dry: water spreads sideways and down, never up.
  EXPECT_EQ(At(6, 5, 6), 12);
  EXPECT_EQ(At(3, 4, 3), 12);
  EXPECT_EQ(At(1, 6, 1), 0);
  EXPECT_EQ(player.placed, 1);

  Voxel::DestroyBlock(Cell(7, 5, 3));  // opens a gap in the pool's wall
  // The gap fills from the pool beside it, without being counted as a placement.
  EXPECT_EQ(At(7, 5, 3), 12);
  EXPECT_EQ(player.placed, 1) << "the player didn't place that water";
  Put(5, 10, 5, 5);
  Put(5, 9, 5, 12);
  Voxel::DestroyBlock(Cell(5, 10, 5));
  EXPECT_EQ(At(5, 10, 5), 0) << "water doesn't rise";
}

/// Counts the cells with water in all chunks.
static int CountWater() {
  int cells = 0;
  for (const auto& [index, chunk] : ChunkManager::Chunks)
    cells += int(std::ranges::count(chunk->VoxelData, 12));
  return cells;
}

TEST_F(Blocks, PouredWaterRunsDownAHillAsABrook) {
  for (int x = 0; x < 8; ++x)  // a hill with three steps down to flat ground
    for (int z = 0; z < 8; ++z)
      for (int y = 5; y <= 5 + (5 - x) / 2; ++y) Put(x, y, z, 5);
  for (int i = 0; i < 64; ++i) {
    ChunkManager::SpawnChunkFromServer({i % 8 - 4, 0, i / 8 - 4});
    ChunkManager::SpawnChunkFromServer({i % 8 - 4, -1, i / 8 - 4});
  }
  // A flower in the brook's path, which the water must wash away.
  Put(3, 7, 4, 30);
  Voxel::PlaceBlock(Cell(1, 8, 4), 12);
  // The lowest free cell above the ground for each x, one above the stone or grass.
  constexpr int Surface[] = {8, 8, 7, 7, 6, 6, 6, 5};
  for (int x = 1; x < 8; ++x) EXPECT_EQ(At(x, Surface[x], 4), 12) << x;
  EXPECT_EQ(At(1, 8, 5), 0);
  // The grass ends at x = 7, so the water drops from y = 5 past the edge.
  EXPECT_EQ(At(8, 0, 4), 12) << "it falls from the edge";
  // Leaves room for the brook and its fall, but not for a flood over the hill or the ground.
  EXPECT_LT(CountWater(), 40);
}

TEST_F(Blocks, TheSeaFloodsAllConnectedSpaceOverSeveralFrames) {
  for (int i = 0; i < 36; ++i) ChunkManager::SpawnChunkFromServer({i % 6, 0, i / 6});
  // Empties the whole level, including the fixture's grass, so that nothing takes up room in the
  // final count.
  for (const auto& [index, chunk] : ChunkManager::Chunks)
    if (index.y == 0) std::ranges::fill(chunk->VoxelData, 0);
  constexpr int Deep = 16 * 16 * 12;  // the number of a chunk's cells below the sea's surface
  for (int x = 0; x < 16; ++x)
    for (int y = 0; y < 12; ++y)
      for (int z = 0; z < 16; ++z) ChunkAt(0, 0, 0)->SetVoxelSimple(x, y, z, 12);
  manager->StartChunkSpawning();
  // The cell is just across the border from the sea, in its top layer. Digging the block there
  // lets the water in.
  Put(16, 11, 3, 5);
  Voxel::DestroyBlock(Cell(16, 11, 3));
  // The full flood would cover more than 107000 cells, so this shows that the work was split and
  // didn't finish within the call.
  EXPECT_LT(CountWater(), 60000) << "a great flood takes some frames";
  engine::DestroyNow(&ChunkAt(5, 0, 5)->Owner());  // a chunk is unloaded during the flood
  for (int i = 0; i < 5; ++i) Frame();
  // All 35 remaining chunks are full up to y = 11 and no higher: 35 * 3072 = 107520 cells. The
  // flood must get past the destroyed chunk without stopping.
  EXPECT_EQ(CountWater(), 35 * Deep);
}
