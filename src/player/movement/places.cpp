#include "player/movement/places.h"

#include <algorithm>
#include <vector>

#include "voxel/core/engine.h"
#include "voxel/terrain/common_terrain_generator.h"

namespace Dunmarl {

using engine::vec3;

namespace {

constexpr float HalfHeight = 0.75f;  // of the player's body

VoxelInfo CellAt(vec3 place) {
  ChunkManager::SpawnChunkFromServer(Engine::PositionToChunkIndex(place));
  return Engine::PositionToVoxelInfo(place);
}

bool IsSolid(vec3 place) { return Engine::Traits[CellAt(place).GetVoxel()].solidHeight > 0.5f; }

/// Looks at the landscape from a distance, before any chunk is made.
class Views {
 public:
  Views(CommonTerrainGenerator& land, int seed) : sea_(land.waterHeight) {
    for (int z = -Reach; z <= Reach; z += Step)
      for (int x = -Reach; x <= Reach; x += Step)
        heights_.push_back(std::max(land.GroundAt(seed, x, z).surface, sea_));
  }

  struct View {
    float beauty;
    int x, z;
    float yaw;
  };
  /// The most beautiful first.
  std::vector<View> Best() const {
    std::vector<View> all;
    for (int z = -Around; z <= Around; z += Step)
      for (int x = -Around; x <= Around; x += Step)
        if (Height(x, z) > sea_ + 1)
          for (float yaw = 0; yaw < 360; yaw += 30) all.push_back({Beauty(x, z, yaw), x, z, yaw});
    std::ranges::stable_sort(all, std::greater(), &View::beauty);
    return all;
  }

 private:
  static constexpr int Step = 4, Around = 64, Far = 36, Reach = Around + Far + Step;

  int Height(float x, float z) const {
    auto place = [](float at) { return engine::RoundToInt((at + Reach) / Step); };
    return heights_[place(z) * (2 * Reach / Step + 1) + place(x)];
  }

  /// Open in front, with water and hills behind it.
  float Beauty(int x, int z, float yaw) const {
    const int here = Height(x, z);
    float beauty = -0.01f * std::hypot(float(x), float(z));
    for (float side : {-25.0f, 0.0f, 25.0f}) {
      vec3 way = engine::FromEuler({0, yaw + side, 0}) * engine::Forward;
      for (int far = Step; far <= Far; far += Step) {
        int height = Height(x + way.x * far, z + way.z * far), rise = height - here;
        if (far <= 16)
          beauty -= std::max(rise, 0) + std::max(-rise - 6, 0);
        else
          beauty += rise > 0 ? std::min(rise, 8) * 0.15f : 0;
        if (height == sea_ && far > 8) beauty += 0.5f;
      }
    }
    return beauty;
  }

  int sea_;
  std::vector<int> heights_;
};

}  // namespace

vec3 PlaceWithRoom(vec3 place) {
  constexpr int Highest = 200;
  while (place.y < Highest &&
         (IsSolid(place - engine::Up * HalfHeight) || IsSolid(place + engine::Up * HalfHeight)))
    ++place.y;
  return place;
}

StartPlace FindStart() {
  constexpr int Tries = 40;  // each may make a chunk
  const Engine& engine = *Engine::EngineInstance;
  const StartPlace asGiven{PlaceWithRoom(engine.startPlayerPosition), engine.startPlayerYRotation};
  auto* land = dynamic_cast<CommonTerrainGenerator*>(Engine::TerrainGenerator.Get());
  if (!land) return asGiven;
  int seed = Engine::WorldSeed(), tries = 0;
  for (const auto& view : Views(*land, seed).Best()) {
    vec3 feet(view.x, land->GroundAt(seed, view.x, view.z).surface, view.z);
    // Neither below a tree or a roof, nor in one.
    bool free = IsSolid(feet - engine::Up);
    for (int y = 0; free && y < 12; ++y)
      free = CellAt(feet + float(y) * engine::Up).GetVoxel() == 0;
    if (free) return {feet + engine::Up * (HalfHeight - 0.45f), view.yaw};
    if (++tries == Tries) break;
  }
  return asGiven;
}

}  // namespace Dunmarl
