// The terrain settings that a world can bring in a file.
#pragma once

#include "common/core/animation_curve_serializer.h"
#include "voxel/terrain/common_terrain_generator.h"

namespace Dunmarl {

/// Settings of a CommonTerrainGenerator, as a record for JSON texts.
///
///   auto desert = engine::Load<engine::Template>("terrain/desert");
///   CommonTerrainData data(*desert->Get<CommonTerrainGenerator>());
///   std::string text = JSONHelper::ToCompactJSON(data);
///
/// `algae`, `chests`, `ice` and `perlTerrainInterval` aren't part of it: the generator keeps its
/// own.
struct CommonTerrainData {
  AnimationCurveSerializer terrainHeightRamp;
  bool generateStreets = false;
  float scaleWorldInX = 1, scaleWorldInZ = 1;
  FlowersConfig flowers;
  SpecialFlowersConfig specialFlowers;
  TreesConfig trees;
  AnimalsSpawnerConfig animals;
  OtherIDsConfig otherIDs;
  StreetsConfig streets;
  int waterHeight = 12;
  float perlinTerrainScaleX = 0.01f, perlinTerrainScaleZ = 0.01f;
  bool fastWater = true;
  DESCRIBE(CommonTerrainData, void, terrainHeightRamp, generateStreets, scaleWorldInX,
           scaleWorldInZ, flowers, specialFlowers, trees, animals, otherIDs, streets, waterHeight,
           perlinTerrainScaleX, perlinTerrainScaleZ, fastWater)

  CommonTerrainData() = default;
  explicit CommonTerrainData(const CommonTerrainGenerator& generator);
  /// Copies these settings to the generator. Only chunks generated afterwards follow them.
  void ApplyToCommonGenerator(CommonTerrainGenerator& generator) const;
};

}  // namespace Dunmarl
