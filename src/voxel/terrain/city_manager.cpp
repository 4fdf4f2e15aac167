#include "voxel/terrain/city_manager.h"

#include <bitset>

#include "common/core/json.h"
#include "engine/core/log.h"
#include "engine/core/random_sequence.h"
#include "ports/world_folders.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

using Common::Utils::JSONHelper::Deserialize, Common::Utils::JSONHelper::ToCompactJSON;
using engine::Random::Value;

REGISTER_COMPONENT(CityManager)

namespace {
constexpr int Side = 16;  // cells along each side of a chunk
// The positions of the cities form a pattern that repeats every CityManager::scale chunks. Between
// two repetitions is a border of this many chunks without city centres.
constexpr int Border = 10;
constexpr int CityCount = 16;  // cities in each repetition

/// Returns element `i` of the Halton sequence, whose elements are spread evenly over 0..1.
float HaltonSequence(int i, int base) {
  float result = 0, fraction = 1;
  for (; i > 0; i /= base) {
    fraction /= float(base);
    result += fraction * float(i % base);
  }
  return result;
}

bool IsValid(const City& city) {
  auto isIn = [](int value, int low, int high) { return low <= value && value < high; };
  return isIn(city.index.x, 0, CityManager::scale) && isIn(city.index.z, 0, CityManager::scale) &&
         isIn(city.radius, 0, CityManager::scale) &&
         isIn(city.interpolationRadius, city.radius + 1, CityManager::scale + 1) &&
         std::ranges::all_of(city.cityChunks, [&](const CityChunk& chunk) {
           return isIn(std::abs(chunk.x), 0, city.radius) &&
                  isIn(std::abs(chunk.z), 0, city.radius) &&
                  std::ranges::all_of(chunk.blueprintsWithPosition, [&](const auto& building) {
                    return isIn(building.x, 0, Side) && isIn(building.z, 0, Side);
                  });
         });
}

/// Loads the world's stored cities. Returns none if it has none yet, or if they can't be read.
std::optional<std::vector<City>> LoadCities() {
  try {
    const auto stored = WorldFolders::get().LoadCities(Engine::WorldPath);
    if (!stored) return std::nullopt;
    auto cities = Deserialize<std::vector<City>>(*stored);
    if (cities && !cities->empty() && std::ranges::all_of(*cities, IsValid)) return cities;
  } catch (const std::exception&) {
  }
  engine::Log::Error("The world's cities can't be read: their buildings are drawn anew");
  return std::nullopt;
}
}  // namespace

const std::vector<City>& CityManager::Cities() {
  if (cities_) return *cities_;
  cities_ = LoadCities();
  if (!cities_) {
    cities_ = GenerateCities();
    WorldFolders::get().SaveCities(Engine::WorldPath, ToCompactJSON(*cities_));
  }
  return *cities_;
}

/// The result depends only on the world's seed, so that a world always gets the same houses.
std::vector<City> CityManager::GenerateCities() const {
  const engine::Random::Sequence same{std::uint32_t(Engine::WorldSeed())};
  std::vector<City> cities(CityCount);
  for (int i = 0; i < CityCount; ++i) {
    City& city = cities[i];
    auto coordinate = [i](int base) {
      return Border / 2 + int(HaltonSequence(i, base) * float(scale - Border));
    };
    city.index = {coordinate(2), 0, coordinate(3)};
    city.radius = i % 4 + 2;
    city.interpolationRadius = i % 4 + 5;
    city.hasStreets = true;
    for (int x = -city.radius; x <= city.radius; ++x)
      for (int z = -city.radius; z <= city.radius; ++z)
        if (x * x + z * z < city.radius * city.radius)
          city.cityChunks.push_back({x, z, FillChunkWithBlueprints()});
  }
  return cities;
}

std::vector<BlueprintWithPosition> CityManager::FillChunkWithBlueprints() const {
  std::vector<BlueprintWithPosition> buildings;
  std::bitset<Side * Side> taken;
  /// Returns the side of the largest free square whose lowest corner is at x, z.
  auto freeSide = [&](int x, int z) {
    for (int side = 0;; ++side) {
      if (x + side == Side || z + side == Side) return side;
      for (int i = 0; i <= side; ++i)
        if (taken[(x + side) * Side + z + i] || taken[(x + i) * Side + z + side]) return side;
    }
  };
  for (const Pass& pass : passesToSet) {
    if (Value() > pass.chance) continue;
    for (int x = 0; x < Side; ++x)
      for (int z = 0; z < Side; ++z) {
        const int room = freeSide(x, z);
        for (const auto& [blueprint, chanceToSpawn] : pass.blueprintsWithChance) {
          // Buildings are turned later, so each takes a square.
          const int size = std::max(blueprint->width, blueprint->depth);
          if (room == 0 || size > room || chanceToSpawn < Value()) continue;
          buildings.push_back({x, z, blueprint->path});
          for (int i = 0; i < size; ++i)
            for (int j = 0; j < size; ++j) taken.set((x + i) * Side + z + j);
          break;
        }
      }
  }
  return buildings;
}

const City* CityManager::GetNearestCity(Index chunk) {
  const Index position = GetRelativeIndex(chunk);
  auto distance = [&](const City& city) {
    Index offset = city.index - position;
    return offset.x * offset.x + offset.z * offset.z;
  };
  auto nearest = std::ranges::min_element(Cities(), {}, distance);
  return nearest == Cities().end() ? nullptr : &*nearest;
}

Index CityManager::GetRelativeIndex(Index chunk) {
  auto relative = [](int value) { return (value % scale + scale) % scale; };
  return {relative(chunk.x), chunk.y, relative(chunk.z)};
}

}  // namespace Dunmarl
