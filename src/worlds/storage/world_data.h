// What is known of a world without loading it.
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

/// A recipe that belongs to a world.
struct Recipe {
  int id = 0;            // of what is crafted
  int quest_needed = 0;  // how many quests of this world come first
  DESCRIBE(Recipe, void, id, quest_needed)
};

/// The record of one world. Whoever lists worlds holds the same records, and changes them for all.
struct WorldData {
  std::string name;
  std::string uniqueId;
  bool lastUsed = false, selected = false;  // first in the list that is shown
  bool savedAtStart = false;                // was saved whole at least once
  bool screenWasMade = false;               // has a picture of itself
  std::int32_t timestamp = 0;               // Unix seconds of when it was last chosen
  std::string titleId, descriptionId;       // translation keys of the shop's texts
  /// It came with the game and was never entered: it has no folder yet.
  bool resources = false;
  std::string resourcesPath, resourcesSubfolderPath;  // where it lies in content/
  std::string tilesetName;                            // of a picture in its folder
  bool isDownloadFinished = false, isDownloaded = false, isPaymentNeeded = false;  // of the shop
  std::int64_t serverTime = 0;
  std::vector<Recipe> recepies;
  int cost = 0;
  bool startingWorld = false;
  std::string terrainName;  // of its landscape's file, if that isn't "terrain"
  int questLimit = 40;
  int sortOrder = 0;
  std::string landscape;  // its key; empty for the one that worlds had before there was a choice
  DESCRIBE(WorldData, void, name, uniqueId, lastUsed, selected, savedAtStart, screenWasMade,
           timestamp, titleId, descriptionId, resources, resourcesPath, resourcesSubfolderPath,
           tilesetName, isDownloadFinished, isDownloaded, isPaymentNeeded, serverTime, recepies,
           cost, startingWorld, terrainName, questLimit, sortOrder, landscape)

  // Where a player begins; the scene's own place if there is none. Not stored.
  std::optional<engine::vec3> startPosition;
  std::optional<float> startRot;  // degrees
  /// The wild animals that the shop's entry asks for. Not stored.
  std::vector<WildAnimal> animals;

  /// Which of the game's own worlds this is, counted from 0; none for a world that the player made
  /// or bought. Unlike the index in the list, it never changes.
  std::optional<int> ShippedNumber() const;
  /// Copies the shop's entry into the record.
  void SetAsDownloaded(const DownloadWorld& world);

  /// False for a world of the shop that isn't there yet.
  bool CheckDownloadStatus() const { return !isDownloaded || isDownloadFinished; }
  /// The folder of the world: all that is stored of it is named by that.
  std::string GetPath() const;
  /// Folder in content/ of a world that came with the game.
  std::string GetResourcesPath() const;
  std::string GetImagePath() const;

  /// The picture of the world, made while it was played. None if there is none.
  std::shared_ptr<engine::Sprite> GetThumbnailImage() const;
};
using WorldDataPtr = std::shared_ptr<WorldData>;

/// The player's worlds, as they are stored.
struct WorldsList {
  std::vector<WorldDataPtr> data;
  DESCRIBE(WorldsList, void, data)
  void OnAfterDeserialize() { std::erase(data, nullptr); }
};
