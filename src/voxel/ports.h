// What the blocks' world asks of the features built upon it. (It tells them of chunks that come and
// go through ChunkManager::ChunkSpawned and ChunkDespawned.)
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "common/core/port.h"
#include "engine/core/object.h"
#include "voxel/core/voxel_info.h"

namespace Dunmarl {

using Common::Port;

/// The folders that worlds are stored in. Each is named by its path.
struct WorldFolders : Port<WorldFolders> {
  virtual ~WorldFolders() = default;

  /// Of the world that is played. May throw when there is none.
  virtual std::string GetCurrentPath() { return {}; }
  /// The key of its landscape (see landscape.h); empty for the scene's own.
  virtual std::string GetCurrentLandscape() { return {}; }
  virtual void CreateFolder(const std::string& /*path*/) {}
  /// Reads the settings that belong to the current world alone.
  virtual void LoadWorldSettings() {}
  /// Comes before each save. A world that came with the game can't be written: it is copied into a
  /// folder of its own, and Engine::UpdateWorldPath called.
  virtual void CheckSavingPath() {}

  virtual std::optional<int> LoadSeed(const std::string& /*path*/) { return {}; }
  virtual void SaveSeed(const std::string& /*path*/, int /*seed*/) {}

  /// The text that a CityManager made for the world. None if there is none yet.
  virtual std::optional<std::string> LoadCities(const std::string& /*path*/) { return {}; }
  virtual void SaveCities(const std::string& /*path*/, const std::string& /*cities*/) {}

  /// The text of a region (see region.h), named such as "0,0,-1". None if it was never stored.
  virtual std::optional<std::string> LoadRegion(const std::string& /*path*/,
                                                const std::string& /*region*/) {
    return {};
  }
  /// Hands all of them to the store.
  virtual void SaveRegions(const std::string& /*path*/,
                           std::map<std::string, std::string> /*regions*/) {}
};

/// Role of a component on an object that a block puts onto its cell.
struct OnCell {
  virtual ~OnCell() = default;
  /// The object was just made there, unturned: it turns itself as the cell is.
  virtual void SetCell(const VoxelInfo&) = 0;
};

/// Role of a vehicle's component.
struct MadeFromBlock {
  virtual ~MadeFromBlock() = default;
  virtual void InitAfterSpawnByPlayer(std::uint16_t block) = 0;
};

/// Objects that stand in the world by themselves.
struct PlacedObjects : Port<PlacedObjects> {
  virtual ~PlacedObjects() = default;
  /// A new one is there: it is to be stored with the world if it can be.
  virtual void RegisterTransform(engine::Object&) {}
};

/// What falls out of destroyed blocks.
struct Drops : Port<Drops> {
  virtual ~Drops() = default;
  virtual void Spawn(std::uint16_t /*block*/, engine::vec3 /*position*/) {}
};

/// Plans of buildings that stand in the world. Their missing blocks are cells with the block
/// `blueprintID`.
struct Blueprints : Port<Blueprints> {
  virtual ~Blueprints() = default;
  /// The block that belongs into a cell of the world; 0 if no plan has one there.
  virtual std::uint16_t GetRealVoxel(Index /*cell*/) const { return 0; }
  /// A cell of a plan's floor, which carries whoever walks over it.
  virtual bool IsFloor(Index /*cell*/) const { return false; }
};

/// The pet that helps the player to find things.
struct Pets : Port<Pets> {
  virtual ~Pets() = default;
  /// Where it wants the player to dig; none most of the time.
  virtual VoxelInfo resourceVoxelInfo() { return {}; }
  /// The player dug there: ends the search, and drops what was looked for.
  virtual void FindResource(engine::vec3 /*position*/) {}
};

/// What the player does and sees.
struct PlayerPort : Port<PlayerPort> {
  virtual ~PlayerPort() = default;
  // None without a player
  virtual const engine::Object* Body() { return nullptr; }
  /// Where he looks from, and to.
  virtual const engine::Object* Eyes() { return nullptr; }
  /// The player's own body would be inside of a thing that is put there.
  virtual bool StandsIn(const engine::Bounds& /*space*/) { return false; }
  virtual void BlockPlaced() {}
};

/// The chests of the landscape.
struct Chests : Port<Chests> {
  virtual ~Chests() = default;
  /// False for a cell whose chest was opened, by its global index.
  virtual bool CanPutChestThere(const std::string& /*globalVoxelId*/) { return true; }
};

}  // namespace Dunmarl
