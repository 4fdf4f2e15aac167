/*
 * Builds a chunk column by column: GroundAt turns noise into a surface height, and FillColumn
 * writes stone, dirt and a top block up to it, then water, then either a street or plants and
 * chests. Lakes come last, because their search spreads through the empty cells that the finished
 * columns leave. Heights and streets follow from the seed and are cached in mutable tables, which
 * const methods refill. The other choices draw from one shared random generator, so adding or
 * removing a draw changes what is drawn after it.
 */
#include "voxel/terrain/common_terrain_generator.h"

#include <unordered_set>

#include "common/core/noise.h"
#include "common/core/random.h"
#include "ports/chests.h"

namespace Dunmarl {

using Common::Utils::Perlin;
using engine::Random::Range, engine::Random::Value;

REGISTER_COMPONENT(CommonTerrainGenerator)
REGISTER_COMPONENT(FlatTerrainGenerator)

namespace {
void PlantOneOf(const std::vector<std::uint16_t>& ids, ChunkCells& chunk, int x, int y, int z) {
  if (!ids.empty()) chunk.SetVoxelSimple(x, y, z, ids[Range(0, int(ids.size()))]);
}
}  // namespace

void CommonTerrainGenerator::GenerateVoxelData(int seed, ChunkCells& chunk) {
  const int side = chunk.SideLength, step = std::max(perlTerrainInterval, 1);
  const Street street = StreetIn(seed, chunk);
  // Holds the samples of the latest sampled z for the columns between: with a step of 4, the
  // column x = 6, z = 5 takes the ground sampled at 4, 4.
  std::vector<Ground> row(side);
  for (int z = 0; z < side; ++z)
    for (int x = 0; x < side; ++x) {
      if (x % step == 0 && z % step == 0) {
        Index cell = chunk.InWorld(x, 0, z);
        row[x] = GroundAt(seed, cell.x, cell.z);
      }
      FillColumn(chunk, x, z, row[x - x % step], street);
    }
  if (!fastWater) FillLakes(chunk);
}

// ---- Ground -------------------------------------------------------------------------------------

CommonTerrainGenerator::Ground CommonTerrainGenerator::GroundAt(int seed, int x, int z) {
  auto px = float(x + seed), pz = float(z + seed);
  float wide =
      Perlin(px * perlinTerrainScaleX * scaleWorldInX, pz * perlinTerrainScaleZ * scaleWorldInZ);
  float hills = Perlin(px * 0.055f * scaleWorldInX, pz * 0.055f * scaleWorldInZ) * 9.1f;
  // With 0.5 from both noises this is 30.45 + 9.1 = 39.55, which reads entry 39 of the height
  // table.
  int height = RemapHeight(wide * 60.9f + 2 * hills);
  if (height > MOUNTAIN_DISTORTION_HEIGHT) height -= int(Perlin(px * 0.1f, pz * 0.1f) * 5);
  return {height, IsSnowy(height), hills};
}

bool CommonTerrainGenerator::IsGround(int seed, Index cell, std::uint16_t block) {
  if (!TerrainGenerator::IsGround(seed, cell, block)) return false;
  // Ice lies on water, and streets cross valleys, so these may be above the ground's height.
  const bool isLevel = block == otherIDs.iceBlockID || block == otherIDs.roadBlockID ||
                       block == otherIDs.roadLineBlockID;
  return isLevel || cell.y < SurfaceAt(seed, cell.x, cell.z);
}

int CommonTerrainGenerator::RemapHeight(float noise) const {
  // The ramp is a public setting that can change at any time, so the table is refilled whenever
  // the ramp differs from the sampled copy.
  if (sampledRamp_ != terrainHeightRamp) {
    for (std::size_t i = 0; i < heights_.size(); ++i)
      heights_[i] = engine::RoundToInt(terrainHeightRamp.At(float(i)));
    sampledRamp_ = terrainHeightRamp;
  }
  // Damaged settings of a world can give NaN here, which std::max turns into 0 if it is the second
  // argument.
  return heights_[int(std::min(std::max(0.0f, noise), float(heights_.size() - 1)))];
}

void CommonTerrainGenerator::FillColumn(ChunkCells& chunk, int x, int z, const Ground& ground,
                                        const Street& street) {
  const int bottom = chunk.InWorld(0, 0, 0).y, side = chunk.SideLength, surface = ground.surface;
  // Fills the column between two world heights. Heights outside of the chunk are skipped.
  auto fill = [&](int from, int to, std::uint16_t id) {
    for (int y = std::max(from - bottom, 0); y < std::min(to - bottom, side); ++y)
      chunk.SetVoxelSimple(x, y, z, id);
  };
  auto isHere = [&](int height) { return height >= bottom && height < bottom + side; };

  // With surface 20 and a draw of 3, stone ends below y = 17, dirt fills 17 and 18, and 19 is the
  // top block.
  const int top = surface - 1, dirt = surface - Range(2, 5);
  const bool grass = !ground.snow && top > waterHeight;
  fill(bottom, dirt, otherIDs.stoneBlockID);
  fill(dirt, top, otherIDs.dirtBlockID);
  // A building may have its floor here already.
  const bool isFree = !isHere(top) || chunk.GetVoxelSimple(x, top - bottom, z) == 0;
  if (isFree)
    fill(top, surface,
         ground.snow ? otherIDs.snowBlockID
         : grass     ? otherIDs.grassBlockID
                     : otherIDs.beachBlockID);

  const int sea = waterHeight - 1;
  // `sea` is the top water layer. With waterHeight 12 and surface 8, water fills 8 to 10, and cell
  // 11 gets water or ice, or stays empty as an air hole.
  if (fastWater && surface <= sea) {
    fill(surface, sea, otherIDs.waterBlockID);
    if (animals.waterPlaceProbability > 0)
      for (int y = surface; y < sea; ++y)
        if (Value() < animals.waterPlaceProbability) fill(y, y + 1, animals.animalSpawnerBlockID);
    if (!ice.enabled)
      fill(sea, waterHeight, otherIDs.waterBlockID);
    else if (Value() > ice.airHolesProbability)
      fill(sea, waterHeight, otherIDs.iceBlockID);
  }

  // The street cuts through ground and water, so it comes after both. Returning here keeps plants
  // and chests off it.
  if (street.Covers(x, z)) return BuildStreet(chunk, x, z, surface, street);
  if (grass && isFree && isHere(top)) Decorate(chunk, x, top - bottom, z, ground);
  // If the top block is the last cell of this chunk, the surface cell belongs to the chunk above,
  // which handles it in its own call.
  if (!isHere(surface)) return;
  const int y = surface - bottom;
  // A chest may replace water, but on land the cell must be empty, so that it doesn't overwrite
  // what Decorate put there.
  if (algae.spawnAlgaeEnable && surface <= algae.maxAlgaeSpawnHeight &&
      Value() < algae.placeProbability)
    PlantOneOf(algae.algaeIDs, chunk, x, y, z);
  else if (chests.spawnUnderwater && Value() < chests.placeProbability &&
           (surface <= sea || chunk.GetVoxelSimple(x, y, z) == 0))
    AddChest(chunk, x, y, z);
}

// ---- Streets ------------------------------------------------------------------------------------

CommonTerrainGenerator::Street CommonTerrainGenerator::StreetIn(int seed,
                                                                const ChunkCells& chunk) const {
  // A lane width of 3 in a chunk of 16 cells gives the cells 5 to 11: two lanes and the middle
  // line.
  const int middle = chunk.SideLength / 2, half = streets.streetLaneWidth;
  return {IsHorizontalStreetChunk(seed, chunk), IsVerticalStreetChunk(seed, chunk), middle - half,
          middle + half};
}

bool CommonTerrainGenerator::IsStreet(int seed, int row) const {
  if (!generateStreets) return false;
  // This is 1 at row 0 and 0 from `cityRange` on. With a range of 10, row 5 gets the mean of the
  // two probabilities.
  float nearness = engine::Clamp01((streets.cityRange - float(std::abs(row))) / streets.cityRange);
  // This runs for each column near a street, and the random generator is slow, so its numbers are
  // cached.
  StreetRandom& random = streetRandom_[(seed + row) & (streetRandom_.size() - 1)];
  // The mask maps negative sums into 0..63 too, but sums 64 apart share a slot, so the stored sum
  // is compared. A negative value marks a slot that was never filled, which would otherwise match
  // the sum 0.
  if (random.seed != seed + row || random.value < 0)
    random = {seed + row, Common::Utils::DeterministicRNG(seed + row).NextFloat()};
  return random.value <
         engine::Lerp(streets.minStreetProbability, streets.maxStreetProbability, nearness);
}
bool CommonTerrainGenerator::IsHorizontalStreetChunk(int seed, const ChunkCells& chunk) const {
  return IsStreet(seed, chunk.ChunkIndex.z);
}
bool CommonTerrainGenerator::IsVerticalStreetChunk(int seed, const ChunkCells& chunk) const {
  return IsStreet(seed, chunk.ChunkIndex.x);
}

void CommonTerrainGenerator::BuildStreet(ChunkCells& chunk, int x, int z, int surface,
                                         const Street& street) const {
  const int bottom = chunk.InWorld(0, 0, 0).y, middle = chunk.SideLength / 2;
  const int level = streets.streetLevel - bottom, roof = level + streets.tunnelHeight;
  auto isEdge = [&](int across) { return across == street.low || across == street.high; };
  // At a crossing the street along x lies on top.
  const int along = street.alongX ? x : z, across = street.alongX ? z : x;
  const std::uint8_t turn = street.alongX ? 1 : 0;
  const bool crossing = street.alongX && street.alongZ;

  for (int y = std::max(level, 0); y <= std::min(roof, chunk.SideLength - 1); ++y)
    chunk.SetVoxelSimple(x, y, z, 0);
  if (level >= 0 && level < chunk.SideLength) {
    // Dashes along the middle, and solid edges. A crossing has no edge lines, since they would run
    // across the other street.
    bool line = (along % 2 == 1 && across == middle) || (!crossing && isEdge(across));
    chunk.SetVoxelSimple(x, level, z, line ? otherIDs.roadLineBlockID : otherIDs.roadBlockID);
    if (line) chunk.SetRotation(x, level, z, turn);
  }
  // `level` can be -1 here: the road is then the top layer of the chunk below, and the car goes
  // into this chunk's lowest cells. With a lane width of 3, cars are 2 cells from the middle.
  if (level + 1 >= 0 && level + 1 < std::min(roof + 1, chunk.SideLength) &&
      std::abs(middle - across) == (streets.streetLaneWidth + 1) / 2 &&
      Value() < streets.carProbability) {
    chunk.SetVoxelSimple(x, level + 1, z, animals.animalSpawnerBlockID);
    chunk.SetRotation(x, level + 1, z, turn + 1);
  }
  // Pillars stand under the street's edges at every fourth cell. Where the ground reaches the
  // road, the loop below has nothing to fill.
  bool pillar =
      (street.alongZ && z % 4 == 3 && isEdge(x)) || (street.alongX && x % 4 == 3 && isEdge(z));
  if (pillar)
    for (int y = std::max(surface - bottom, 0); y < std::min(level, chunk.SideLength); ++y)
      chunk.SetVoxelSimple(x, y, z, streets.bridgeVoxelId);
}

// ---- Plants, animals and chests -----------------------------------------------------------------

void CommonTerrainGenerator::Decorate(ChunkCells& chunk, int x, int y, int z,
                                      const Ground& ground) const {
  const int height =
      std::clamp(Range(trees.treeHeightMin, trees.treeHeightMax), 1, chunk.SideLength);
  int start = 2, width = 1;
  // Crowns grow with the trunk: the heights 6, 7 and 8 give the widths 2, 3 and 4, and from 9 on
  // the width stays 5.
  if (height >= 9) {
    start = height - 6;
    width = 5;
  } else if (height >= 6) {
    start = Range(2, height - 4);
    width = height - 4;
  }
  // Negative beyond `treeToDesiredMaxDiff`, so that no draw wins there. At half that difference,
  // the probability is halved.
  float suitability = 1 - std::abs(float(y) - trees.desiredTreeY) / trees.treeToDesiredMaxDiff;
  if (ground.isWild && TreeCanFit(chunk, x, y, z, height, width) &&
      Value() < trees.placeProbability * suitability) {
    if (const auto* tree = PickTreeConfig())
      AddTree(chunk, {x, y + 1, z}, *tree, height, width, start);
    return;
  }
  // From here `y` is the cell above the ground. Nothing is planted if it lies in the next chunk or
  // is taken, for example by a wall or a tree's crown.
  if (++y == chunk.SideLength || chunk.GetVoxelSimple(x, y, z) != 0) return;
  // Each test draws anew, so later kinds get only what earlier ones leave: with 0.1 for animals
  // and 0.2 for special flowers, the flowers' share is 0.9 * 0.2 = 0.18.
  if (Value() < animals.placeProbability)
    chunk.SetVoxelSimple(x, y, z, animals.animalSpawnerBlockID);
  else if (Value() < specialFlowers.placeProbability)
    PlantOneOf(specialFlowers.flowersIDs, chunk, x, y, z);
  else if (Value() < flowers.placeFlowerProbability)
    PlantOneOf(flowers.flowersIDs, chunk, x, y, z);
  else if (Value() < chests.placeProbability)
    AddChest(chunk, x, y, z);
  else if (ground.lush > 5 && Value() < flowers.placeTallGrassProbability)
    chunk.SetVoxelSimple(x, y, z, flowers.tallGrassBlockID);
}

void CommonTerrainGenerator::AddChest(ChunkCells& chunk, int x, int y, int z) const {
  if (!Chests::get().CanPutChestThere(VoxelInfo::GetGlobalIndex(chunk, {x, y, z}))) return;
  chunk.SetVoxelSimple(x, y, z, chests.chestBlockId);
  chunk.SetRotation(x, y, z, std::uint8_t(Range(0, 3)));
}

// ---- Lakes --------------------------------------------------------------------------------------

void CommonTerrainGenerator::FillLakes(ChunkCells& chunk) const {
  // A hollow becomes a lake if it touches water, or if its surface has at least this many cells.
  constexpr std::size_t MinLakeSize = 180;
  // Lakes are filled only above this world height, in cells.
  constexpr int MinY = -16;
  const int level = waterHeight - 1 - chunk.InWorld(0, 0, 0).y, side = chunk.SideLength;
  // Only the chunk that holds the water's top layer searches, but its lakes can spread into loaded
  // neighbours.
  if (level < 0 || level >= side) return;
  struct Cell {
    ChunkCells* chunk;
    Index index;
    /// Steps to the next cell; returns false if its chunk isn't loaded. Cells are counted from
    /// their own chunk, so that the search can go around an unloaded one.
    bool Move(Direction direction) {
      index = index.GetAdjacentIndex(direction);
      chunk = chunk->Walk(index.x, index.y, index.z);
      return chunk != nullptr;
    }
    std::uint16_t Id() const { return chunk->GetVoxel(index); }
    Index WorldIndex() const { return chunk->InWorld(index.x, index.y, index.z); }
  };
  // World positions, kept across all searches of this call, so that a hollow that was rejected
  // isn't measured again from its other cells.
  std::unordered_set<Index> visited;
  for (int z = 0; z < side; ++z)
    for (int x = 0; x < side; ++x) {
      const Cell first{&chunk, {x, level, z}};
      if (first.Id() != 0 || !visited.insert(first.WorldIndex()).second) continue;
      std::vector<Cell> hollow{first};
      bool joinsWater = false;  // true if the hollow touches water
      // The list grows while it is walked. It is indexed, and `next` is a copy, because push_back
      // may move the elements.
      for (std::size_t i = 0; i < hollow.size(); ++i)
        for (Direction direction :
             {Direction::left, Direction::right, Direction::back, Direction::forward}) {
          Cell next = hollow[i];
          if (!next.Move(direction)) continue;
          joinsWater |= next.Id() == otherIDs.waterBlockID;
          if (next.Id() == 0 && visited.insert(next.WorldIndex()).second) hollow.push_back(next);
        }
      if (!joinsWater && hollow.size() < MinLakeSize) continue;
      for (Cell cell : hollow) {
        // The surface cell is filled first, then those below it until a block, an unloaded chunk
        // or the depth limit stops it.
        do cell.chunk->SetVoxel(cell.index, otherIDs.waterBlockID, true, 0);
        while (cell.Move(Direction::down) && cell.Id() == 0 && cell.WorldIndex().y > MinY);
      }
    }
}

// ---- Flat terrain -------------------------------------------------------------------------------

void FlatTerrainGenerator::GenerateVoxelData(int, ChunkCells& chunk) {
  constexpr int Top = 7;
  // The chunk at y = 0 gets 8 layers, and those below are filled wholly. Above, `end` isn't
  // positive and the loop doesn't run. The top must agree with the surface 8 that GroundAt
  // returns.
  const int end = std::min(Top + 1 - chunk.InWorld(0, 0, 0).y, chunk.SideLength);
  for (int z = 0; z < chunk.SideLength; ++z)
    for (int y = 0; y < end; ++y)
      for (int x = 0; x < chunk.SideLength; ++x)
        chunk.SetVoxelSimple(x, y, z, otherIDs.dirtBlockID);
}

}  // namespace Dunmarl
