/*
 * Copies terrain settings between a generator and a storable record, using one list of fields for
 * both directions.
 */
#include "voxel/terrain/common_terrain_data.h"

#include <tuple>

#include "voxel/core/engine.h"

namespace Dunmarl {

namespace {
/// Returns references to the settings that CommonTerrainData and CommonTerrainGenerator share.
template <class Settings>
auto Shared(Settings& s) {
  return std::tie(s.generateStreets, s.scaleWorldInX, s.scaleWorldInZ, s.flowers, s.specialFlowers,
                  s.trees, s.animals, s.otherIDs, s.streets, s.waterHeight, s.perlinTerrainScaleX,
                  s.perlinTerrainScaleZ, s.fastWater);
}
}  // namespace

CommonTerrainData::CommonTerrainData(const CommonTerrainGenerator& generator)
    : terrainHeightRamp(generator.terrainHeightRamp) {
  // Assigning the tuple of references copies field by field. The ramp is handled apart because its
  // type differs.
  Shared(*this) = Shared(generator);
}

void CommonTerrainData::ApplyToCommonGenerator(CommonTerrainGenerator& generator) const {
  generator.terrainHeightRamp = terrainHeightRamp.Deserialize();
  Shared(generator) = Shared(*this);
  // Keeps the engine's own copy of the block ids in step with the active generator.
  if (Engine::TerrainGenerator == &generator) Engine::usefulIDs = otherIDs;
}

}  // namespace Dunmarl
