// The settings of a terrain generator: how often things appear, and which blocks they use.
// Probabilities are 0..1.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/describe.h"

namespace Dunmarl {

struct FlowersConfig {
  std::uint16_t tallGrassBlockID = 159;
  /// The base probability of tall grass on a cell of lush ground.
  float placeTallGrassProbability = 0.3f;
  float placeFlowerProbability = 0.1f;
  std::vector<std::uint16_t> flowersIDs{150, 151, 152, 153, 154, 155, 156, 157, 158};
  DESCRIBE(FlowersConfig, void, tallGrassBlockID, placeTallGrassProbability, placeFlowerProbability,
           flowersIDs)
};

/// The terrain settings for plants on the sea floor.
struct AlgaeConfig {
  bool spawnAlgaeEnable = false;
  /// The highest y at which algae grow; CountrysideGenerator ignores it.
  int maxAlgaeSpawnHeight = 10;
  float placeProbability = 0.1f;
  std::vector<std::uint16_t> algaeIDs;
  DESCRIBE(AlgaeConfig, void, spawnAlgaeEnable, maxAlgaeSpawnHeight, placeProbability, algaeIDs)
};

/// The terrain settings for rare flowers.
struct SpecialFlowersConfig {
  float placeProbability = 0;
  std::vector<std::uint16_t> flowersIDs{140, 141, 153};
  DESCRIBE(SpecialFlowersConfig, void, placeProbability, flowersIDs)
};

/// The terrain settings for the blocks that spawn animals.
struct AnimalsSpawnerConfig {
  float placeProbability = 0.00055f;
  std::uint16_t animalSpawnerBlockID = 262;
  /// The probability of an animal spawner in each water cell of the sea; in CountrysideGenerator,
  /// on each cell of the sea floor.
  float waterPlaceProbability = 0;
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
  float carProbability = 0.008f;  // the probability of a car for each cell in a lane's middle
  std::uint16_t bridgeVoxelId = 74;
  int streetLevel = 14;     // the world y of the road's cells
  int streetLaneWidth = 5;  // the street's cells on each side of its centre line
  /// The distance from the world's origin, in chunks, beyond which streets are rarest.
  float cityRange = 100;
  /// The probability that a row of chunks has a street: at the origin, and beyond `cityRange`.
  float maxStreetProbability = 0.1f, minStreetProbability = 0.02f;
  int tunnelHeight = 5;
  DESCRIBE(StreetsConfig, void, carProbability, bridgeVoxelId, streetLevel, streetLaneWidth,
           cityRange, maxStreetProbability, minStreetProbability, tunnelHeight)
};

/// The terrain settings for ice on the sea.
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
  float placeProbability = 0.05f;  // the probability of a tree on a grass cell at `desiredTreeY`
  int treeHeightMin = 4, treeHeightMax = 13;  // in cells; the maximum is exclusive
  /// Trees are most likely at the y `desiredTreeY` within a chunk. They get rarer with the distance
  /// from it, and none grow `treeToDesiredMaxDiff` cells away.
  float desiredTreeY = 13, treeToDesiredMaxDiff = 20;
  std::vector<Tree> treeConfigs{{TreeType::OAK, 8, 6, 9, 0},
                                {TreeType::JUNGLE, 1, 69, 67, 0},
                                {TreeType::SPRUCE, 1, 72, 68, 0}};
  DESCRIBE(TreesConfig, void, placeProbability, treeHeightMin, treeHeightMax, desiredTreeY,
           treeToDesiredMaxDiff, treeConfigs)
};

}  // namespace Dunmarl
