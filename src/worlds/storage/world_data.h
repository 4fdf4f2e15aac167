// The data of a world that the game can read without loading the world.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/describe.h"
#include "engine/core/math.h"
#include "engine/graphics/sprite.h"
#include "ports/wild_animals.h"

struct DownloadWorld;

/// A recipe that a world's quests unlock.
struct Recipe {
  int id = 0;            // the craftable's id
  int quest_needed = 0;  // how many of the world's quests must be done to unlock the recipe
  DESCRIBE(Recipe, void, id, quest_needed)
};

/// The record of one world. All lists of worlds share the same records, so a change is seen in all
/// of them.
struct WorldData {
  std::string name;
  std::string uniqueId;
  /// Both are true for the world that the player chose last.
  bool lastUsed = false, selected = false;
  bool savedAtStart = false;   // the world was saved at least once
  bool screenWasMade = false;  // the world has a thumbnail
  /// When the world was last chosen, in Unix seconds; the largest value for a new world until it is
  /// chosen.
  std::int32_t timestamp = 0;
  std::string titleId, descriptionId;  // translation keys of the shop's texts
  /// True for a world that came with the game and was never entered: its files are still only in
  /// content/.
  bool resources = false;
  /// The two parts of the folder name that GetResourcesPath returns.
  std::string resourcesPath, resourcesSubfolderPath;
  std::string tilesetName;  // the file of the world's own tileset; empty for the game's
  /// All three flags are true for a world that is sold in the shop. `isPaymentNeeded` stays true
  /// after the purchase; PlayerWorlds knows what the player owns.
  bool isDownloadFinished = false, isDownloaded = false, isPaymentNeeded = false;
  std::int64_t serverTime = 0;
  std::vector<Recipe> recepies;
  int cost = 0;
  bool startingWorld = false;
  std::string terrainName;  // the name of the world's terrain settings file; empty means "terrain"
  int questLimit = 40;
  int sortOrder = 0;
  std::string landscape;  // the key of the world's Landscape; empty to use the scene's own terrain
  DESCRIBE(WorldData, void, name, uniqueId, lastUsed, selected, savedAtStart, screenWasMade,
           timestamp, titleId, descriptionId, resources, resourcesPath, resourcesSubfolderPath,
           tilesetName, isDownloadFinished, isDownloaded, isPaymentNeeded, serverTime, recepies,
           cost, startingWorld, terrainName, questLimit, sortOrder, landscape)

  // The player's spawn point and yaw. Without them a spawn point is searched. They aren't stored.
  std::optional<engine::vec3> startPosition;
  std::optional<float> startRot;  // the player's yaw at `startPosition`, in degrees
  /// The wild animals that the world's entry in the shop lists for it. Not saved.
  std::vector<WildAnimal> animals;

  /// Which of the game's own worlds this is, counted from 0; none for a world that the player made
  /// or bought. Unlike the index in the list, it never changes.
  std::optional<int> ShippedNumber() const;
  /// Marks this world as sold in the shop, and copies the price, spawn point, animals, recipes,
  /// quest limit, text keys, time and sort order from its shop entry, `world`.
  void SetAsDownloaded(const DownloadWorld& world);

  /// Returns false for a world of the shop whose files haven't been downloaded.
  bool CheckDownloadStatus() const { return !isDownloaded || isDownloadFinished; }
  /// Returns the world's folder, which is the prefix of all its keys in the store.
  std::string GetPath() const;
  /// Returns the folder in content/ of a world that came with the game.
  std::string GetResourcesPath() const;
  std::string GetImagePath() const;

  /// Loads the world's thumbnail. Returns null if it has none.
  std::shared_ptr<engine::Sprite> GetThumbnailImage() const;
};
using WorldDataPtr = std::shared_ptr<WorldData>;

/// The player's worlds, as they are stored.
struct WorldsList {
  std::vector<WorldDataPtr> data;
  DESCRIBE(WorldsList, void, data)
  void OnAfterDeserialize() { std::erase(data, nullptr); }
};
