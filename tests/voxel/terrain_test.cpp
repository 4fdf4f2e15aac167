/*
 * Checks the blocks that terrain generators put into chunks: ground, sea, streets, lakes, chests,
 * trees and cities, and the texts for blueprints, city records and terrain settings. TerrainTest
 * generates a chunk when a cell of it is first read, so a generator must be set up before the
 * first call of At or ChunkAt; later changes of its settings don't reach chunks that already
 * exist. Tests of trees call AddTree on single chunks, and Cities adds a CityManager with stored
 * records. Several tests compare exact heights or blocks for a fixed seed, because untouched
 * chunks are generated again instead of being loaded.
 */
#include <set>

#include "common/core/json.h"
#include "engine/core/utf.h"
#include "ports/chests.h"
#include "tests/voxel/world.h"
#include "voxel/store/blueprint_data.h"
#include "voxel/terrain/building_terrain_generator.h"
#include "voxel/terrain/common_terrain_data.h"
#include "voxel/terrain/countryside_generator.h"

using namespace Dunmarl;
using Common::Utils::JSONHelper::Deserialize, Common::Utils::JSONHelper::ToCompactJSON;

namespace Dunmarl {
void PrintTo(TreeType type, std::ostream* out) { *out << engine::Value<TreeType>::Print(type); }
}  // namespace Dunmarl

namespace {

constexpr int Side = 16, Seed = 4711;
constexpr int Water = 12, Dirt = 1, Stone = 5, Grass = 2, Sand = 101, Snow = 41, Road = 771,
              Line = 772, Ice = 1555, Bridge = 74, Spawner = 262, Chest = 1277;

/// A terrain generator whose ground height is set by the test.
class Shaped : public CommonTerrainGenerator {
 public:
  // The first free cell above the ground at x, z: with 20, the top block lies at y = 19.
  std::function<int(int x, int z)> height = [](int, int) { return 20; };
  DESCRIBE(Shaped, CommonTerrainGenerator)
  Ground GroundAt(int, int x, int z) override {
    int surface = height(x, z);
    return {surface, IsSnowy(surface), 0};
  }
};

/// Generates chunks when they are first read, and links them to their neighbours.
class TerrainTest : public EngineTest {
 protected:
  template <class Generator>
  Generator& Make() {
    auto& terrain = engine::CreateObject("Engine").Add<Generator>();
    generator = &terrain;
    return terrain;
  }
  /// Creates a generator without trees, flowers, animals and chests.
  Shaped& MakeBare() {
    auto& terrain = Make<Shaped>();
    terrain.trees.placeProbability = terrain.flowers.placeFlowerProbability = 0;
    terrain.animals.placeProbability = terrain.chests.placeProbability = 0;
    return terrain;
  }
  // Returns the chunk at this index, generating it on the first call. Only neighbours that exist
  // already are linked, so the order of calls decides what a generator can see across a border.
  // References and links stay valid while chunks are added, as a std::map doesn't move its
  // elements, but not after chunks.clear().
  ChunkCells& ChunkAt(Index index) {
    auto [found, isNew] = chunks.try_emplace({index.x, index.y, index.z});
    ChunkCells& chunk = found->second;
    if (!isNew) return chunk;
    chunk.Reset(index, Side);
    for (Direction face : Faces) {
      Index neighborIndex = index.GetAdjacentIndex(face);
      if (auto other = chunks.find({neighborIndex.x, neighborIndex.y, neighborIndex.z});
          other != chunks.end())
        chunk.Link(face, other->second);
    }
    generator->GenerateVoxelData(Seed, chunk);
    return chunk;
  }
  int At(int x, int y, int z) {
    // Rounds down for negative cells too, where plain division would round towards zero: -16 gives
    // -15 / 16 - 1 = -1, and -17 gives -16 / 16 - 1 = -2, with the local cell -17 + 32 = 15.
    auto chunk = [](int cell) { return cell >= 0 ? cell / Side : (cell + 1) / Side - 1; };
    Index index{chunk(x), chunk(y), chunk(z)};
    return ChunkAt(index).GetVoxelSimple(x - index.x * Side, y - index.y * Side,
                                         z - index.z * Side);
  }

  engine::Ref<CommonTerrainGenerator> generator;
  std::map<std::array<int, 3>, ChunkCells> chunks;
};

TEST_F(TerrainTest, GroundHeightsAreTheSameOnEveryMachine) {
  Make<CommonTerrainGenerator>();
  std::vector<int> heights;
  for (int i = -3; i < 3; ++i) heights.push_back(generator->GroundAt(Seed, 83 * i, 59 * i).surface);
  // The fourth value, 36, is the height at the origin. A difference here means that the ground of
  // existing worlds moves around their stored chunks.
  EXPECT_EQ(heights, (std::vector{43, 56, 29, 36, 46, 37}));
}

TEST_F(TerrainTest, GroundContinuesAcrossChunkBorders) {
  Make<CommonTerrainGenerator>();
  // z takes both sides of the chunk borders at -16, 0 and 16, and x runs across the same three.
  for (int x = -20; x < 20; ++x)
    for (int z : {-17, -16, -1, 0, 15, 16}) {
      int surface = generator->GroundAt(Seed, x, z).surface;
      EXPECT_NE(At(x, surface - 1, z), 0) << x << ' ' << z;
      EXPECT_NE(At(x, surface - 1, z), Water);
      EXPECT_NE(At(x, surface, z), Stone);
      EXPECT_NE(At(x, surface, z), Grass);
    }
}

TEST_F(TerrainTest, BlockLayersDependOnTheHeightOfTheGround) {
  // Each height is three cells wide, the last only one: x = 0 gives 8, x = 9 gives 14 and x = 15
  // gives 58. The mask repeats the pattern in every chunk.
  MakeBare().height = [](int x, int) { return std::array{8, 12, 13, 14, 57, 58}[(x & 15) / 3]; };
  struct {
    int x, surface, top, above;
  } cases[] = {{0, 8, Sand, Water}, {3, 12, Sand, 0},   {6, 13, Sand, 0},
               {9, 14, Grass, 0},   {12, 57, Grass, 0}, {15, 58, Snow, 0}};
  for (const auto& [x, surface, top, above] : cases) {
    EXPECT_EQ(At(x, surface - 1, 0), top) << x;
    EXPECT_EQ(At(x, surface - 2, 0), Dirt) << x;
    EXPECT_EQ(At(x, surface - 5, 0), Stone) << x;
    EXPECT_EQ(At(x, surface, 0), above) << x;
  }
  EXPECT_EQ(At(0, 11, 0), Water);
  EXPECT_EQ(At(0, 12, 0), 0);
  EXPECT_EQ(At(0, -40, 0), Stone);
}

TEST_F(TerrainTest, FlatTerrainIsDirtUpToHeightSeven) {
  Make<FlatTerrainGenerator>();
  for (int x : {-17, 0, 40}) {
    for (int y : {-20, 0, 7}) EXPECT_EQ(At(x, y, x), Dirt) << x << ' ' << y;
    for (int y : {8, 11, 16}) EXPECT_EQ(At(x, y, x), 0) << x << ' ' << y;
    EXPECT_EQ(generator->GroundAt(Seed, x, x).surface, 8) << "spawning and far land ask this";
  }
}

TEST_F(TerrainTest, AFrozenSeaHasAirHoles) {
  auto& terrain = MakeBare();
  terrain.height = [](int, int) { return 5; };
  terrain.ice = {true, 0.5f};
  std::set<int> surface;
  // y = 11 is the top cell of the sea. Of the 16 cells on the diagonal, some must be ice and some
  // open.
  for (int x = 0; x < 16; ++x) surface.insert(At(x, 11, x));
  EXPECT_EQ(surface, (std::set{0, Ice}));
  EXPECT_EQ(At(3, 10, 3), Water);
}

/// Every chunk has a street along x and one along z.
TEST_F(TerrainTest, StreetsCrossSeaAndHillsAtOneLevel) {
  auto& terrain = MakeBare();
  // Below x = 0 lies sea with its floor at 5, from there on a hill up to 40; the street keeps to y
  // = 14 through both.
  terrain.height = [](int x, int) { return x < 0 ? 5 : 40; };
  terrain.generateStreets = true;
  terrain.streets.minStreetProbability = terrain.streets.maxStreetProbability = 1;
  terrain.streets.carProbability = 1;
  for (int x : {-5, 5}) {  // over the sea, and through a hill
    EXPECT_EQ(At(x, 14, 5), Road) << x;
    EXPECT_EQ(At(x, 14, 8), Line) << x;
    EXPECT_EQ(At(x, 15, 5), Spawner) << x;
    EXPECT_EQ(At(x, 19, 5), 0) << x;
  }
  EXPECT_EQ(At(5, 20, 5), Stone);
  EXPECT_EQ(ChunkAt({0, 0, 0}).GetVoxelRotation(5, 15, 5), 2);
  // A pillar carries the street from the sea floor to just below the road, while the cell beside
  // it stays open.
  for (int y = 5; y < 14; ++y) EXPECT_EQ(At(-5, y, 3), Bridge) << y;
  EXPECT_EQ(At(-6, 13, 3), 0);
}

TEST_F(TerrainTest, AStreetCrossesAllChunksOfItsRow) {
  Make<CommonTerrainGenerator>().generateStreets = true;
  int streets = 0;
  for (int row = -500; row < 500; ++row) {
    // The first two share only their z, and the third uses the same number as its x: a horizontal
    // street may depend on z alone, a vertical one on x alone, besides the seed.
    ChunkCells near({0, 0, row}, Side), far({900, 3, row}, Side), across({row, 0, 7}, Side);
    bool street = generator->IsHorizontalStreetChunk(Seed, near);
    EXPECT_EQ(generator->IsHorizontalStreetChunk(Seed, far), street);
    EXPECT_EQ(generator->IsVerticalStreetChunk(Seed, across), street);
    streets += street;
  }
  EXPECT_GT(streets, 10);
  EXPECT_LT(streets, 60);
}

TEST_F(TerrainTest, OnlyLargeHollowsBecomeLakes) {
  auto& terrain = MakeBare();
  terrain.fastWater = false;
  terrain.height = [](int x, int z) {
    // The small hollow is 6 by 6 columns; the large one is 14 by 14 and crosses the border at x =
    // 16.
    bool small = x >= 2 && x < 8 && z >= 2 && z < 8;
    bool large = x >= 12 && x < 26 && z >= 0 && z < 14;  // reaches into the next chunk
    return small || large ? 6 : 20;
  };
  ChunkAt({0, 0, 0});
  EXPECT_EQ(At(13, 11, 1), 0) << "as long as its other half is missing";
  // Generating the second chunk completes the large hollow and fills the part in the first chunk
  // as well.
  ChunkAt({1, 0, 0});
  EXPECT_EQ(At(4, 8, 4), 0);
  for (int x : {13, 20})
    for (int y : {6, 11}) EXPECT_EQ(At(x, y, 1), Water) << x << ' ' << y;
  EXPECT_EQ(At(13, 12, 1), 0);
}

TEST_F(TerrainTest, ALakeIsFilledAroundAChunkThatIsntLoaded) {
  auto& terrain = MakeBare();
  terrain.fastWater = false;
  // The hollow is L-shaped: one arm runs along z from chunk (0, 0, 0) to (0, 0, 1), the other
  // along x into (1, 0, 1). Chunk (1, 0, 0) touches both ends but is never generated.
  terrain.height = [](int x, int z) {
    const bool along = x >= 4 && x < 8 && z >= 0 && z < 28, across = x >= 4 && x < 28 && z >= 24;
    return (along || across) && z < 28 ? 6 : 20;
  };
  for (Index index : {Index(0, 0, 1), Index(1, 0, 1), Index(0, 0, 0)}) ChunkAt(index);
  for (auto [x, z] : {std::pair(5, 2), {5, 20}, {20, 25}}) EXPECT_EQ(At(x, 11, z), Water) << x;
}

TEST_F(TerrainTest, AnOpenedChestIsNotGeneratedAgain) {
  struct : Chests {
    // Refuses a single cell. The key ends with the chunk and the cell in it: (3, 20, 3) lies in
    // chunk (0, 1, 0) at (3, 4, 3).
    bool CanPutChestThere(const std::string& cell) override { return cell != "0,0,0|0,1,0|3,4,3"; }
  } opened;
  auto& terrain = MakeBare();
  terrain.chests.placeProbability = 1;
  EXPECT_EQ(At(2, 20, 3), Chest);
  EXPECT_EQ(At(3, 20, 3), 0);
}

// ---- Trees --------------------------------------------------------------------------------------

struct Tree : testing::TestWithParam<TreeType> {
  static constexpr int Trunk = 6, Leaves = 9, Fruit = 99;
  ChunkCells chunk{{0, 0, 0}, Side};
  // The trunk starts at y = 1, which leaves layer 0 to show whether anything grows downwards.
  void Add(int height, int width, int start) {
    CommonTerrainGenerator::AddTree(chunk, {8, 1, 8}, {GetParam(), 1, Trunk, Leaves, Fruit}, height,
                                    width, start);
  }
  int Count(int id) const { return int(std::ranges::count(chunk.VoxelData, id)); }
};
INSTANTIATE_TEST_SUITE_P(AllKinds, Tree,
                         testing::Values(TreeType::OAK, TreeType::PALM, TreeType::CACTUS,
                                         TreeType::COCONUT_PALM, TreeType::SAVANNAH_TREE),
                         [](const auto& test) { return testing::PrintToString(test.param); });

TEST_P(Tree, HasATrunkAndLeavesAndNothingBelow) {
  Add(10, 5, 4);
  EXPECT_EQ(chunk.GetVoxel(8, 1, 8), Trunk);
  EXPECT_GE(Count(Trunk), 7);
  EXPECT_GE(Count(Leaves), 6);
  EXPECT_EQ(Count(Fruit) > 0, GetParam() == TreeType::COCONUT_PALM);
  for (int x = 0; x < Side; ++x)
    for (int z = 0; z < Side; ++z) EXPECT_EQ(chunk.GetVoxel(x, 0, z), 0);
}

TEST_P(Tree, StaysInItsChunkAtAnySize) {
  // Both neighbours are linked, so AddTree could write into them; anything but 0 there shows that
  // it did.
  ChunkCells right({1, 0, 0}, Side), above({0, 1, 0}, Side);
  chunk.Link(Direction::right, right);
  chunk.Link(Direction::up, above);
  // Height 40 is more than twice the chunk, and a width of 12 goes beyond the 7 or 8 cells beside
  // the trunk.
  for (int height : {1, 5, 16, 40}) Add(height, 12, height / 3);
  for (auto* other : {&right, &above})
    EXPECT_TRUE(std::ranges::all_of(other->VoxelData, [](int id) { return id == 0; }));
}

TEST(DefaultTree, GetsNarrowerTowardsTheTop) {
  ChunkCells chunk({0, 0, 0}, Side);
  CommonTerrainGenerator::AddTree(chunk, {8, 1, 8}, {TreeType::OAK, 1, 6, 9, 0}, 9, 5, 3);
  // Distance from the trunk to the outermost leaf, from y = 4 upwards: the first layer reaches x =
  // 3, so 8 - 3 = 5.
  const int widths[] = {5, 5, 4, 3, 2, 1};
  for (int layer = 0; layer < 6; ++layer) {
    int widest = 0;
    for (int x = 0; x < 8; ++x)
      for (int z = 0; z < Side; ++z)
        if (chunk.GetVoxel(x, 4 + layer, z) == 9) widest = std::max(widest, 8 - x);
    EXPECT_EQ(widest, widths[layer]) << layer;
  }
  EXPECT_EQ(chunk.GetVoxel(8, 10, 8), 9);
}

TEST(BlueprintPalm, ReachesIntoTheNextChunk) {
  auto palm = std::make_shared<BlueprintData>(10, 2, 1);
  std::ranges::fill(palm->voxelsArray, 77);
  // AddTree looks the palm up by this path, so it must be in the cache before the call.
  engine::Resources::AddToCache(typeid(BlueprintData), "Blueprints/Palm", palm);
  ChunkCells chunk({0, 0, 0}, Side), right({1, 0, 0}, Side);
  chunk.Link(Direction::right, right);
  CommonTerrainGenerator::AddTree(chunk, {8, 1, 8}, {TreeType::PALM_BLOCK, 1, 0, 0, 0}, 4, 1, 2);
  EXPECT_EQ(chunk.GetVoxel(8, 2, 8), 77);
  EXPECT_EQ(right.GetVoxel(1, 1, 8), 77);
  EXPECT_TRUE(chunk.FlaggedToUpdate && right.FlaggedToUpdate) << "only half of it would be stored";
}

// ---- Cities -------------------------------------------------------------------------------------

struct CityFolders : WorldFolders {
  std::map<std::string, std::string> cities;
  bool isDamaged = false;  // LoadCities throws, as if the file couldn't be decoded
  std::optional<std::string> LoadCities(const std::string& path) override {
    if (isDamaged) throw std::runtime_error("damaged");
    return cities.contains(path) ? std::optional(cities[path]) : std::nullopt;
  }
  void SaveCities(const std::string& path, const std::string& text) override {
    cities[path] = text;
  }
};

class Cities : public TerrainTest {
 protected:
  Cities() {
    // The path is the key under which the city records are stored, so it is set before Begin.
    Engine::WorldPath = "world";
    Engine::ResetWorld();  // forgets the seed of an earlier test
    Begin();
  }
  /// Creates the terrain generator and the CityManager, as when the world is loaded.
  void Begin() {
    // The old CityManager goes with its owner, so that the new one must get its cities from the
    // folders instead of memory.
    if (generator) engine::DestroyNow(&generator->Owner());
    Make<BuildingTerrainGenerator>().terrainHeightRamp = engine::Curve::Line(0, 20, 79, 20);
    manager = generator->Owner().Add<CityManager>();
    manager->passesToSet = {{1, {{House(7), 0.5f}, {House(3), 0.5f}}}};
  }
  static std::shared_ptr<BlueprintData> House(int size) {
    auto house = std::make_shared<BlueprintData>(size, 2, size);
    std::ranges::fill(house->voxelsArray, 22);
    house->path = "House of " + std::to_string(size);
    // City records name their houses by path, so a house must be found under that name when they
    // are read.
    engine::Resources::AddToCache(typeid(BlueprintData), house->path, house);
    return house;
  }
  CityFolders folders;
  engine::Ref<CityManager> manager;
};

TEST_F(Cities, AreAtTheSamePositionsInAllWorlds) {
  const auto& cities = manager->Cities();
  ASSERT_EQ(cities.size(), 16u);
  EXPECT_EQ(cities[0].index, Index(5, 0, 5));
  EXPECT_EQ(cities[7].index, Index(101, 0, 66));
  EXPECT_EQ(cities[15].index, Index(108, 0, 33));
  std::size_t chunks[] = {9, 25, 45, 69};
  for (int i = 0; i < 4; ++i) EXPECT_EQ(cities[i].cityChunks.size(), chunks[i]);
  EXPECT_EQ(manager->GetNearestCity({-115, 0, 126}), &cities[0]);
}

TEST_F(Cities, KeepTheirBuildingsWhenTheWorldIsLoadedAgain) {
  std::string drawn = ToCompactJSON(manager->Cities());
  Begin();
  EXPECT_EQ(ToCompactJSON(manager->Cities()), drawn);
  Engine::WorldPath = "another world";
  Engine::ResetWorld();
  Begin();
  EXPECT_TRUE(ToCompactJSON(manager->Cities()) != drawn);
}

TEST_F(Cities, AreLevelAndTheirHousesDontOverlap) {
  int walls = 0;
  for (int x = 4 * Side; x < 7 * Side; ++x)
    for (int z = 5 * Side; z < 6 * Side; ++z) {
      // The ramp alone would give 20; the city levels its ground to 18.
      EXPECT_EQ(generator->GroundAt(Seed, x, z).surface, 18);
      EXPECT_NE(At(x, 17, z), 0);
      // Houses are 2 high and start in the top ground cell, so a wall at 17 continues at 18.
      EXPECT_EQ(At(x, 17, z) == 22, At(x, 18, z) == 22);
      walls += At(x, 18, z) == 22;
    }
  // Sums the floor areas from the records of the same row of chunks, 7 * 7 = 49 or 3 * 3 = 9 for a
  // house. If two houses overlapped, the wall cells counted in the world would be fewer.
  int cells = 0;
  for (const auto& chunk : manager->Cities()[0].cityChunks)
    if (chunk.z == 0)
      for (const auto& house : chunk.blueprintsWithPosition)
        cells += house.blueprintResourceName == "House of 7" ? 49 : 9;
  EXPECT_GT(cells, 300);
  EXPECT_EQ(walls, cells);
}

TEST_F(Cities, ATowerIsCompleteWhicheverOfItsChunksLoadsFirst) {
  auto tower = std::make_shared<BlueprintData>(3, 40, 3);
  std::ranges::fill(tower->voxelsArray, 22);
  tower->path = "Tower of the test";
  engine::Resources::AddToCache(typeid(BlueprintData), tower->path, tower);
  manager->passesToSet = {{1, {{tower, 1}}}};
  folders.cities.clear();
  for (bool fromAbove : {false, true}) {
    chunks.clear();
    // The tower fills y = 17 to 56 and so spans the chunks 1 to 3 in height; a chunk must put in
    // its own part, whichever others exist already.
    for (int i = 0; i < 5; ++i) ChunkAt({5, fromAbove ? 4 - i : i, 5});
    for (int y = 17; y < 57; ++y) EXPECT_EQ(At(5 * Side, y, 5 * Side), 22) << fromAbove << ' ' << y;
    EXPECT_EQ(At(5 * Side, 57, 5 * Side), 0);
  }
}

TEST_F(Cities, StreetsReplaceTheHousesInTheirChunks) {
  generator->generateStreets = true;
  generator->streets.streetLevel = 17;
  generator->streets.minStreetProbability = generator->streets.maxStreetProbability = 1;
  for (int x = 5 * Side; x < 6 * Side; ++x) {
    EXPECT_EQ(At(x, 17, 5 * Side + 5), Road);
    EXPECT_NE(At(x, 18, 5 * Side + 1), 22);
  }
}

TEST_F(Cities, DamagedCityRecordsAreReplaced) {
  const std::string good = ToCompactJSON(manager->Cities());
  // Replaces the first occurrence of a part. If the format of the records changes and the part
  // isn't found, replace throws std::out_of_range.
  auto with = [&](const std::string& from, const std::string& to) {
    std::string text = good;
    return text.replace(text.find(from), from.size(), to);
  };
  // Empty, of the wrong type, deeply nested or cut off, and then well-formed texts with single
  // values out of range or of the wrong type. Each must lead to a message and a new record.
  for (const std::string& text :
       {std::string(), std::string("[]"), std::string(100'000, '['), good.substr(0, 5000),
        with("\"x\":5", "\"x\":2000000000"), with("\"radius\":2", "\"radius\":-7"),
        with("\"interpolationRadius\":5", "\"interpolationRadius\":2"),
        with("\"x\":0,\"z\":0,\"blue", "\"x\":99999,\"z\":0,\"blue"),
        with("\"cityChunks\":[", "\"cityChunks\":7,\"x\":[")}) {
    folders.cities["world"] = text;
    log.clear();
    Begin();
    EXPECT_EQ(manager->Cities().size(), 16u) << text.substr(0, 60);
    EXPECT_NE(log.find("cities can't be read"), log.npos) << text.substr(0, 60);
    EXPECT_NE(folders.cities["world"], text);
  }
  folders.isDamaged = true;
  Begin();
  EXPECT_EQ(manager->Cities().size(), 16u);
}

// ---- Texts --------------------------------------------------------------------------------------

TEST(Blueprint, IsRunLengthEncoded) {
  // Size 1 by 2 by 2, then pairs of run length and value: two 5s, one 0 and one 7 make the four
  // blocks, three 0s and one 1 the rotations.
  std::u16string numbers{1, 2, 2, 2, 5, 1, 0, 1, 7, 3, 0, 1, 1};
  std::string text = engine::Utf::To8(numbers);
  auto data = BlueprintData::Deserialize(text);
  ASSERT_TRUE(data);
  EXPECT_EQ(data->voxelsArray, (std::vector<std::uint16_t>{5, 5, 0, 7}));
  EXPECT_EQ(data->rotationsArray[data->At(0, 1, 1)], 1);
  EXPECT_EQ(data->Serialize(), text);
}

TEST(Blueprint, GetVoxelCountsFromTheMiddleCell) {
  BlueprintData odd(3, 1, 3), even(4, 4, 4);
  // Makes a block id tell its index: id 8 is at index 7.
  for (auto* data : {&odd, &even})
    for (std::size_t i = 0; i < data->voxelsArray.size(); ++i) data->voxelsArray[i] = i + 1;
  even.rotationsArray[even.At(2, 2, 2)] = 3;
  // Positions are rounded down, and the middle cell is added: 1 for size 3, 2 for size 4. So (1.5,
  // 0, 0) is cell (2, 0, 1) with index 2 * 3 + 1 = 7 and block 8, while x = -3 gives -1, which is
  // outside and reads as 0.
  const struct {
    const BlueprintData& data;
    engine::vec3 at;
    int block;
  } cases[] = {{odd, {-0.5f, 0, 0.9f}, 2}, {odd, {1.5f, 0, 0}, 8},  {odd, {2, 0, 0}, 0},
               {odd, {0, 1, 0}, 0},        {even, {-2, -2, -2}, 1}, {even, {-3, 0, 0}, 0}};
  for (const auto& [data, at, block] : cases) EXPECT_EQ(data.GetVoxel(at), block);
  std::uint8_t rotation = 0;
  EXPECT_EQ(even.GetVoxel({0, 0, 0}, &rotation), even.At(2, 2, 2) + 1);
  EXPECT_EQ(rotation, 3);
}

TEST(Blueprint, ADamagedTextIsRejected) {
  // In turn: nothing, a missing third size, sizes whose product is enormous, rotations for 7 of 8
  // cells, and runs of length 0.
  for (const std::u16string& numbers :
       {std::u16string{}, std::u16string{1, 1}, std::u16string{60000, 60000, 60000, 1, 1},
        std::u16string{2, 2, 2, 8, 5, 7, 0}, std::u16string{1, 1, 1, 0, 0, 0}})
    EXPECT_FALSE(BlueprintData::Deserialize(engine::Utf::To8(numbers))) << numbers.size();
}

TEST_F(TerrainTest, TerrainSettingsCanBeStoredAndApplied) {
  auto& from = Make<CommonTerrainGenerator>();
  from.terrainHeightRamp = {{{0, 7, 0, 1}, {79, 30, 2, 0}}};
  from.trees.treeConfigs = {{TreeType::CACTUS, 3, 121, 121, 0}};
  from.waterHeight = 3;
  std::string text = ToCompactJSON(CommonTerrainData(from));
  EXPECT_NE(text.find(R"("terrainHeightRamp":{"keyframesData":[{"inTangent":0,)"), text.npos);
  auto& to = Make<CommonTerrainGenerator>();
  to.ice.enabled = true;
  Deserialize<CommonTerrainData>(text)->ApplyToCommonGenerator(to);
  EXPECT_TRUE(to.ice.enabled) << "ice is the generator's own";
  EXPECT_EQ(to.terrainHeightRamp, from.terrainHeightRamp);
  EXPECT_EQ(to.trees.treeConfigs.at(0).type, TreeType::CACTUS);
  // The second generator must give the same text, so a changed setting that is stored but not
  // applied shows up here.
  EXPECT_EQ(ToCompactJSON(CommonTerrainData(to)), text);
}

TEST_F(VoxelTest, TheTestWorldShowsEveryBlock) {
  ChunkCells chunk({-2, 0, 0}, Side);
  Engine::TerrainGenerator->Generate(chunk, true);
  // The second category begins at the world position x = -28.
  EXPECT_EQ(chunk.GetVoxel(4, 12, 0), 1);
  EXPECT_EQ(chunk.GetVoxel(0, 12, 0), 2);
  EXPECT_EQ(chunk.GetVoxel(4, 12, 4), 30);
  EXPECT_EQ(chunk.GetVoxelRotation(4, 12, 4), 2);
  EXPECT_EQ(chunk.GetVoxel(4, 8, 0), Dirt);
  EXPECT_EQ(chunk.GetVoxel(5, 8, 0), Grass);
  // Nine full layers of 16 * 16 cells and the three blocks above them, 2307 in all.
  EXPECT_EQ(std::ranges::count_if(chunk.VoxelData, [](int id) { return id != 0; }),
            Side * Side * 9 + 3);
}

TEST_F(VoxelTest, AnUnstoredChunkIsGeneratedTheSameWayAgain) {
  auto& land = engine::CreateObject("Engine").Add<CommonTerrainGenerator>();
  auto grow = [&](Index index) {
    ChunkCells chunk(index, Side);
    land.Generate(chunk, false);
    return chunk.VoxelData;
  };
  auto before = grow({1, 1, 0});
  // Generation may not leave a fixed seed behind in the shared random numbers: then the value
  // after the second run would repeat this one.
  float randomValue = engine::Random::Value();
  EXPECT_EQ(grow({1, 1, 0}), before);
  EXPECT_NE(engine::Random::Value(), randomValue) << "other things stay random";
}

// ---- The game's own landscapes ------------------------------------------------------------------

TEST_F(TerrainTest, TheGamesLandscapesUseOnlyExistingBlocks) {
  engine::Resources::MountContent();
  std::set<int> known;
  for (const auto& file : engine::LoadAll<BlockFile>("blocks"))
    for (Voxel* block : file->Blocks()) known.insert(block->index);
  auto landscapes = engine::LoadAll<engine::Template>("terrain");
  EXPECT_GE(landscapes.size(), 6u);
  for (const auto& landscape : landscapes) {
    generator = landscape->Get<CommonTerrainGenerator>();
    ASSERT_TRUE(generator) << landscape->path;
    // Otherwise the chunks of the previous landscape would be returned again.
    chunks.clear();
    for (int x = 0; x < 12; ++x)
      for (int y = 0; y < 3; ++y)
        for (int z = 0; z < 12; ++z)
          for (int id : ChunkAt({x, y, z}).VoxelData)
            EXPECT_TRUE(known.contains(id)) << landscape->path << " has no block " << id;
  }
}

/// The chunks aren't linked, so each of them must generate its own part of a tree.
TEST_F(TerrainTest, ATreeContinuesInTheNextChunk) {
  auto& terrain = Make<CountrysideGenerator>();
  terrain.terrainHeightRamp = engine::Curve::Line(0, 20, 79, 20);
  terrain.hilliness = terrain.bumps = 0;
  terrain.flowers = {0, 0, 0, {}};
  terrain.treesInMeadows = terrain.treesInWoods = 0.2f;
  terrain.plants = {{.shape = Shape::Round, .trunk = 6, .leaves = 9, .lowest = 9, .highest = 9}};
  std::map<std::array<int, 3>, int> cells;  // the block ids of trunks and leaves, by world position
  // Four by four chunks in two layers: x and z from 0 to 63, y from 16 to 47.
  for (int i = 0; i < 32; ++i) {
    ChunkCells chunk({i % 4, 1 + i / 16, i / 4 % 4}, Side);
    terrain.GenerateVoxelData(Seed, chunk);
    for (int cell = 0; cell < int(chunk.VoxelData.size()); ++cell)
      if (int id = chunk.GetVoxelSimple(cell); id == 6 || id == 9) {
        Index index = chunk.IndexOf(cell) + chunk.InWorld(0, 0, 0);
        cells[{index.x, index.y, index.z}] = id;
      }
  }
  int trees = 0, across = 0;
  for (const auto& [index, id] : cells) {
    const auto [x, y, z] = index;
    // Leaves out trees near the edge, whose crowns could reach beyond the generated cells.
    const bool isInside = x > 6 && x < 57 && z > 6 && z < 57;
    if (y != 20 || id != 6 || !isInside) continue;
    ++trees;
    // Counts trunks in the outermost column of a chunk, at x = 15 or 16 for example, whose leaves
    // at y = 26 lie partly in the next chunk.
    across += x % Side == 0 || x % Side == Side - 1;
    for (auto [a, b] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}})
      EXPECT_TRUE(cells.contains({x + a, 26, z + b})) << x << ' ' << z;
  }
  EXPECT_GT(trees, 10);
  EXPECT_GT(across, 0);
}

/// IsGround tells generated ground, such as rock and streets, from blocks that players placed.
TEST_F(VoxelTest, OnlyGeneratedBlocksCountAsGround) {
  constexpr int Granite = 16, Cobble = 7;
  engine::Resources::MountContent();
  const auto savannah = engine::Load<engine::Template>("terrain/savannah");
  auto& land = *savannah->Get<CountrysideGenerator>();
  int rocks = 0;
  for (int x = 0; x < 160; ++x) {
    const int above = land.GroundAt(Seed, x, 40).surface;
    EXPECT_TRUE(land.IsGround(Seed, {x, above - 1, 40}, Granite)) << "a layer of the hills, " << x;
    EXPECT_TRUE(land.IsGround(Seed, {x, above + 1, 40}, Road)) << "on a bridge, " << x;
    EXPECT_FALSE(land.IsGround(Seed, {x, above - 1, 40}, Cobble)) << "a cellar, " << x;
    EXPECT_FALSE(land.IsGround(Seed, {x, above + 5, 40}, Granite)) << "a wall, " << x;
    for (int z = 0; z < 160; ++z)
      rocks += land.IsGround(Seed, {x, land.GroundAt(Seed, x, z).surface, z}, Granite);
  }
  EXPECT_GT(rocks, 10);
  EXPECT_LT(rocks, 1600);
}

/// Only chunks that players changed are stored, so this landscape must always generate the same
/// blocks.
TEST_F(VoxelTest, TheStandardLandscapeNeverChanges) {
  engine::Resources::MountContent();
  // Generate takes no seed and uses that of the world, so it must be stored first.
  folders.seeds["first"] = Seed;
  auto land = engine::Load<engine::Template>("terrain/standard")->Get<CommonTerrainGenerator>();
  // An FNV-1a hash, fed with whole block ids. It depends on their order, so swapping two different
  // blocks alters it as well, and its unsigned overflow is well defined.
  std::uint32_t sum = 2166136261u;
  for (int i = 0; i < 192; ++i) {
    // 8 by 3 by 8 chunks, all at negative x and z.
    ChunkCells chunk({-1 - i % 8, i / 64, -1 - i / 8 % 8}, Side);
    land->Generate(chunk, false);
    for (std::uint16_t id : chunk.VoxelData) sum = (sum ^ id) * 16777619u;
  }
  EXPECT_EQ(sum, 365092627u);
}

}  // namespace
