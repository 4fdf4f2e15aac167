/*
 * Checks how voxel cells are addressed, first through bare linked chunks and then in a spawned
 * world. In the first fixture, a coordinate outside one chunk is followed through its links into a
 * neighbour. The second spawns a row of chunks and asks which cell a position, a cell handle or a
 * ray leads to. Cells are centred on whole coordinates, so the chunk at index 0 with side 16
 * covers -0.5 to 15.5 on each axis.
 */
#include "engine/bodies/colliders.h"
#include "tests/voxel/world.h"

using namespace Dunmarl;

TEST(Index, TheTextAndHashOfAnIndexNeverChange) {
  EXPECT_EQ(Index(-3, 0, 12).ToString(), "-3,0,12");
  // A fourth number is ignored. The texts in the list below give no index: they have too few
  // parts, an empty part, letters, or a number that doesn't fit in 32 bits.
  EXPECT_EQ(Index::FromString("1,-2,3,4"), Index(1, -2, 3));
  for (const char* wrong : {"", "1,2", "1,,3", "a,b,c", "1,2,99999999999"})
    EXPECT_EQ(Index::FromString(wrong), std::nullopt) << wrong;
  EXPECT_EQ(Index(0, 0, 0).GetHashCode(), -1679270002);
  EXPECT_EQ(Index(1, 2, 3).GetAdjacentIndex(Direction::backleft), Index(0, 2, 2));
}

/// A chunk with a neighbour on the right, which has another neighbour above it.
class ChunkCellsTest : public testing::Test {
 protected:
  ChunkCellsTest() {
    // `chunk` gets no link of its own to `corner`, so a diagonal lookup has to pass through
    // `right`.
    chunk.Link(Direction::right, right);
    right.Link(Direction::up, corner);
  }
  ChunkCells chunk{{0, 0, 0}, 16}, right{{1, 0, 0}, 16}, corner{{1, 1, 0}, 16};
};

TEST_F(ChunkCellsTest, RawIndexCountsXThenYThenZ) {
  // 3 + 16 * 2 + 256 * 1 = 291.
  EXPECT_EQ(chunk.RawIndex(3, 2, 1), 291);
  EXPECT_EQ(chunk.IndexOf(291), Index(3, 2, 1));
}

TEST_F(ChunkCellsTest, CoordinatesOutsideTheChunkReachItsNeighbours) {
  right.SetVoxelSimple(0, 5, 5, 7);
  corner.SetVoxelSimple(0, 0, 0, 8);
  EXPECT_EQ(chunk.GetVoxel(16, 5, 5), 7);
  // Both x and y are one past the end, which leads right and then up to cell (0, 0, 0) of
  // `corner`.
  EXPECT_EQ(chunk.GetVoxel(16, 16, 0), 8);
  EXPECT_EQ(chunk.GetVoxel(-1, 5, 5), NotLoaded);
  chunk.SetVoxel(17, 1, 2, 9, false, 3);
  EXPECT_EQ(right.GetVoxel(1, 1, 2), 9);
  EXPECT_EQ(chunk.GetVoxelRotation(17, 1, 2), 3);
  chunk.SetVoxel(-1, 0, 0, 9, true, 0);  // does nothing, as no chunk is there
}

TEST_F(ChunkCellsTest, AChangedCellMarksAllChunksThatItTouchesForRebuilding) {
  chunk.SetVoxel(5, 5, 5, 1, true, 0);
  EXPECT_TRUE(chunk.FlaggedToUpdate);
  EXPECT_FALSE(right.FlaggedToUpdate);
  // At y = 15 the cell touches the chunk above. It touches `chunk` too, but that one was flagged
  // before, so it isn't checked again.
  right.SetVoxel(0, 15, 0, 1, true, 0);
  EXPECT_TRUE(right.FlaggedToUpdate && corner.FlaggedToUpdate);
}

TEST_F(ChunkCellsTest, CopyWithBorderIncludesCellsOfTheNeighbours) {
  chunk.SetVoxelSimple(15, 4, 3, 5);
  right.SetVoxelSimple(0, 4, 3, 6);
  std::vector<std::uint16_t> copy;
  chunk.CopyWithBorder(copy);
  // The copy has one more cell at each end, 18 per axis, so each coordinate shifts by one: (15, 4,
  // 3) is at 16 + 18 * (5 + 18 * 4) = 1402.
  auto at = [&](int x, int y, int z) { return copy[(x + 1) + 18 * ((y + 1) + 18 * (z + 1))]; };
  EXPECT_EQ(at(15, 4, 3), 5);
  EXPECT_EQ(at(16, 4, 3), 6);
  EXPECT_EQ(at(-1, 4, 3), NotLoaded);
  EXPECT_EQ(at(3, 16, 3), NotLoaded);
}

TEST_F(ChunkCellsTest, AnUnlinkedChunkIsRemovedFromItsNeighbours) {
  right.Unlink();
  EXPECT_EQ(chunk.GetVoxel(16, 5, 5), NotLoaded);
  EXPECT_EQ(corner.GetVoxel(0, -1, 0), NotLoaded);
}

/// A world with one row of chunks.
class WorldPositions : public VoxelTest {
 protected:
  WorldPositions() {
    for (int x = -1; x <= 1; ++x) ChunkManager::SpawnChunkFromServer({x, 0, 0});
  }
  // Dereferences the result, so x must be one of the spawned chunks, -1 to 1.
  Chunk& At(int x) { return *ChunkManager::GetChunkComponent(x, 0, 0); }
};

TEST_F(WorldPositions, APositionBetweenTwoCellsBelongsToTheEvenNumberedCell) {
  // Halves round to the even number: 15.5 becomes 16, which is in chunk 1, but 14.5 becomes 14.
  // -0.6 becomes -1, which is in chunk -1.
  std::pair<float, int> cases[] = {{15.4f, 0}, {15.5f, 1}, {14.5f, 0}, {-0.5f, 0}, {-0.6f, -1}};
  for (auto [x, chunk] : cases) EXPECT_EQ(Engine::PositionToChunkIndex({x, 0, 0}).x, chunk) << x;
  // A position beyond the chunk is clamped to its last cell.
  EXPECT_EQ(At(0).PositionToVoxelIndex({36, 36, 36}), Index(15, 15, 15));
  // y = 4.5 is the border of cells 4 and 5. The flag selects the cell behind the surface (false)
  // or the one in front of it (true).
  EXPECT_EQ(At(0).PositionToVoxelIndex({3, 4.5f, 3}, engine::Up, false), Index(3, 4, 3));
  EXPECT_EQ(At(0).PositionToVoxelIndex({3, 4.5f, 3}, engine::Up, true), Index(3, 5, 3));
  EXPECT_FALSE(Engine::PositionToVoxelInfo(0, -20, 0));
}

TEST_F(WorldPositions, ACellIsTheSameWhenAddressedFromANeighbouringChunk) {
  // x = 16 is one past chunk 0, so the constructor has to move the cell to x = 0 of chunk 1.
  VoxelInfo cell({16, 3, 4}, {17, 3, 4}, At(0));
  EXPECT_EQ(cell.chunk, &At(1));
  EXPECT_EQ(cell.index, Index(0, 3, 4));
  EXPECT_EQ(cell.Adjacent(), Engine::PositionToVoxelInfo(17, 3, 4));
  EXPECT_EQ(cell.Next(Direction::left).chunk, &At(0));
  EXPECT_EQ(cell.GetGlobalIndex(), "0,0,0|1,0,0|0,3,4");
  EXPECT_EQ(cell.Next(Direction::up).Position(), engine::vec3(16, 4, 4));
}

TEST_F(WorldPositions, AnEmptyVoxelInfoIsSafeToUse) {
  VoxelInfo none({0, 16, 0}, At(0));
  EXPECT_FALSE(none);
  EXPECT_EQ(none.GetVoxel(), NotLoaded);
  EXPECT_EQ(none.GetVoxelType().index, 0);
  VoxelInfo cell({0, 0, 0}, At(0));
  // The handle outlives its chunk and must notice that the chunk is gone.
  engine::DestroyNow(&At(0).Owner());
  EXPECT_FALSE(cell);
  EXPECT_EQ(cell.Next(Direction::up).GetVoxel(), NotLoaded);
}

TEST_F(WorldPositions, AGridRaycastVisitsTheCellsAlongTheRay) {
  At(0).SetVoxelSimple(2, 5, 0, 12);
  At(0).SetVoxelSimple(3, 5, 0, 5);
  // The direction has length 2 to show that it is normalized: a distance of 2 visits x = 0, 1 and
  // 2, not cells up to x = 4.
  engine::vec3 from{0, 5, 0}, right{2, 0, 0};
  auto x = [](const VoxelInfo& cell) { return cell.Position().x; };
  EXPECT_EQ(x(Engine::VoxelGridRaycast(from, right, 10)), 2);
  EXPECT_EQ(x(Engine::VoxelGridRaycastIgnoreWater(from, right, 10)), 3);
  EXPECT_EQ(x(Engine::VoxelGridRaycastFor(from, right, 10, 5)), 3);
  EXPECT_FALSE(Engine::VoxelGridRaycastFor(from, right, 10, 9));
  EXPECT_EQ(Engine::VoxelGridRaycastAll({0, 0, 0}, right, 2).size(), 3u);
  // The ray leaves the chunks at z = 16.
  EXPECT_EQ(Engine::VoxelGridRaycastAll({14, 0, 0}, {1, 0, 1}, 100).size(), 31u);
  // Without a direction, the ray stays in the cell where it starts.
  EXPECT_EQ(Engine::VoxelGridRaycastAll({0.5f, 0.5f, 0.5f}, {0, 0, 0}, 5).size(), 1u);
}

TEST_F(WorldPositions, ARaycastFindsTheHitCellAndTheCellInFrontOfIt) {
  At(0).SetVoxelSimple(3, 4, 3, 5);
  VoxelInfo aimed = Engine::VoxelRaycast({3.2f, 9, 3}, {0, -1, 0}, 10, false);
  EXPECT_EQ(aimed.index, Index(3, 4, 3));
  EXPECT_EQ(aimed.Adjacent().index, Index(3, 5, 3));
  EXPECT_FALSE(Engine::VoxelRaycast({3, 9, 3}, {0, -1, 0}, 4, false)) << "out of reach";
  At(0).SetVoxelSimple(3, 5, 3, 20);  // glass
  EXPECT_EQ(Engine::VoxelRaycast({3, 9, 3}, {0, -1, 0}, 10, false).index.y, 5);
  EXPECT_EQ(Engine::VoxelRaycast({3, 9, 3}, {0, -1, 0}, 10, true).index.y, 4);
  engine::Object& crate = engine::CreateObject("crate");
  // The crate hangs between the start of the ray at y = 9 and the glass, whose top is at 5.5.
  crate.SetPosition({3, 7, 3});
  crate.Add<engine::BoxCollider>();
  EXPECT_FALSE(Engine::VoxelRaycast({3, 9, 3}, {0, -1, 0}, 10, false)) << "something is before it";
}
