// Tests of block behaviours, with the game's own blocks and some test blocks.
#include "engine/bodies/colliders.h"
#include "engine/graphics/air.h"
#include "engine/graphics/camera.h"
#include "engine/store/store.h"
#include "ports/made_from_block.h"
#include "ports/survival.h"
#include "tests/voxel/world.h"
#include "voxel/behaviours/auto_connection_rails_voxel_events.h"
#include "voxel/behaviours/door_trigger.h"
#include "voxel/behaviours/one_time_save_transform_spawner_voxel_events.h"
#include "voxel/behaviours/one_time_spawner_events.h"
#include "voxel/behaviours/spawn_template.h"
#include "voxel/behaviours/switch_voxel_events.h"
#include "voxel/behaviours/voxel_door_open_close.h"
#include "voxel/core/free_blocks.h"
#include "voxel/types/collectible_voxel.h"

using namespace Dunmarl;
using engine::vec3;

namespace {
/// Records the id of the block that it was spawned from.
struct TestVehicle : engine::Component, MadeFromBlock {
  int block = 0;
  DESCRIBE(TestVehicle, engine::Component, block)
  void InitAfterSpawnByPlayer(std::uint16_t id) override { block = id; }
};
REGISTER_COMPONENT(TestVehicle)

class BlockBehaviours : public VoxelTest {
 protected:
  // The block ids come from the game's own files. Rail shapes follow Rails in the numbering, so
  // the tests write Rails + 1 for 351, and Slope, 359, is Rails + 9.
  static constexpr int Fence = 330, Railing = 336, Wall = 342, Rails = 350, Slide = 360;
  static constexpr int Slope = 359, OakDoor = 370, Torch = 380, LampOff = 1279, LampOn = 1280;

  // Builds a world from the game's blocks plus the test blocks. The template must exist before
  // StartWorld, because the setup callback hands it to the spawners.
  BlockBehaviours() {
    engine::Resources::MountContent();
    vehicle =
        engine::Template::FromText("<object name='Vehicle'> <TestVehicle/> </object>", "test");
    files = engine::LoadAll<BlockFile>("blocks");
    // These ids must stay unused by the game's files, as a world in which two blocks share an id
    // doesn't start.
    files.push_back(BlockFile::FromText(R"(<blocks>
        <Voxel index="2000"> <OneTimeVehicleSpawnerEvents/> </Voxel>
        <Voxel index="2001" isPlacingInWater="true"> <OneTimeBoatSpawnerEvents/> </Voxel>
        <Voxel index="2002" hasStartBehaviour="true"> <TrainSpawnerVoxelEvents/> </Voxel>
        <Voxel index="2003"> <SpawnTemplate canSpawnOnTracks="350, 352"/> </Voxel>
        <Voxel index="2004">
          <LootableVoxelEvents lootId="202" quantityMin="2" quantityMax="2"/>
        </Voxel>
        <Voxel index="2005"> <TransformingBlock changeForVoxel="5" possiblity="1"/> </Voxel>
      </blocks>)",
                                        "test"));
    // Get gives null for a block without the component, so the lambda ignores null. It is generic
    // because it serves two unrelated spawner types.
    auto hasVehicle = [&](auto* behaviour) {
      if (behaviour) behaviour->templateToSpawn = vehicle;
    };
    StartWorld([&](Engine& engine) {
      // The default test blocks use ids that the game's files use too, such as 1 and 5, so they
      // have to go first.
      engine.lVoxels.clear();
      for (const auto& file : files)
        for (Voxel* block : file->Blocks()) {
          engine.lVoxels.push_back({*block, nullptr, 0});
          hasVehicle(block->Owner().Get<OneTimeSpawnerEvents>());
          hasVehicle(block->Owner().Get<OneTimeSaveTransformSpawnerVoxelEvents>());
          if (auto* train = block->Owner().Get<SpawnTemplate>()) train->trainTemplate = vehicle;
        }
    });
    Enter({0, 0, 0});
  }

  static bool Place(int x, int y, int z, int block) {
    return Voxel::PlaceBlock(Cell(x, y, z), block);
  }
  /// Returns a cell's block id and rotation.
  static std::pair<int, int> At(int x, int y, int z) {
    return {Cell(x, y, z).GetVoxel(), Cell(x, y, z).GetVoxelRotation()};
  }
  // Lights and door triggers are counted only after this call. It covers just the chunk at the
  // origin; a cell such as x = 19 needs its own PrepareChunk call.
  static void Rebuild() { PrepareChunk(*ChunkAt(0, 0, 0), true); }
  template <class T>
  static int CountInWorld() {
    return int(engine::FindAll<T>().size());
  }

  // Keeps the loaded files alive for the whole test, since Blocks() hands out raw pointers.
  std::vector<std::shared_ptr<BlockFile>> files;
  std::shared_ptr<engine::Template> vehicle;
};
using Pair = std::pair<int, int>;

// Tries all 16 sets of neighbours for each family. It measures the resulting mesh instead of
// comparing ids, so any combination of shape and rotation passes if it reaches the right sides.
TEST_F(BlockBehaviours, FencesConnectOnlyToTheirNeighbours) {
  // Bit i of `around` stands for steps[i]. For example, 5 is binary 0101 and puts neighbours at +z
  // and -z.
  const Index steps[4] = {{0, 0, 1}, {1, 0, 0}, {0, 0, -1}, {-1, 0, 0}};
  for (int family : {Fence, Railing, Wall})
    for (int around = 0; around < 16; ++around) {
      SCOPED_TRACE(engine::Join(family, " with neighbours ", around));
      // In a corner of the chunk, so that some neighbours are in other chunks.
      Place(0, 3, 0, family);
      for (int i = 0; i < 4; ++i)
        if (around >> i & 1) Place(steps[i].x, 3, steps[i].z, family);

      VoxelInfo cell = Cell(0, 3, 0);
      // The vertices are stored unrotated, so they must be turned like the cell before they are
      // compared with world directions.
      engine::quat turn = engine::FromEuler({0, cell.GetVoxelFinalRotationInDegrees(), 0});
      for (int i = 0; i < 4; ++i) {
        float reach = 0;
        // The dot product is how far a vertex extends towards this side. A cell's face is 0.5 from
        // its centre, so a reach above 0.49 means that the mesh touches it, with some room for
        // rounding.
        for (const auto& vertex : cell.GetVoxelType().VMesh->vertices)
          reach = std::max(reach, glm::dot(turn * vertex.position, steps[i].ToVector3()));
        EXPECT_EQ(reach > 0.49f, (around >> i & 1) == 1) << "side " << i;
      }
      // The neighbours go before the centre block, which must then fall back to the family's first
      // id, the shape without connections.
      for (auto step : steps) Voxel::DestroyBlock(Cell(step.x, 3, step.z));
      EXPECT_EQ(At(0, 3, 0).first, family) << "alone again";
      Voxel::DestroyBlock(cell);
    }
}

TEST_F(BlockBehaviours, RailsFormASlopeToARailOneLevelHigher) {
  Place(2, 0, 2, Rails);
  Place(3, 0, 2, Rails);
  Place(4, 1, 2, Rails);
  EXPECT_EQ(At(3, 0, 2), Pair(Slope, 3));
  auto* rails = Cell(3, 0, 2).GetVoxelType().Owner().Get<AutoConnectionRailsVoxelEvents>();
  // The second direction leads from (3, 0, 2) to (4, 1, 2), the raised rail.
  EXPECT_EQ(rails->GetInOutDirections(3)[1], vec3(1, 1, 0)) << "up to the right";
  Voxel::DestroyBlock(Cell(4, 1, 2));
  EXPECT_EQ(At(3, 0, 2).first, Rails + 1);
}

// Rails one or two cells above another rail are refused, and three cells above is the first height
// allowed.
TEST_F(BlockBehaviours, RailsAreRefusedAboveOtherRailsAndBesideASlope) {
  Place(2, 0, 2, Rails);
  EXPECT_FALSE(Place(2, 1, 2, Rails));
  EXPECT_FALSE(Place(2, 2, 2, Rails));
  EXPECT_TRUE(Place(2, 3, 2, Rails));
  Place(7, 0, 2, Rails);
  Place(8, 0, 2, Rails);
  Place(9, 1, 2, Rails);
  // Gives the cell some content, to show that a refused placement leaves it unchanged.
  Put(8, 0, 3, 20);
  EXPECT_FALSE(Place(8, 0, 3, Rails)) << "beside a slope";
  EXPECT_EQ(At(8, 0, 3).first, 20);
}

TEST_F(BlockBehaviours, RotatingARailJunctionSwitchesItsTrack) {
  Place(5, 0, 5, Rails);
  for (Index neighbor : {Index(5, 0, 6), Index(5, 0, 4), Index(6, 0, 5)})
    Place(neighbor.x, 0, neighbor.z, Rails);
  std::vector<int> ids;
  for (int i = 0; i < 4; ++i) {
    // The id is recorded before each turn, so the list starts with the junction's first shape, and
    // its fourth entry shows that three turns lead back to it.
    ids.push_back(At(5, 0, 5).first);
    // Each shape is a block of its own, so the behaviour is looked up again after every change of
    // id.
    VoxelEventsInstancesCache::GetInstanceForVoxelId(ids.back())->OnBlockRotate(Cell(5, 0, 5));
  }
  EXPECT_EQ(ids, (std::vector{Rails + 4, Rails + 6, Rails + 7, Rails + 4}));
}

TEST_F(BlockBehaviours, SlidePipesDontBranch) {
  for (int x : {2, 3, 4}) EXPECT_TRUE(Place(x, 0, 2, Slide));
  // This pipe would give the middle one a third neighbour. The pipe at x = 5 only lengthens the
  // end and is accepted.
  EXPECT_FALSE(Place(3, 0, 3, Slide));
  EXPECT_EQ(At(3, 0, 3).first, 0);
  EXPECT_TRUE(Place(5, 0, 2, Slide));
}

TEST_F(BlockBehaviours, DoorsOpenAndClose) {
  Place(3, 0, 3, OakDoor);
  VoxelInfo cell = Cell(3, 0, 3);
  auto* door = VoxelEventsInstancesCache::GetInstanceForVoxelId(OakDoor);
  door->OnBlockRotate(cell);
  EXPECT_EQ(At(3, 0, 3), Pair(OakDoor, 1));
  EXPECT_FALSE(door->OnMouseDown(AddButton, cell)) << "no item is used up";
  // An open door shows its own rotation plus one: it was turned to 1, so it reads 2 while open.
  EXPECT_EQ(At(3, 0, 3), Pair(OakDoor, 2));
  // The rotation to store stays 1, so opening a door doesn't count as turning it.
  EXPECT_EQ(cell.chunk->RotationsToStore()[cell.rawIndex()], 1);
  door->OnMouseDown(AddButton, cell);
  EXPECT_EQ(At(3, 0, 3), Pair(OakDoor, 1));
  door->OnMouseDown(AddButton, cell);
  // Turning the open door raises its own rotation from 1 to 2 and closes it. If it were still
  // open, it would read 3.
  door->OnBlockRotate(cell);
  EXPECT_EQ(At(3, 0, 3), Pair(OakDoor, 2)) << "closed, and turned once";
  // A new door in the same cell is closed, although the old one was open.
  door->OnMouseDown(AddButton, cell);
  door->OnMouseDown(DigButton, cell);
  EXPECT_EQ(At(3, 0, 3).first, 0);
  Place(3, 0, 3, OakDoor);
  EXPECT_FALSE(cell.chunk->GetDoorState(cell.rawIndex()));
}

TEST_F(BlockBehaviours, AimingAtTheUpperHalfOfADoorFindsItsCell) {
  Place(3, 0, 3, OakDoor);
  // Stands in for the part of the door mesh that sticks out into the cell above: a child of the
  // chunk with a collider and a ChunkExtension.
  engine::Object& upperHalf = engine::CreateObject("mesh", &ChunkAt(0, 0, 0)->Owner());
  upperHalf.SetPosition({3, 1, 3});
  upperHalf.Add<engine::BoxCollider>();
  upperHalf.Add<ChunkExtension>();
  VoxelInfo aimed = Engine::VoxelRaycast({3, 1, 0}, engine::Forward, 5, false);
  EXPECT_EQ(aimed, Cell(3, 0, 3));
  // The adjacent cell keeps the height of the hit, y = 1, although the aimed cell is at y = 0.
  EXPECT_EQ(aimed.Adjacent(), Cell(3, 1, 2));
}

TEST_F(BlockBehaviours, ObjectsAttachedToABlockDisappearWithIt) {
  Place(3, 0, 3, Torch);
  Place(5, 0, 3, OakDoor);
  // The second rebuild shows that attached objects are replaced and don't pile up.
  for (int i = 0; i < 2; ++i) {
    Rebuild();
    EXPECT_EQ(CountInWorld<engine::Light>(), 1);
    ASSERT_EQ(CountInWorld<DoorTrigger>(), 1);
    EXPECT_EQ(engine::FindFirst<DoorTrigger>()->voxelInfo, Cell(5, 0, 3));
  }
  Voxel::DestroyBlock(Cell(3, 0, 3));
  Rebuild();
  EXPECT_EQ(CountInWorld<engine::Light>(), 0);
}

TEST_F(BlockBehaviours, TorchesGoOutInWaterButLanternsDont) {
  constexpr int Lantern = 381;
  Put(3, 0, 3, 12);
  Put(3, 1, 3, 12);
  EXPECT_FALSE(Place(3, 0, 3, Torch));
  EXPECT_EQ(At(3, 0, 3).first, 12) << "the water stays";
  EXPECT_TRUE(Place(3, 0, 3, Lantern));
  Rebuild();
  EXPECT_EQ(CountInWorld<engine::Light>(), 1);
  EXPECT_TRUE(Place(8, 0, 3, Torch));
  Put(8, 1, 3, 12);
  Rebuild();
  // The one light left is the lantern's, which still burns with water above it.
  EXPECT_EQ(CountInWorld<engine::Light>(), 1) << "water above puts it out";
}

TEST_F(BlockBehaviours, LampsSwitchOnAndOff) {
  Place(3, 0, 3, LampOff);
  for (int expected : {LampOn, LampOff}) {
    // Switching changes the block id, so each pass needs the behaviour of the block that is there
    // now.
    auto* lamp = VoxelEventsInstancesCache::GetInstanceForVoxelId(Cell(3, 0, 3).GetVoxel());
    engine::As<SwitchVoxelEvents>(lamp)->Switch(Cell(3, 0, 3));
    EXPECT_EQ(At(3, 0, 3).first, expected);
    Rebuild();
    EXPECT_EQ(CountInWorld<engine::Light>(), expected == LampOn);
  }
}

TEST_F(BlockBehaviours, PlacingAVehicleBlockSpawnsTheVehicle) {
  EXPECT_TRUE(Place(3, 0, 3, 2000));
  // The block turns into the vehicle, so its cell stays empty.
  EXPECT_EQ(At(3, 0, 3).first, 0);
  auto* car = engine::FindFirst<TestVehicle>();
  ASSERT_TRUE(car);
  EXPECT_EQ(car->block, 2000);
  EXPECT_EQ(car->Owner().Position(), vec3(3, 2, 3));
  Frame();
  EXPECT_EQ(CountInWorld<TestVehicle>(), 1) << "it isn't a child of the chunk";

  // The first car must be gone at once, or FindFirst below could return it instead of the new one.
  engine::DestroyNow(&car->Owner());
  constexpr int Roof = 2;
  for (int x = 8; x <= 14; ++x)
    for (int z = 8; z <= 14; ++z) Put(x, Roof, z, 5);
  EXPECT_TRUE(Place(11, 0, 11, 2000));
  // The roof's underside is at 2 - 0.5 = 1.5. Without the roof the vehicle would appear at y = 2,
  // inside it.
  EXPECT_LT(engine::FindFirst<TestVehicle>()->Owner().Position().y, Roof - 0.5f);
}

TEST_F(BlockBehaviours, BoatsSpawnOnTheSurfaceOfTheWater) {
  for (int y : {0, 1, 2}) Put(3, y, 3, 12);
  EXPECT_FALSE(Place(3, 2, 3, 2001)) << "no water above";
  EXPECT_EQ(At(3, 2, 3).first, 12);
  EXPECT_TRUE(Place(3, 0, 3, 2001));
  EXPECT_EQ(At(3, 0, 3).first, 12);
  ASSERT_EQ(CountInWorld<TestVehicle>(), 1);
  // The block went in at y = 0, but the boat appears above the top water cell at y = 2, so its
  // height follows the water column and not the placed cell.
  EXPECT_EQ(engine::FindFirst<TestVehicle>()->Owner().Position(), vec3(3, 3.6f, 3));
}

TEST_F(BlockBehaviours, ATrainSpawnsOnceForEachBlock) {
  Place(3, 0, 3, Rails);
  Place(3, 0, 4, Rails);
  Place(3, 1, 3, 2002);
  Rebuild();
  Pass(2);
  Rebuild();
  // 4.9 seconds have passed since the first rebuild, and the next step makes it 5.1. The train
  // must appear in between, so the second rebuild may neither restart the wait nor begin another.
  Pass(2.9);
  EXPECT_EQ(CountInWorld<TestVehicle>(), 0);
  Pass(0.2);
  ASSERT_EQ(CountInWorld<TestVehicle>(), 1);
  EXPECT_EQ(At(3, 1, 3).first, 0);
  vec3 along = engine::FindFirst<TestVehicle>()->Owner().Forward();
  // The rails run along z, and the train may face either way.
  EXPECT_NEAR(std::abs(along.z), 1, 1e-5);

  // If the game ends before the world is saved, the block is still there when it is loaded again.
  Put(3, 1, 3, 2002);
  Rebuild();
  Pass(6);
  EXPECT_EQ(CountInWorld<TestVehicle>(), 1);
  EXPECT_EQ(At(3, 1, 3).first, 0);

  // A block that the player places again spawns another train, and so does one at the same index of
  // another chunk.
  Place(3, 1, 3, 2002);
  // x = 19 is cell 19 - 16 = 3 of the next chunk, the same position within its chunk as (3, 1, 3).
  Place(19, 1, 3, 2002);
  Rebuild();
  PrepareChunk(*ChunkAt(1, 0, 0), true);
  Pass(6);
  EXPECT_EQ(CountInWorld<TestVehicle>(), 3);
}

TEST_F(BlockBehaviours, TrainsSpawnOnlyOnRailsAndFaceAlongThem) {
  auto* held = VoxelEventsInstancesCache::GetInstanceForVoxelId(2003);
  auto* train = engine::As<SpawnTemplate>(held);
  EXPECT_FALSE(train->Spawn(Cell(3, -1, 3)));
  // The block itself can't be placed in an empty cell; it only serves to spawn a train on rails.
  EXPECT_FALSE(Place(3, 0, 3, 2003));
  // Expected heading for each rail rotation from 0 to 3. Rotations 1 and 3 share the heading 180.
  const float angles[] = {90, 180, 270, 180};
  for (int turn = 0; turn < 4; ++turn) {
    Cell(3, 0, 3).chunk->SetVoxel(3, 0, 3, Rails, true, turn);
    ASSERT_TRUE(train->Spawn(Cell(3, 0, 3)));
    auto* spawned = engine::FindFirst<TestVehicle>();
    vec3 expected = engine::FromEuler({0, angles[turn], 0}) * engine::Forward;
    EXPECT_LT(glm::length(spawned->Owner().Forward() - expected), 1e-5f) << turn;
    engine::DestroyNow(&spawned->Owner());
  }
}

TEST_F(BlockBehaviours, ADestroyedBlockDropsLootUnlessItCostNothing) {
  auto dig = [] {
    Place(3, 0, 3, 2004);
    Voxel::DestroyBlock(Cell(3, 0, 3));
  };
  dig();
  EXPECT_EQ(CountInWorld<CollectibleVoxel>(), 0) << "the player can't collect items in this mode";
  // Nothing takes this object as an argument: its construction alone puts the mode into effect for
  // the rest of the test.
  struct : Survival {
    bool hasUseForItems() override { return true; }
  } game;
  Place(3, 0, 3, 2004);
  // The mark belongs to the placed block, so it has to be set after placing.
  MarkAsFree(Cell(3, 0, 3));
  Voxel::DestroyBlock(Cell(3, 0, 3));
  EXPECT_EQ(CountInWorld<CollectibleVoxel>(), 0)
      << "placing and digging it would give endless food";
  // The same cell now drops loot, so the mark went away with the block that had it.
  dig();
  auto items = engine::FindAll<CollectibleVoxel>();
  // Minimum and maximum are both 2 in the test block, which makes the random quantity fixed.
  ASSERT_EQ(items.size(), 2u);
  for (auto* item : items) {
    vec3 from = item->Owner().Position() - vec3(3, 0, 3);
    EXPECT_EQ(item->id, 202);
    EXPECT_FLOAT_EQ(from.y, 0.45f);
    EXPECT_LE(std::max(std::abs(from.x), std::abs(from.z)), 1.5f);
  }
}

TEST_F(BlockBehaviours, ATransformingBlockChangesWhenItIsPlaced) {
  // A possiblity of 1 makes the change certain, so the test doesn't depend on chance.
  EXPECT_TRUE(Place(3, 0, 3, 2005));
  EXPECT_EQ(At(3, 0, 3).first, 5);
}
}  // namespace
