// The cities of a world: where they are, and which building stands where.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/object.h"
#include "voxel/core/index.h"
#include "voxel/store/blueprint_data.h"

namespace Dunmarl {

struct BlueprintWithPosition {
  int x = 0, z = 0;  // the cell of the building's lowest corner in the chunk
  std::string blueprintResourceName;
  DESCRIBE(BlueprintWithPosition, void, x, z, blueprintResourceName)
};

struct CityChunk {
  int x = 0, z = 0;  // the offset from this chunk to the city's centre, in chunks
  std::vector<BlueprintWithPosition> blueprintsWithPosition;
  DESCRIBE(CityChunk, void, x, z, blueprintsWithPosition)
};

/// A city. Its position and radii are counted in chunks.
struct City {
  Index index;  // the centre chunk within the repeating pattern of cities; y is not used
  int radius = 0;
  /// The distance from the centre, in chunks, at which the ground has its natural height again.
  int interpolationRadius = 0;
  std::vector<CityChunk> cityChunks;
  /// Whether the city has streets of its own, if its landscape has streets. False in worlds of
  /// older versions.
  bool hasStreets = false;
  DESCRIBE(City, void, index, radius, interpolationRadius, cityChunks, hasStreets)
};

/// A component on the Engine's object, beside a BuildingTerrainGenerator. Cities are at the same
/// positions in all worlds, and repeat every 120 chunks. Their buildings are chosen at random once
/// for each world, and stored.
class CityManager : public engine::Component {
 public:
  struct BlueprintWithChance {
    std::shared_ptr<BlueprintData> blueprint;
    float chanceToSpawn = 1;
    DESCRIBE(BlueprintWithChance, void, blueprint, chanceToSpawn)
    REQUIRED(blueprint)
  };
  /// A city chunk is filled in passes. Each free spot gets the first building of the list that fits
  /// and wins its `chanceToSpawn`. Put large buildings into the first passes.
  struct Pass {
    float chance = 1;  // the probability, 0..1, that this pass of buildings runs for a city chunk
    std::vector<BlueprintWithChance> blueprintsWithChance;
    DESCRIBE(Pass, void, chance, blueprintsWithChance)
  };
  std::vector<Pass> passesToSet;
  DESCRIBE(CityManager, engine::Component, passesToSet)

  static constexpr int scale = 120;  // chunks until the cities repeat

  /// The cities of the pattern that repeats every `scale` chunks. They are loaded or generated at
  /// the first call.
  const std::vector<City>& Cities();
  /// Returns the city nearest to the chunk within the repeating pattern; null if there are none.
  const City* GetNearestCity(Index chunk);
  /// Maps a chunk to its position within the repeating pattern of cities.
  static Index GetRelativeIndex(Index chunk);

 private:
  std::vector<City> GenerateCities() const;
  std::vector<BlueprintWithPosition> FillChunkWithBlueprints() const;

  std::optional<std::vector<City>> cities_;
};

}  // namespace Dunmarl
