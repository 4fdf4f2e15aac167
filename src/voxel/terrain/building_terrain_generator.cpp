/*
 * Levels the ground inside a city, blends it into the hills over a surrounding ring, and stamps
 * the city's buildings into a chunk before the ground is filled. Ground heights and buildings both
 * start from Around, which finds the nearest city and caches it together with the noise object.
 * NaturalHeight reads that noise object, so Around has to run first. Around returns a reference to
 * its cache, which a later call for another chunk overwrites.
 */
#include "voxel/terrain/building_terrain_generator.h"

#include "voxel/core/engine.h"

namespace Dunmarl {

using Common::Utils::Perlin, Common::Utils::SimplexNoise;

REGISTER_COMPONENT(BuildingTerrainGenerator)

namespace {
/// The first cell above a city's ground, counted from the bottom of its chunk. In our landscapes,
/// city ground is level with the streets.
constexpr int GroundInChunk = 2;

/// Writes the part of a building that lies in the chunk. `corner` is the building's lowest cell in
/// the chunk's coordinates. The building is turned so that its side at low x faces the city's
/// centre.
void PlaceBlueprint(ChunkCells& chunk, Index corner, const BlueprintData& data, Index toMiddle,
                    const std::vector<BuildingTerrainGenerator::Instead>& replaced) {
  // `toMiddle` points from the chunk to the centre, and x decides before z. With {0, 0, 3} the
  // side is Left, and the blueprint's x = 0 lands on the building's highest z, towards the centre.
  enum { Front, Back, Left, Right } side = Front;
  if (toMiddle.x > 0)
    side = Back;
  else if (toMiddle.x == 0 && toMiddle.z != 0)
    side = toMiddle.z > 0 ? Left : Right;
  const int lastX = data.width - 1, lastZ = data.depth - 1;
  for (int x = 0; x < data.width; ++x)
    for (int y = 0; y < data.height; ++y)
      for (int z = 0; z < data.depth; ++z) {
        const std::size_t from = data.At(x, y, z);
        Index cell{x, y, z};
        int turn = data.rotationsArray[from];
        if (side == Back) {
          cell = {lastX - x, y, lastZ - z};
          turn += 2;
        } else if (side == Left) {  // buildings on the left and right are also mirrored
          cell = {lastZ - z, y, lastX - x};
          turn = 3 - turn;
        } else if (side == Right) {
          cell = {z, y, x};
          turn = 1 - turn;
        }
        cell = cell + corner;
        if (!chunk.Inside(cell.x, cell.y, cell.z)) continue;
        const std::uint16_t id = data.voxelsArray[from];
        auto other = std::ranges::find(replaced, id, &BuildingTerrainGenerator::Instead::of);
        chunk.SetVoxelSimple(cell.x, cell.y, cell.z, other == replaced.end() ? id : other->block);
        // `1 - turn` can be negative. The mask wraps it into 0..3: 1 - 3 = -2 becomes 2.
        chunk.SetRotation(cell.x, cell.y, cell.z, std::uint8_t(turn & 3));
      }
}
}  // namespace

void BuildingTerrainGenerator::GenerateVoxelData(int seed, ChunkCells& chunk) {
  // FillColumn keeps a block that it finds in the ground's top cell, so buildings go first.
  // Written afterwards, the empty cells of a blueprint's lowest layer would cut holes into the
  // ground.
  AddBuildings(seed, chunk);
  CommonTerrainGenerator::GenerateVoxelData(seed, chunk);
}

int BuildingTerrainGenerator::NaturalHeight(float x, float z, float& hills) const {
  float wide =
      Perlin(x * perlinTerrainScaleX * scaleWorldInX, z * perlinTerrainScaleZ * scaleWorldInZ);
  hills = noise_->Evaluate(x * 0.055f * scaleWorldInX, z * 0.055f * scaleWorldInZ) * 9.1f;
  int height = RemapHeight(wide * 60.9f + 2 * hills);
  if (height > MOUNTAIN_DISTORTION_HEIGHT) height -= int(noise_->Evaluate(x * 0.1f, z * 0.1f) * 5);
  return height;
}

CommonTerrainGenerator::Ground BuildingTerrainGenerator::GroundAt(int seed, int x, int z) {
  const int side = Engine::ChunkSideLength;
  // Rounds down for negative cells too, where plain division rounds towards zero: with 16 cells a
  // side, -1 and -16 give chunk -1, and -17 gives -2.
  auto chunkOf = [side](int cell) { return cell >= 0 ? cell / side : (cell + 1) / side - 1; };
  const Index chunk{chunkOf(x), 0, chunkOf(z)};
  const auto& nearby = Around(seed, chunk);
  Ground ground;
  const int height = NaturalHeight(float(x + seed), float(z + seed), ground.lush);
  ground.surface = height;
  ground.snow = IsSnowy(height);
  if (!nearby.isNear) return ground;

  float nearness = 1;
  if (!nearby.isInside) {
    // Returns the distance along one axis to the middle of the city's centre chunk, in chunks.
    auto offset = [side](int cell, int center) {
      return float(center) + 0.5f - float(cell) / float(side);
    };
    float distance =
        glm::length(engine::vec2(offset(x, nearby.center.x), offset(z, nearby.center.z)));
    auto radius = float(nearby.city->radius);
    // Falls from 1 at `radius` to 0 at `interpolationRadius`, which must differ. With radii 2 and
    // 5, a column 3.5 chunks away gets 0.5, so a natural height of 24 and a level of 34 give
    // surface 29.
    nearness = engine::Clamp01(1 - (distance - radius) /
                                       (float(nearby.city->interpolationRadius) - radius));
  }
  ground.isWild = !nearby.isInside;
  ground.surface += int(nearness * float(nearby.level - height));
  return ground;
}

const BuildingTerrainGenerator::Surroundings& BuildingTerrainGenerator::Around(int seed,
                                                                               Index chunk) {
  chunk.y = 0;
  if (noise_ && noiseSeed_ == seed && aroundWhat_ == chunk) return around_;
  if (!noise_ || noiseSeed_ != seed) noise_ = std::make_unique<SimplexNoise>(seed);
  noiseSeed_ = seed;
  aroundWhat_ = chunk;
  around_ = {};
  auto* cities = Owner().Get<CityManager>();
  const City* city = cities ? cities->GetNearestCity(chunk) : nullptr;
  if (!city) return around_;
  // The offset is taken within the repeating pattern and then added to the real chunk: x = 250 is
  // 10 in the pattern, so a city at 12 has its centre at 252.
  const Index offset = city->index - CityManager::GetRelativeIndex(chunk);
  const int distance = offset.x * offset.x + offset.z * offset.z;
  around_.city = city;
  around_.isInside = distance < city->radius * city->radius;
  around_.isNear = distance < city->interpolationRadius * city->interpolationRadius;
  around_.center = chunk + offset;
  if (around_.isNear) around_.level = CityLevel(seed, around_.center);
  return around_;
}

// Chunks near a city pass the same centre, and so agree on one level. With 16 cells a side, a
// natural height of 40 gives layer 2 and level 34; the lowest possible level is 18.
int BuildingTerrainGenerator::CityLevel(int, Index center) const {
  float hills;
  const int side = Engine::ChunkSideLength;
  const int layer = NaturalHeight(float(center.x), float(center.z), hills) / side;
  return std::max(layer, 1) * side + GroundInChunk;
}

void BuildingTerrainGenerator::AddBuildings(int seed, ChunkCells& chunk) {
  const Surroundings& nearby = Around(seed, chunk.ChunkIndex);
  // The buildings' lowest layer in the chunk's coordinates. At level 34 it is 1 in the chunk that
  // starts at 32 and -15 in the one above, which still gets the upper part of buildings taller
  // than 15.
  const int floor = nearby.level - 1 - chunk.InWorld(0, 0, 0).y;
  if (!nearby.isInside || floor >= chunk.SideLength) return;
  // A chunk that a street crosses at the height of the city gets no houses.
  if (streets.streetLevel / chunk.SideLength == nearby.level / chunk.SideLength &&
      (IsHorizontalStreetChunk(seed, chunk) || IsVerticalStreetChunk(seed, chunk)))
    return;
  const Index toMiddle = nearby.center - chunk.ChunkIndex;
  for (const CityChunk& cityChunk : nearby.city->cityChunks) {
    if (cityChunk.x != toMiddle.x || cityChunk.z != toMiddle.z) continue;
    for (const auto& building : cityChunk.blueprintsWithPosition)
      if (auto data = engine::Load<BlueprintData>(building.blueprintResourceName))
        if (floor + data->height > 0)
          PlaceBlueprint(chunk, {building.x, floor, building.z}, *data, toMiddle, townBlocks);
    return;
  }
}

}  // namespace Dunmarl
