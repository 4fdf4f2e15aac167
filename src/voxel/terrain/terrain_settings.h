// The settings of a terrain generator: how often things appear, and which blocks they use.
// Probabilities are 0..1.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/describe.h"

namespace Dunmarl {

struct FlowersConfig {
  std::uint16_t tallGrassBlockID = 159;
  float placeTallGrassProbability = 0.3f;  // applies only where the ground is lush
  float placeFlowerProbability = 0.1f;
  std::vector<std::uint16_t> flowersIDs{150, 151, 152, 153, 154, 155, 156, 157, 158};
  DESCRIBE(FlowersConfig, void, tallGrassBlockID, placeTallGrassProbability, placeFlowerProbability,
           flowersIDs)
};

/// Plants on the sea floor.
struct AlgaeConfig {
  bool spawnAlgaeEnable = false;
  int maxAlgaeSpawnHeight = 10;  // the highest y at which they grow
  float placeProbability = 0.1f;
  std::vector<std::uint16_t> algaeIDs;
  DESCRIBE(AlgaeConfig, void, spawnAlgaeEnable, maxAlgaeSpawnHeight, placeProbability, algaeIDs)
};

/// Rare flowers.
struct SpecialFlowersConfig {
  float placeProbability = 0;
  std::vector<std::uint16_t> flowersIDs{140, 141, 153};
  DESCRIBE(SpecialFlowersConfig, void, placeProbability, flowersIDs)
};

/// Blocks that spawn animals.
struct AnimalsSpawnerConfig {
  float placeProbability = 0.00055f;
  std::uint16_t animalSpawnerBlockID = 262;
  float waterPlaceProbability = 0;  // for each cell of the sea
  DESCRIBE(AnimalsSpawnerConfig, void, placeProbability, animalSpawnerBlockID,
           waterPlaceProbability)
};

struct ChestSpawnConfig {
  float placeProbability = 0.0005f;
  std::uint16_t chestBlockId = 1277;
  bool spawnUnderwater = false;
  DESCRIBE(ChestSpawnConfig, void, placeProbability, chestBlockId, spawnUnderwater)
};

/// Streets run straight along rows of chunks: on pillars across the sea, and in tunnels through
/// hills.
struct StreetsConfig {
  float carProbability = 0.008f;  // of a car, for each cell in the middle of a lane
  std::uint16_t bridgeVoxelId = 74;
  int streetLevel = 14;     // height of the road's cells
  int streetLaneWidth = 5;  // cells on each side of the middle
  float cityRange = 100;    // the distance from the origin, in chunks, where streets are rarest
  float maxStreetProbability = 0.1f, minStreetProbability = 0.02f;  // for each row of chunks
  int tunnelHeight = 5;
  DESCRIBE(StreetsConfig, void, carProbability, bridgeVoxelId, streetLevel, streetLaneWidth,
           cityRange, maxStreetProbability, minStreetProbability, tunnelHeight)
};

/// A frozen sea.
struct IceConfig {
  bool enabled = false;
  float airHolesProbability = 0.01f;
  DESCRIBE(IceConfig, void, enabled, airHolesProbability)
};

enum class TreeType { OAK, JUNGLE, SPRUCE, PALM, CACTUS, COCONUT_PALM, SAVANNAH_TREE, PALM_BLOCK };
DESCRIBE_ENUM(TreeType, OAK, JUNGLE, SPRUCE, PALM, CACTUS, COCONUT_PALM, SAVANNAH_TREE, PALM_BLOCK)

struct TreesConfig {
  struct Tree {
    TreeType type = TreeType::OAK;
    int probabilityWeight = 1;
    std::uint16_t trunkBlockID = 0, leavesBlockID = 0, fruitsBlockID = 0;
    DESCRIBE(Tree, void, type, probabilityWeight, trunkBlockID, leavesBlockID, fruitsBlockID)
  };
  float placeProbability = 0.05f;             // at the height `desiredTreeY`
  int treeHeightMin = 4, treeHeightMax = 13;  // in cells; the maximum is exclusive
  /// Trees are most likely at this y within a chunk, and don't grow at this distance from it.
  float desiredTreeY = 13, treeToDesiredMaxDiff = 20;
  std::vector<Tree> treeConfigs{{TreeType::OAK, 8, 6, 9, 0},
                                {TreeType::JUNGLE, 1, 69, 67, 0},
                                {TreeType::SPRUCE, 1, 72, 68, 0}};
  DESCRIBE(TreesConfig, void, placeProbability, treeHeightMin, treeHeightMax, desiredTreeY,
           treeToDesiredMaxDiff, treeConfigs)
};

}  // namespace Dunmarl
