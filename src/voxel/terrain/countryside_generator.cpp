/*
 * Builds chunks of countryside: buildings, layered ground, water, streets, plants and small
 * decorations. GenerateVoxelData fills one chunk, but reads heights and plants from a Plot, which
 * PlotAt works out once for the whole vertical column of chunks and keeps in plots_. GroundAt
 * supplies the heights: it moves the base class's ground towards street level, and Survey and
 * Plants both build on it. Random choices come from hashes of the seed and the world position, so
 * chunks that meet agree without reading each other.
 */
#include "voxel/terrain/countryside_generator.h"

#include "voxel/core/engine.h"

namespace Dunmarl {

using Common::Utils::Perlin;

REGISTER_COMPONENT(CountrysideGenerator)

namespace {
// Divides and rounds down, where C++ rounds towards zero. With a side of 16, cell -1 gives 0 / 16
// - 1 = -1 and cell -17 gives -16 / 16 - 1 = -2.
int ChunkOf(int cell, int side) { return cell >= 0 ? cell / side : (cell + 1) / side - 1; }
/// Eases a value that rises from 0 to 1, so that it starts and ends slowly.
float SmoothStep(float t) {
  t = engine::Clamp01(t);
  return t * t * (3 - 2 * t);
}
}  // namespace

void CountrysideGenerator::GenerateVoxelData(int seed, ChunkCells& chunk) {
  const int bottom = chunk.InWorld(0, 0, 0).y, side = chunk.SideLength;
  // Buildings come first, because FillColumn keeps a floor that it finds in the ground's top cell.
  AddBuildings(seed, chunk);
  const Plot& plot = PlotAt(seed, chunk.ChunkIndex);
  const Street street = StreetIn(seed, chunk);
  const bool hasStreet = (street.alongX || street.alongZ) && bottom <= streets.streetLevel + 8;
  // `highest` is exclusive: from there upwards the plot has no ground, water or plant, so the
  // chunk keeps only what AddBuildings put in it.
  if (bottom >= plot.highest && !hasStreet) return;
  for (int z = 0; z < side; ++z)
    for (int x = 0; x < side; ++x) {
      const Index cell = chunk.InWorld(x, 0, z);
      const auto& column = plot.columns[z * side + x];
      // The hash uses y = 0 and not the chunk's own height, so all chunks of the column agree on
      // soil depth, snow and ice holes.
      FillColumn(chunk, x, z, column, PositionHash(seed, cell.x, 0, cell.z));
      if (hasStreet && street.Covers(x, z)) BuildStreet(chunk, x, z, column.surface, street);
    }
  for (const Plant& plant : plot.plants) plant.Draw(chunk);
}

// ---- Heights ------------------------------------------------------------------------------------

int CountrysideGenerator::NaturalHeight(float x, float z, float& hills) const {
  const float broad = Perlin(x * perlinTerrainScaleX, z * perlinTerrainScaleZ);
  hills = Noise().Evaluate(x * 0.016f, z * 0.016f);
  const float small = Noise().Evaluate(x * 0.05f + 70, z * 0.05f);
  return RemapHeight(broad * 79 + hills * hilliness + small * bumps);
}

int CountrysideGenerator::CityLevel(int seed, Index center) const {
  // GroundAt pulls the ground beside streets to this same height, so town and street lie level.
  // Without streets, the natural height at the centre counts.
  if (generateStreets) return streets.streetLevel + 1;
  const int side = Engine::ChunkSideLength;
  float hills;
  return std::max(NaturalHeight(float(center.x * side + side / 2 + seed),
                                float(center.z * side + side / 2 + seed), hills),
                  waterHeight + 3);
}

float CountrysideGenerator::StreetNearness(int seed, int coordinate) const {
  constexpr float ValleyWidth = 22;  // cells from the street's edge to natural ground
  const int side = Engine::ChunkSideLength, row = ChunkOf(coordinate, side);
  float nearness = 0;
  for (int other : {row, row - 1, row + 1}) {
    if (!IsStreet(seed, other)) continue;
    // The street runs along the middle of its row. With a side of 32 and a lane width of 3,
    // coordinate 30 in row 0 is 14 - 3 - 1 = 10 cells away, so its nearness is 1 - 10 / 22 = 0.55.
    // On the street the distance is negative and the nearness exceeds 1, which SmoothStep clamps.
    const int distance =
        std::abs(coordinate - other * side - side / 2) - streets.streetLaneWidth - 1;
    nearness = std::max(nearness, 1 - float(distance) / ValleyWidth);
  }
  return SmoothStep(nearness);
}

/// Whether a town's main street crosses the chunk. Each town has one along x and one along z
/// through its centre, but the smallest towns have only the one along x.
bool CountrysideGenerator::IsMainStreet(Index chunk, bool alongX) const {
  constexpr int SmallRadius = 2;  // chunks; a town of this radius has only one main street
  auto* cities = generateStreets ? Owner().Get<CityManager>() : nullptr;
  const City* city = cities ? cities->GetNearestCity(chunk) : nullptr;
  if (!city || !city->hasStreets) return false;
  const Index offset = city->index - CityManager::GetRelativeIndex(chunk);
  const int along = alongX ? offset.x : offset.z, across = alongX ? offset.z : offset.x;
  // The street ends one chunk short of the radius: a radius of 3 gives the offsets -2..2 from the
  // centre.
  return across == 0 && std::abs(along) < city->radius && (alongX || city->radius > SmallRadius);
}

bool CountrysideGenerator::IsHorizontalStreetChunk(int seed, const ChunkCells& chunk) const {
  return IsStreet(seed, chunk.ChunkIndex.z) || IsMainStreet(chunk.ChunkIndex, true);
}
bool CountrysideGenerator::IsVerticalStreetChunk(int seed, const ChunkCells& chunk) const {
  return IsStreet(seed, chunk.ChunkIndex.x) || IsMainStreet(chunk.ChunkIndex, false);
}

CommonTerrainGenerator::Ground CountrysideGenerator::GroundAt(int seed, int x, int z) {
  Ground ground = BuildingTerrainGenerator::GroundAt(seed, x, z);
  if (generateStreets && ground.surface > waterHeight) {
    const float nearness = std::max(StreetNearness(seed, x), StreetNearness(seed, z));
    // Moves the surface part of the way to the street. With streetLevel 40, ground at 55 and a
    // nearness of 0.5, it changes by 0.5 * (41 - 55) = -7 and ends at 48.
    ground.surface +=
        engine::RoundToInt(nearness * float(streets.streetLevel + 1 - ground.surface));
  }
  ground.snow = ground.surface >= snowFrom;
  return ground;
}

int CountrysideGenerator::SurfaceAt(int seed, int x, int z) {
  const int side = Engine::ChunkSideLength;
  const Index chunk{ChunkOf(x, side), 0, ChunkOf(z, side)};
  return PlotAt(seed, chunk).columns[(z - chunk.z * side) * side + x - chunk.x * side].surface;
}

bool CountrysideGenerator::IsGround(int seed, Index cell, std::uint16_t block) {
  if (BuildingTerrainGenerator::IsGround(seed, cell, block)) return true;
  if (std::ranges::find(strata, block) != strata.end() && cell.y < SurfaceAt(seed, cell.x, cell.z))
    return true;
  const int side = Engine::ChunkSideLength;
  const Plot& plot = PlotAt(seed, {ChunkOf(cell.x, side), 0, ChunkOf(cell.z, side)});
  // Boulders stick out of the ground, so each one is asked whether it has this block at the cell.
  // The plot also lists plants rooted in neighbouring chunks, so boulders that cross a border are
  // found.
  return std::ranges::any_of(plot.plants, [&](const Plant& plant) {
    const Index offset = cell - plant.base;
    return plant.kind->shape == Shape::Rock && plant.kind->trunk == block &&
           plant.At(offset.x, offset.y, offset.z) == block;
  });
}

// ---- Data that all chunks of a column share -----------------------------------------------------

const CountrysideGenerator::Plot& CountrysideGenerator::PlotAt(int seed, Index chunk) {
  // A plot holds the data of one column of chunks. The cache has room for this many plots along x
  // and along z.
  constexpr int CacheSide = 32;
  chunk.y = 0;
  if (plots_.empty()) plots_.resize(CacheSide * CacheSide);
  // The mask wraps negative indices too: -1 & 31 is 31. Columns 32 chunks apart share a slot and
  // replace each other, so a returned reference keeps its data only until such a column is asked
  // for.
  Plot& plot = plots_[(chunk.z & (CacheSide - 1)) * CacheSide + (chunk.x & (CacheSide - 1))];
  if (plot.chunk == chunk && plot.seed == seed) return plot;
  plot.seed = seed;
  plot.chunk = chunk;
  // Survey must run before Plants: it resets `highest`, which Plants then raises. Both read the
  // seed and chunk set above.
  Survey(plot);
  Plants(plot);
  return plot;
}

void CountrysideGenerator::Survey(Plot& plot) {
  const int side = Engine::ChunkSideLength, paddedSide = side + 2;
  std::vector<Ground> ground;
  ground.reserve(std::size_t(paddedSide) * paddedSide);
  for (int z = -1; z <= side; ++z)
    for (int x = -1; x <= side; ++x)
      ground.push_back(GroundAt(plot.seed, plot.chunk.x * side + x, plot.chunk.z * side + z));
  plot.columns.clear();
  plot.highest = waterHeight;
  for (int z = 0; z < side; ++z)
    for (int x = 0; x < side; ++x) {
      const Ground* at = &ground[(z + 1) * paddedSide + x + 1];
      const int lowest = std::min(std::min(at[-1].surface, at[1].surface),
                                  std::min(at[-paddedSide].surface, at[paddedSide].surface));
      plot.columns.push_back({std::int16_t(at->surface), std::int16_t(lowest), at->isWild});
      plot.highest = std::max(plot.highest, at->surface + 1);
    }
}

// Lists the plants that can reach into this column, also those rooted next door. The tests use the
// settings, the seed and world positions, so neighbouring plots accept the same plant and each
// draws its own part.
void CountrysideGenerator::Plants(Plot& plot) {
  constexpr int Spacing = 4;  // cells; each square of this size can have one plant
  const int side = Engine::ChunkSideLength;
  // Widens the range by Reach. With a side of 32, chunk 0 looks at the squares from ChunkOf(-7, 4)
  // = -2 to ChunkOf(39, 4) = 9.
  auto first = [&](int chunk) { return ChunkOf(chunk * side - Growth::Reach, Spacing); };
  auto last = [&](int chunk) { return ChunkOf((chunk + 1) * side + Growth::Reach, Spacing); };
  plot.plants.clear();
  for (int row = first(plot.chunk.z); row <= last(plot.chunk.z); ++row)
    for (int column = first(plot.chunk.x); column <= last(plot.chunk.x); ++column) {
      const std::uint32_t hash = PositionHash(plot.seed, column, 1, row);
      const float chance = RandomFraction(hash);
      if (chance >= std::max(treesInWoods, treesInMeadows)) continue;
      const int x = column * Spacing + int(hash >> 8 & 3), z = row * Spacing + int(hash >> 12 & 3);
      const float wood =
          SmoothStep(Noise().Evaluate(float(x) * 0.013f, float(z) * 0.013f + 40) * 1.3f + 0.5f);
      if (chance >= engine::Lerp(treesInMeadows, treesInWoods, wood)) continue;
      if (IsStreet(plot.seed, ChunkOf(x, side)) || IsStreet(plot.seed, ChunkOf(z, side))) continue;
      const Ground ground = GroundAt(plot.seed, x, z);
      if (ground.surface <= waterHeight) continue;
      const Growth* kind = KindFor(plot.seed, x, z, ground.surface, hash);
      if (!kind) continue;
      bool fits = true;  // plants need nearly level ground outside of towns
      for (auto [a, b] : {std::pair(-1, 0), {1, 0}, {0, -1}, {0, 1}}) {
        fits = fits && std::abs(GroundAt(plot.seed, x + a, z + b).surface - ground.surface) < 2;
        fits = fits && GroundAt(plot.seed, x + a * Growth::Reach, z + b * Growth::Reach).isWild;
      }
      if (!fits) continue;
      // The plant keeps a pointer into the generator's `plants`, so that list must not change
      // while plots are cached.
      plot.plants.push_back({kind, {x, ground.surface, z}, hash});
      plot.highest = std::max(plot.highest, ground.surface + plot.plants.back().Height() + 2);
    }
}

/// Chooses the kind of plant at a position. Slowly changing noise makes plants of one kind grow
/// together.
const Growth* CountrysideGenerator::KindFor(int seed, int x, int z, int height,
                                            std::uint32_t hash) const {
  float all = 0;
  auto grows = [&](const Growth& kind) {
    return height >= kind.fromHeight && height <= kind.toHeight;
  };
  for (const Growth& kind : plants)
    if (grows(kind)) all += kind.share;
  const float grove = Perlin(float(x + seed) * 0.03f, float(z - seed) * 0.03f);
  // The random part mixes kinds where groves meet. It can lift the sum to 1.4, and taking the
  // fraction below wraps it round. With shares of 1 and 3, a choice of 1.2 gives 0.2 * 4 = 0.8,
  // which picks the first kind; 0.5 gives 2, which picks the second.
  const float choice = SmoothStep((grove - 0.5f) * 1.4f + 0.5f) + RandomFraction(hash, 5) * 0.4f;
  float left = (choice - std::floor(choice)) * all;
  for (const Growth& kind : plants)
    if (grows(kind) && (left -= kind.share) < 0) return &kind;
  return nullptr;
}

// ---- Cells --------------------------------------------------------------------------------------

void CountrysideGenerator::FillColumn(ChunkCells& chunk, int x, int z, const Plot::Column& column,
                                      std::uint32_t hash) const {
  const int bottom = chunk.InWorld(0, 0, 0).y, side = chunk.SideLength;
  // `surface` is the first cell above the ground, and `top` is the uppermost ground cell. `drop`
  // is negative where all four neighbours are higher.
  const int surface = column.surface, top = surface - 1, drop = surface - column.lowest;
  auto fill = [&](int from, int to, std::uint16_t id) {
    for (int y = std::max(from - bottom, 0); y < std::min(to - bottom, side); ++y)
      chunk.SetVoxelSimple(x, y, z, id);
  };
  const bool isRock = drop >= steep && top > waterHeight;
  // Rock has no dirt. Elsewhere the hash makes the dirt 2 or 3 cells deep: for a surface of 50,
  // from 47 or 46 up to 48.
  const int soil = isRock ? top : std::max(surface - 3 - int(hash & 1), 0);
  fill(bottom, soil, otherIDs.stoneBlockID);
  // Layers start 2 cells below the lowest neighbour, as deeper ones lie behind the ground next to
  // them. Each is 2 cells high and follows the world height, so layers run level across columns.
  if (!strata.empty())
    for (int y = std::max({bottom, column.lowest - 2, waterHeight});
         y < std::min(soil, bottom + side); ++y)
      fill(y, y + 1, strata[std::size_t(y) / 2 % strata.size()]);
  fill(soil, top, otherIDs.dirtBlockID);

  // The hash blurs the snow line. With snowFrom 60, snow lies on about a quarter of the columns at
  // 59, half at 60 and all from 62.
  const bool isSnowy = surface + int(hash >> 4 & 3) >= snowFrom + 2;
  const bool isGreen = top > waterHeight && !isSnowy && drop <= steep;
  const bool isTopHere = top >= bottom && top < bottom + side;
  // A building may have its floor here already.
  const bool isFree = isTopHere && chunk.GetVoxelSimple(x, top - bottom, z) == 0;
  if (isFree)
    fill(top, surface,
         top <= waterHeight ? otherIDs.beachBlockID
         : isSnowy          ? otherIDs.snowBlockID
         : isGreen          ? otherIDs.grassBlockID
         : strata.empty()   ? otherIDs.stoneBlockID
                            : strata[std::size_t(top) / 2 % strata.size()]);

  fill(surface, waterHeight - 1, otherIDs.waterBlockID);
  if (surface < waterHeight) {
    // The top layer of water is handled apart because it can freeze. An air hole in the ice stays
    // empty.
    const bool hole = RandomFraction(hash, 9) < ice.airHolesProbability;
    if (!ice.enabled || !hole)
      fill(waterHeight - 1, waterHeight, ice.enabled ? otherIDs.iceBlockID : otherIDs.waterBlockID);
  }
  if (surface < bottom || surface >= bottom + side) return;
  std::uint16_t& above = chunk.VoxelData[chunk.RawIndex(x, surface - bottom, z)];
  const float chance = RandomFraction(hash, 10);
  // Nothing grows on a building's floor.
  const bool isOnGround = top >= bottom ? isFree : true;
  if (surface < waterHeight - 2 && RandomFraction(hash, 15) < animals.waterPlaceProbability) {
    above = animals.animalSpawnerBlockID;
  } else if (surface < waterHeight - 2 && algae.spawnAlgaeEnable && !algae.algaeIDs.empty()) {
    if (chance < algae.placeProbability) above = algae.algaeIDs[hash % algae.algaeIDs.size()];
  } else if (surface == waterHeight && column.lowest < waterHeight && above == 0) {
    // This ground is level with the water and has a lower neighbour, so there is water beside it.
    if (chance < reeds) above = reedsBlockID;
  } else if (isGreen && isOnGround && above == 0) {
    Decorate(chunk, x, surface - bottom, z, hash);
  }
}

void CountrysideGenerator::Decorate(ChunkCells& chunk, int x, int y, int z,
                                    std::uint32_t hash) const {
  if (RandomFraction(hash, 11) < animals.placeProbability)
    return chunk.SetVoxelSimple(x, y, z, animals.animalSpawnerBlockID);
  if (RandomFraction(hash, 12) < chests.placeProbability) return AddChest(chunk, x, y, z);
  const Index cell = chunk.InWorld(x, y, z);
  // Flowers of one kind grow in patches, with single flowers between the patches.
  const float patch = Noise().Evaluate(float(cell.x) * 0.045f, float(cell.z) * 0.045f + 90);
  const float chance = RandomFraction(hash, 13);
  const auto& kinds = flowers.flowersIDs;
  if (!kinds.empty() && chance < flowers.placeFlowerProbability * (patch > 0.3f ? 3.0f : 0.25f)) {
    const float kind = Perlin(float(cell.x) * 0.025f + 7, float(cell.z) * 0.025f) * 1.6f - 0.3f;
    // The factor 3 lets the slow noise run through the list three times. With 4 kinds, 0.5 gives
    // 6, and 6 % 4 picks index 2.
    const std::size_t usual = std::size_t(engine::Clamp01(kind) * float(kinds.size() * 3));
    const std::size_t which = patch > 0.3f && (hash >> 6 & 7) ? usual : hash >> 9;
    return chunk.SetVoxelSimple(x, y, z, kinds[which % kinds.size()]);
  }
  // Grass gets denser as `patch` falls: 0.4 times the setting at 0, and the full setting at -0.6.
  if (patch < 0.1f && RandomFraction(hash, 14) < flowers.placeTallGrassProbability * (0.4f - patch))
    chunk.SetVoxelSimple(x, y, z, flowers.tallGrassBlockID);
}

}  // namespace Dunmarl
