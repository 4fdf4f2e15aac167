#include "voxel/terrain/building_terrain_generator.h"

#include "voxel/core/engine.h"

namespace Dunmarl {

using Common::Utils::Perlin, Common::Utils::SimplexNoise;

REGISTER_COMPONENT(BuildingTerrainGenerator)

namespace {
/// The ground of a city lies so many cells above the lowest one of its chunks. With the streets of
/// our landscapes that is at their height.
constexpr int GroundInChunk = 2;

/// Writes what is in the chunk of a building, so that the side at its low x looks to the middle of
/// the city.
void PlaceBlueprint(ChunkCells& chunk, Index corner, const BlueprintData& data, Index toMiddle,
                    const std::vector<BuildingTerrainGenerator::Instead>& replaced) {
  enum { Front, Back, Left, Right } look = Front;
  if (toMiddle.x > 0)
    look = Back;
  else if (toMiddle.x == 0 && toMiddle.z != 0)
    look = toMiddle.z > 0 ? Left : Right;
  const int lastX = data.width - 1, lastZ = data.depth - 1;
  for (int x = 0; x < data.width; ++x)
    for (int y = 0; y < data.height; ++y)
      for (int z = 0; z < data.depth; ++z) {
        const std::size_t from = data.At(x, y, z);
        Index cell{x, y, z};
        int turn = data.rotationsArray[from];
        if (look == Back) {
          cell = {lastX - x, y, lastZ - z};
          turn += 2;
        } else if (look == Left) {  // this one and the next are mirrored too
          cell = {lastZ - z, y, lastX - x};
          turn = 3 - turn;
        } else if (look == Right) {
          cell = {z, y, x};
          turn = 1 - turn;
        }
        cell = cell + corner;
        if (!chunk.Inside(cell.x, cell.y, cell.z)) continue;
        const std::uint16_t id = data.voxelsArray[from];
        auto other = std::ranges::find(replaced, id, &BuildingTerrainGenerator::Instead::of);
        chunk.SetVoxelSimple(cell.x, cell.y, cell.z, other == replaced.end() ? id : other->block);
        chunk.SetRotation(cell.x, cell.y, cell.z, std::uint8_t(turn & 3));
      }
}
}  // namespace

void BuildingTerrainGenerator::GenerateVoxelData(int seed, ChunkCells& chunk) {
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
  auto chunkOf = [side](int cell) { return cell >= 0 ? cell / side : (cell + 1) / side - 1; };
  const Index chunk{chunkOf(x), 0, chunkOf(z)};
  const auto& place = Around(seed, chunk);
  Ground ground;
  const int height = NaturalHeight(float(x + seed), float(z + seed), ground.lush);
  ground.surface = height;
  ground.snow = IsSnowy(height);
  if (!place.isNear) return ground;

  float nearness = 1;
  if (!place.isInside) {
    // In chunks, whose middles have whole numbers
    auto away = [side](int cell, int center) {
      return float(center) + 0.5f - float(cell) / float(side);
    };
    float distance = glm::length(engine::vec2(away(x, place.center.x), away(z, place.center.z)));
    auto radius = float(place.city->radius);
    nearness = engine::Clamp01(1 - (distance - radius) /
                                       (float(place.city->interpolationRadius) - radius));
  }
  ground.isWild = !place.isInside;
  ground.surface += int(nearness * float(place.level - height));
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
  const Index away = city->index - CityManager::GetRelativeIndex(chunk);
  const int distance = away.x * away.x + away.z * away.z;
  around_.city = city;
  around_.isInside = distance < city->radius * city->radius;
  around_.isNear = distance < city->interpolationRadius * city->interpolationRadius;
  around_.center = chunk + away;
  if (around_.isNear) around_.level = CityLevel(seed, around_.center);
  return around_;
}

int BuildingTerrainGenerator::CityLevel(int, Index center) const {
  float hills;
  const int side = Engine::ChunkSideLength;
  const int layer = NaturalHeight(float(center.x), float(center.z), hills) / side;
  return std::max(layer, 1) * side + GroundInChunk;
}

void BuildingTerrainGenerator::AddBuildings(int seed, ChunkCells& chunk) {
  const Surroundings& place = Around(seed, chunk.ChunkIndex);
  const int floor = place.level - 1 - chunk.InWorld(0, 0, 0).y;
  if (!place.isInside || floor >= chunk.SideLength) return;
  // Streets go through cities, or below them, but not through houses.
  if (streets.streetLevel / chunk.SideLength == place.level / chunk.SideLength &&
      (IsHorizontalStreetChunk(seed, chunk) || IsVerticalStreetChunk(seed, chunk)))
    return;
  const Index toMiddle = place.center - chunk.ChunkIndex;
  for (const CityChunk& part : place.city->cityChunks) {
    if (part.x != toMiddle.x || part.z != toMiddle.z) continue;
    for (const auto& building : part.blueprintsWithPosition)
      if (auto data = engine::Load<BlueprintData>(building.blueprintResourceName))
        if (floor + data->height > 0)
          PlaceBlueprint(chunk, {building.x, floor, building.z}, *data, toMiddle, townBlocks);
    return;
  }
}

}  // namespace Dunmarl
