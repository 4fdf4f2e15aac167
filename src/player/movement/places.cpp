#include "player/movement/places.h"

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

#include "engine/bodies/physics.h"
#include "player/movement/player_movement.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"
#include "voxel/terrain/common_terrain_generator.h"

namespace Dunmarl {

using engine::vec3;

namespace {

constexpr float HalfHeight = 0.75f;  // half the height of the player's body, in units

/// Generates the chunk at a position at once if it isn't loaded, and returns the position.
vec3 WithChunk(vec3 position) {
  ChunkManager::SpawnChunkFromServer(Engine::PositionToChunkIndex(position));
  return position;
}

VoxelInfo CellAt(vec3 position) { return Engine::PositionToVoxelInfo(WithChunk(position)); }
bool IsSolid(vec3 position) { return Standing::IsSolid(WithChunk(position)); }

vec3 DirectionOf(float yaw) { return engine::FromEuler({0, yaw, 0}) * engine::Forward; }

/// Rates the views from the positions in an area of the landscape. It uses the terrain generator's
/// heights and needs no chunks.
class Views {
 public:
  /// The side length of an area, in cells. The next area begins at that distance.
  static constexpr int AreaSize = 2 * 96;

  Views(CommonTerrainGenerator& land, int seed, int middleX, int middleZ)
      : sea_(land.waterHeight), middleX_(middleX), middleZ_(middleZ) {
    for (int z = -Reach; z <= Reach; z += Step)
      for (int x = -Reach; x <= Reach; x += Step)
        spots_.push_back(land.GroundAt(seed, middleX + x, middleZ + z));
  }

  struct View {
    float beauty;
    int x, z;
    float yaw;
  };
  /// Returns the views from all dry positions of the area, the most beautiful first.
  std::vector<View> Best() const {
    std::vector<View> all;
    std::array<Glance, Directions> around;
    for (int z = -Around; z <= Around; z += Step)
      for (int x = -Around; x <= Around; x += Step) {
        if (At(x, z).surface <= sea_ + 1) continue;
        for (int i = 0; i < Directions; ++i) around[i] = Look(x, z, YawOf(i));
        for (int i = 0; i < Directions; ++i) {
          View view{-0.01f * std::hypot(float(x), float(z)), x, z, YawOf(i)};
          int water = 0, houses = 0;
          for (int side = -2; side <= 2; ++side) {
            const Glance& glance = around[(i + side + Directions) % Directions];
            view.beauty += glance.beauty;
            water += glance.water;
            houses += glance.houses;
          }
          view.beauty += 0.25f * std::min(water, 12) + 0.4f * std::min(houses, 12);
          all.push_back(view);
        }
      }
    std::ranges::sort(all, std::greater(), &View::beauty);
    for (View& view : all) view.x += middleX_, view.z += middleZ_;
    return all;
  }

 private:
  // Distances in cells
  static constexpr int Step = 4, Around = AreaSize / 2, ViewDistance = 36,
                       Reach = Around + ViewDistance + Step;
  static constexpr int Directions = 20;
  static float YawOf(int direction) { return direction * 360.0f / Directions; }

  const CommonTerrainGenerator::Ground& At(float x, float z) const {
    auto index = [](float offset) { return engine::RoundToInt((offset + Reach) / Step); };
    return spots_[index(z) * (2 * Reach / Step + 1) + index(x)];
  }

  /// The view in one direction, with the number of points of water and of houses that are visible.
  struct Glance {
    float beauty = 0;
    int water = 0, houses = 0;
  };
  Glance Look(int x, int z, float yaw) const {
    const float eyes = float(At(x, z).surface) + 1.5f;
    const vec3 direction = DirectionOf(yaw);
    Glance glance;
    float skyline = -1;  // the slope of the line of sight to the skyline
    for (float distance = Step; distance <= ViewDistance; distance += Step) {
      const auto& spot = At(x + direction.x * distance, z + direction.z * distance);
      const int height = std::max(spot.surface, sea_);
      float slope = (float(height) - eyes) / distance;
      if (slope <= skyline) continue;  // hidden behind closer ground
      skyline = slope;
      if (height == sea_)
        ++glance.water;
      else
        glance.beauty += 0.3f * distance / ViewDistance;
      constexpr float MinHouseDistance = 12;  // a village looks better from outside
      glance.houses += !spot.isWild && distance > MinHouseDistance;
    }
    // The best skyline is of hills: it is neither flat nor a steep wall.
    constexpr float BestSlope = 0.22f;
    glance.beauty += 1 - std::abs(skyline - BestSlope) / BestSlope;
    return glance;
  }

  int sea_, middleX_, middleZ_;
  std::vector<CommonTerrainGenerator::Ground> spots_;
};

/// Whether the player can walk straight on from `feet`: over dry ground without steps of more than
/// one cell. It needs no chunks.
bool IsWalkable(CommonTerrainGenerator& land, int seed, vec3 feet, float yaw) {
  constexpr int Steps = 12;
  float height = feet.y;
  for (int step = 1; step <= Steps; ++step) {
    const vec3 position = glm::round(feet + DirectionOf(yaw) * float(step));
    const int surface = land.GroundAt(seed, int(position.x), int(position.z)).surface;
    if (surface <= land.waterHeight || std::abs(float(surface) - height) > 1) return false;
    height = float(surface);
  }
  return true;
}

/// Whether a spawn position has solid ground, the open sky above it, and a free view for the
/// player's eyes and for the third-person camera behind them. Roads don't count as ground.
bool IsOpen(vec3 feet, float yaw) {
  // Free cells that the player needs above him, behind him for the camera, and ahead of him. To the
  // far left and right, Near cells are enough.
  constexpr int Above = 12, Behind = 4, Near = 9, Ahead = 16;
  if (!IsSolid(feet - engine::Up)) return false;
  const std::uint16_t ground = CellAt(feet - engine::Up).GetVoxel();
  if (ground == Engine::usefulIDs.roadBlockID || ground == Engine::usefulIDs.roadLineBlockID)
    return false;
  for (int back = 0; back <= Behind; ++back)
    for (int y = back == 0 ? 0 : 3; y < Above; ++y)
      if (CellAt(feet - DirectionOf(yaw) * float(back) + engine::Up * float(y)).GetVoxel() != 0)
        return false;
  const vec3 camera = feet - DirectionOf(yaw) * float(Behind);
  for (int side = -40; side <= 40; side += 10)
    for (int distance = 0; distance < (std::abs(side) < 30 ? Ahead : Near); ++distance)
      for (int y = distance < Near ? 1 : 2; y <= 3; ++y)
        if (IsSolid(camera + engine::Up * float(y) +
                    DirectionOf(yaw + float(side)) * float(distance)))
          return false;
  return true;
}

}  // namespace

vec3 PlaceWithRoom(vec3 position) {
  constexpr int MaxHeight = 200;
  auto isFree = [&] {
    for (float offset : {-HalfHeight, 0.0f, HalfHeight})
      if (IsSolid(position + engine::Up * offset)) return false;
    return true;
  };
  while (position.y < MaxHeight && !isFree()) ++position.y;
  return position;
}

vec3 PlaceToStand(vec3 position, const engine::Object& player) {
  using namespace engine;
  constexpr float Radius = 0.35f;  // the radius of the player's body, in units
  constexpr float MaxDrop = 3;     // from a free position down to the ground
  const Physics::Filter solid{~(Layer::Mask(Layer::Collectible) | Layer::Mask(Layer::Nothing)),
                              Triggers::Ignored, &player};
  auto isFree = [&](vec3 center) {
    const vec3 end = Up * (HalfHeight - Radius);
    const Physics::Capsule body{center - end, center + end, Radius - 0.05f};
    return PlaceWithRoom(center) == center && Physics::Overlap(body, solid).empty();
  };
  // Returns the position on the ground below a free one. There is none on the edge of a deck or
  // wall, where the player would fall off.
  auto standBelow = [&](vec3 center) -> std::optional<vec3> {
    constexpr float Step = 0.5f;
    const Physics::Sphere feet{center - Up * (HalfHeight - Radius), Radius - 0.05f};
    const auto ground = Physics::Sweep(feet, -Up, MaxDrop, solid);
    if (!ground || !Physics::Ray(center, -Up, HalfHeight + ground->distance + Step, solid))
      return std::nullopt;
    return center - Up * std::max(ground->distance - 0.06f, 0.0f);
  };
  // Looks at the head, too, because algae can be in the cell of the body.
  auto isInWater = [](vec3 center) {
    return Standing::At(center) == Standing::Matter::Water ||
           Standing::At(center + Up * HalfHeight) == Standing::Matter::Water;
  };
  if (isFree(position)) return position;
  std::optional<vec3> inWater, inTheAir;
  // A position beside a car is better than one on its roof. The half steps find room below a
  // ceiling that is only two cells high.
  for (float up : {0.0f, -0.5f, 0.5f, 1.0f, -1.0f, 2.0f, -2.0f, 3.0f})
    for (int distance = 1; distance <= 6; ++distance)
      for (int direction = 0; direction < 8; ++direction) {
        const vec3 offset = FromEuler({0, direction * 45.0f, 0}) * Forward * float(distance);
        const vec3 other = position + offset + Up * up;
        if (Physics::Ray(position, other - position, glm::distance(other, position),
                         {Layer::Mask(Layer::Terrain), Triggers::Ignored}) ||
            !isFree(other))
          continue;
        const auto place = standBelow(other);
        const bool isWet = isInWater(place.value_or(other - Up * MaxDrop));
        if (place && !isWet) return *place;
        auto& worse = isWet ? inWater : inTheAir;
        if (!worse) worse = place.value_or(other);
      }
  // On a boat out at sea he stands up where he sat.
  for (float up = 0.5f; inWater && up <= 3; up += 0.5f)
    if (const vec3 above = position + Up * up; isFree(above))
      if (const auto place = standBelow(above)) return *place;
  if (inWater) return *inWater;
  return inTheAir.value_or(PlaceWithRoom(position));
}

vec3 PlaceToComeDown(vec3 position, int width) {
  constexpr int Reach = 24;  // cells to each side in which it looks for ground
  using Body = PlayerMovement;
  auto hasGround = [&](vec3 column) {
    for (column.y = Body::MAX_DEPTH; column.y < Body::HEIGHT_TO_TELEPORT_IF_FALLING; ++column.y)
      if (IsSolid(column)) return true;
    return false;
  };
  auto isWideGround = [&](vec3 column) {
    for (int x = 0; x < width; ++x)
      for (int z = 0; z < width; ++z)
        if (!hasGround(column + vec3(x - width / 2, 0, z - width / 2))) return false;
    return true;
  };
  std::vector<vec3> offsets;
  for (int x = -Reach; x <= Reach; ++x)
    for (int z = -Reach; z <= Reach; ++z) offsets.emplace_back(x, 0, z);
  std::ranges::sort(offsets, {}, [](vec3 offset) { return glm::length(offset); });
  position.y = Body::HEIGHT_TO_TELEPORT_IF_FALLING;
  for (const vec3 offset : offsets)
    if (const vec3 column = glm::round(position) + offset; isWideGround(column))
      return PlaceWithRoom(column);
  return PlaceWithRoom(position);
}

/// Lowers a position until the player's body stands on a block.
static vec3 OntoGround(vec3 position) {
  constexpr int MinHeight = -16;
  const vec3 toGround = engine::Up * (HalfHeight + 0.5f);
  while (position.y > MinHeight && CellAt(position - toGround).GetVoxel() == 0) --position.y;
  return position;
}

Standpoint FindStart() {
  constexpr int MaxAreas = 10;
  constexpr int MaxTries = 120;  // in each area, because each try may generate chunks
  const Engine& engine = *Engine::EngineInstance;
  if (auto* land = dynamic_cast<CommonTerrainGenerator*>(Engine::TerrainGenerator.Get())) {
    const int seed = Engine::WorldSeed();
    // If an area is all sea, the search goes on in the next one.
    for (int area = 0; area < MaxAreas; ++area) {
      std::vector<vec3> blocked;  // positions without a free view; their neighbours are skipped
      for (const auto& view : Views(*land, seed, area * Views::AreaSize, 0).Best()) {
        vec3 feet(view.x, land->GroundAt(seed, view.x, view.z).surface, view.z);
        if (!IsWalkable(*land, seed, feet, view.yaw)) continue;
        if (std::ranges::any_of(blocked,
                                [&](vec3 other) { return glm::distance(other, feet) < 3; }))
          continue;
        if (IsOpen(feet, view.yaw)) return {feet + engine::Up * (HalfHeight - 0.45f), view.yaw};
        blocked.push_back(feet);
        if (blocked.size() == MaxTries) break;
      }
    }
  }
  return {OntoGround(PlaceWithRoom(engine.startPlayerPosition)), engine.startPlayerYRotation};
}

}  // namespace Dunmarl
