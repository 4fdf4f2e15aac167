#include "player/movement/places.h"

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

#include "engine/bodies/physics.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"
#include "voxel/terrain/common_terrain_generator.h"

namespace Dunmarl {

using engine::vec3;

namespace {

constexpr float HalfHeight = 0.75f;  // of the player's body

/// The land there is needed now.
vec3 Made(vec3 place) {
  ChunkManager::SpawnChunkFromServer(Engine::PositionToChunkIndex(place));
  return place;
}

VoxelInfo CellAt(vec3 place) { return Engine::PositionToVoxelInfo(Made(place)); }
bool IsSolid(vec3 place) { return Standing::IsSolid(Made(place)); }

vec3 WayOf(float yaw) { return engine::FromEuler({0, yaw, 0}) * engine::Forward; }

/// Looks over the landscape around a place before any chunk is made.
class Views {
 public:
  /// From one of them to the next.
  static constexpr int Apart = 2 * 96;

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
  /// The most beautiful first.
  std::vector<View> Best() const {
    std::vector<View> all;
    std::array<Glance, Ways> around;
    for (int z = -Around; z <= Around; z += Step)
      for (int x = -Around; x <= Around; x += Step) {
        if (At(x, z).surface <= sea_ + 1) continue;
        for (int way = 0; way < Ways; ++way) around[way] = Look(x, z, YawOf(way));
        for (int way = 0; way < Ways; ++way) {
          View view{-0.01f * std::hypot(float(x), float(z)), x, z, YawOf(way)};
          int water = 0, houses = 0;
          for (int side = -2; side <= 2; ++side) {
            const Glance& glance = around[(way + side + Ways) % Ways];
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
  static constexpr int Step = 4, Around = Apart / 2, Far = 36, Reach = Around + Far + Step,
                       Ways = 20;
  static float YawOf(int way) { return way * 360.0f / Ways; }

  const CommonTerrainGenerator::Ground& At(float x, float z) const {
    auto place = [](float at) { return engine::RoundToInt((at + Reach) / Step); };
    return spots_[place(z) * (2 * Reach / Step + 1) + place(x)];
  }

  /// What can be seen in one direction.
  struct Glance {
    float beauty = 0;
    int water = 0, houses = 0;
  };
  Glance Look(int x, int z, float yaw) const {
    const float eyes = float(At(x, z).surface) + 1.5f;
    const vec3 way = WayOf(yaw);
    Glance seen;
    float skyline = -1;  // how steeply one looks up to it
    for (float far = Step; far <= Far; far += Step) {
      const auto& spot = At(x + way.x * far, z + way.z * far);
      const int height = std::max(spot.surface, sea_);
      float slope = (float(height) - eyes) / far;
      if (slope <= skyline) continue;  // hidden
      skyline = slope;
      if (height == sea_)
        ++seen.water;
      else
        seen.beauty += 0.3f * far / Far;
      constexpr float Outside = 12;  // of the village
      seen.houses += !spot.isWild && far > Outside;
    }
    // Hills, but no walls.
    constexpr float Best = 0.22f;
    seen.beauty += 1 - std::abs(skyline - Best) / Best;
    return seen;
  }

  int sea_, middleX_, middleZ_;
  std::vector<CommonTerrainGenerator::Ground> spots_;
};

/// The first steps lead over dry ground, up or down by one at a time. Needs no chunk.
bool LeadsOn(CommonTerrainGenerator& land, int seed, vec3 feet, float yaw) {
  constexpr int Steps = 12;
  float height = feet.y;
  for (int step = 1; step <= Steps; ++step) {
    const vec3 place = glm::round(feet + WayOf(yaw) * float(step));
    const int surface = land.GroundAt(seed, int(place.x), int(place.z)).surface;
    if (surface <= land.waterHeight || std::abs(float(surface) - height) > 1) return false;
    height = float(surface);
  }
  return true;
}

/// Neither below a tree or a roof nor in one, and nothing hides the view, from behind the head too:
/// who flies there comes down out of the open sky.
bool IsOpen(vec3 feet, float yaw) {
  constexpr int Above = 12, Behind = 4, Near = 9, Ahead = 16;
  if (!IsSolid(feet - engine::Up)) return false;
  const std::uint16_t ground = CellAt(feet - engine::Up).GetVoxel();
  if (ground == Engine::usefulIDs.roadBlockID || ground == Engine::usefulIDs.roadLineBlockID)
    return false;
  for (int back = 0; back <= Behind; ++back)
    for (int y = back == 0 ? 0 : 3; y < Above; ++y)
      if (CellAt(feet - WayOf(yaw) * float(back) + engine::Up * float(y)).GetVoxel() != 0)
        return false;
  const vec3 eyes = feet - WayOf(yaw) * float(Behind);
  for (int side = -40; side <= 40; side += 10)
    for (int far = 0; far < (std::abs(side) < 30 ? Ahead : Near); ++far)
      for (int y = far < Near ? 1 : 2; y <= 3; ++y)
        if (IsSolid(eyes + engine::Up * float(y) + WayOf(yaw + float(side)) * float(far)))
          return false;
  return true;
}

}  // namespace

vec3 PlaceWithRoom(vec3 place) {
  constexpr int Highest = 200;
  auto isFree = [&] {
    for (float part : {-HalfHeight, 0.0f, HalfHeight})
      if (IsSolid(place + engine::Up * part)) return false;
    return true;
  };
  while (place.y < Highest && !isFree()) ++place.y;
  return place;
}

vec3 PlaceToStand(vec3 place, const engine::Object& player) {
  using namespace engine;
  constexpr float Radius = 0.35f, Reach = 3;  // down to the ground
  const Physics::Filter solid{~(Layer::Mask(Layer::Collectible) | Layer::Mask(Layer::Nothing)),
                              Triggers::Ignored, &player};
  auto isFree = [&](vec3 at) {
    const vec3 end = Up * (HalfHeight - Radius);
    return PlaceWithRoom(at) == at &&
           Physics::Overlap(Physics::Capsule{at - end, at + end, Radius - 0.05f}, solid).empty();
  };
  if (isFree(place)) return place;
  std::optional<vec3> inTheAir;
  for (float up : {0, 1, -1, 2, -2, 3})  // rather beside a car than on its roof
    for (int far = 1; far <= 6; ++far)
      for (int way = 0; way < 8; ++way) {
        const vec3 aside = FromEuler({0, way * 45.0f, 0}) * Forward * float(far);
        const vec3 at = place + aside + Up * up;
        if (Physics::Ray(place, at - place, glm::distance(at, place),
                         {Layer::Mask(Layer::Terrain), Triggers::Ignored}) ||
            !isFree(at))
          continue;
        const Physics::Sphere feet{at - Up * (HalfHeight - Radius), Radius - 0.05f};
        if (auto ground = Physics::Sweep(feet, -Up, Reach, solid))
          return at - Up * std::max(ground->distance - 0.06f, 0.0f);
        if (!inTheAir) inTheAir = at;
      }
  return inTheAir.value_or(PlaceWithRoom(place));
}

/// Where somebody lands who falls from there.
static vec3 PlaceBelow(vec3 place) {
  constexpr int Deepest = -16;
  const vec3 step = engine::Up * (HalfHeight + 0.5f);
  while (place.y > Deepest && CellAt(place - step).GetVoxel() == 0) --place.y;
  return place;
}

Standpoint FindStart() {
  constexpr int Farthest = 10, Tries = 120;  // in each part of the land; each may make a chunk
  const Engine& engine = *Engine::EngineInstance;
  if (auto* land = dynamic_cast<CommonTerrainGenerator*>(Engine::TerrainGenerator.Get())) {
    const int seed = Engine::WorldSeed();
    // Where there is nothing but sea, the next shore is looked for.
    for (int part = 0; part < Farthest; ++part) {
      std::vector<vec3> hidden;  // what hides one view hides those beside it
      for (const auto& view : Views(*land, seed, part * Views::Apart, 0).Best()) {
        vec3 feet(view.x, land->GroundAt(seed, view.x, view.z).surface, view.z);
        if (!LeadsOn(*land, seed, feet, view.yaw)) continue;
        if (std::ranges::any_of(hidden, [&](vec3 at) { return glm::distance(at, feet) < 3; }))
          continue;
        if (IsOpen(feet, view.yaw)) return {feet + engine::Up * (HalfHeight - 0.45f), view.yaw};
        hidden.push_back(feet);
        if (hidden.size() == Tries) break;
      }
    }
  }
  return {PlaceBelow(PlaceWithRoom(engine.startPlayerPosition)), engine.startPlayerYRotation};
}

}  // namespace Dunmarl
