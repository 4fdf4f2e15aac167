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
  int x = 0, z = 0;  // of its low corner in the chunk
  std::string blueprintResourceName;
  DESCRIBE(BlueprintWithPosition, void, x, z, blueprintResourceName)
};

struct CityChunk {
  int x = 0, z = 0;  // from this chunk to the city's middle
  std::vector<BlueprintWithPosition> blueprintsWithPosition;
  DESCRIBE(CityChunk, void, x, z, blueprintsWithPosition)
};

/// All measures are chunks.
struct City {
  Index index;  // of the middle; y is not used
  int radius = 0;
  int interpolationRadius = 0;  // where the land around has its own height again
  std::vector<CityChunk> cityChunks;
  /// It has streets of its own, where its landscape has any. Cities of older worlds don't.
  bool hasStreets = false;
  DESCRIBE(City, void, index, radius, interpolationRadius, cityChunks, hasStreets)
};

/// On the engine's object, beside a BuildingTerrainGenerator. Cities are at the same places in all
/// worlds, and again every 120 chunks; their buildings are drawn once for each world and stored.
class CityManager : public engine::Component {
 public:
  struct BlueprintWithChance {
    std::shared_ptr<BlueprintData> blueprint;
    float chanceToSpawn = 1;
    DESCRIBE(BlueprintWithChance, void, blueprint, chanceToSpawn)
    REQUIRED(blueprint)
  };
  /// A chunk is filled in passes: for each free place, the first building of the list that fits and
  /// is lucky gets it. Put large buildings into the first passes.
  struct Pass {
    float chance = 1;  // that a chunk has it
    std::vector<BlueprintWithChance> blueprintsWithChance;
    DESCRIBE(Pass, void, chance, blueprintsWithChance)
  };
  std::vector<Pass> passesToSet;
  DESCRIBE(CityManager, engine::Component, passesToSet)

  static constexpr int scale = 120;  // chunks until the cities repeat

  /// Those around the world's middle. Loaded or drawn when they are first asked for.
  const std::vector<City>& Cities();
  /// None if there are no cities.
  const City* GetNearestCity(Index chunk);
  /// A chunk's place among those that repeat.
  static Index GetRelativeIndex(Index chunk);

 private:
  std::vector<City> GenerateCities() const;
  std::vector<BlueprintWithPosition> FillChunkWithBlueprints() const;

  std::optional<std::vector<City>> cities_;
};

}  // namespace Dunmarl
