// Block behaviours: the callbacks of a block type.
//
//   class BellEvents : public DefaultVoxelEvents {
//    public:
//     float loudness = 1;
//     DESCRIBE(BellEvents, DefaultVoxelEvents, loudness)
//     bool OnMouseDown(int button, const VoxelInfo& cell) override { ... }
//   };
//   REGISTER_COMPONENT(BellEvents)        // and <BellEvents/> inside the block's record
//
// One instance serves all cells of a block type, so it must hold no state of a single cell. Keep
// that in the chunk or the store.
#pragma once

#include "engine/core/template.h"
#include "voxel/core/voxel_info.h"

namespace Dunmarl {

/// The values of OnMouseDown's `mouseButton`: place a block, or dig.
enum MouseButton { AddButton = 0, DigButton = 1 };

/// The base class of all block behaviours. Its callbacks do nothing.
class VoxelEvents : public engine::Component {
 public:
  DESCRIBE(VoxelEvents, engine::Component)

  /// Called before a chunk's mesh is rebuilt, for each cell whose type has `hasStartBehaviour`.
  /// Create the cell's objects here: those of the last rebuild have just been destroyed.
  virtual void OnBlockRebuilded(Chunk&, int /*x*/, int /*y*/, int /*z*/) {}
  /// Handles the player's attempt to place a block against the cell or to dig it (see MouseButton);
  /// the override does the placing or digging. Return false if no item is to be used up.
  virtual bool OnMouseDown(int /*mouseButton*/, const VoxelInfo&) { return false; }
  virtual void OnLook(const VoxelInfo&) {}  // called each frame while the cell is aimed at
  /// Called after the player has placed the block. Return false to refuse it: the cell then gets
  /// its old block back.
  virtual bool OnBlockPlace(const VoxelInfo&) { return true; }
  /// Called when the block is dug, before its cell is cleared.
  virtual void OnBlockDestroy(const VoxelInfo&) {}
  /// Called after Voxel::ChangeBlock wrote this block into the cell.
  virtual void OnBlockChange(const VoxelInfo&) {}
  virtual void OnBlockEnter(engine::Object& /*entering*/, const VoxelInfo&) {}
  /// Called each physics step while an object with a ColliderEventsSender stays in the cell.
  virtual void OnBlockStay(engine::Object& /*staying*/, const VoxelInfo&) {}
  virtual void OnBlockRotate(const VoxelInfo&) {}
  /// Returns the template that this block spawns, or null if it spawns none.
  virtual const engine::Template* Brings() const { return nullptr; }
  /// Returns the id under which the inventory lists this block. All shapes of a fence share one.
  virtual std::uint16_t PlacedAs(std::uint16_t block) const { return block; }

 protected:
  /// Instantiates a template at the cell's centre, as a child of its chunk. The copy is destroyed
  /// at the chunk's next mesh rebuild.
  static engine::Object& Attach(const engine::Template& original, const VoxelInfo& cell);
  /// Instantiates a template as an object that outlasts mesh rebuilds, and is stored with the world
  /// if it has a SaveTransform. Its MadeFromBlock components are told that it came from `block`.
  static engine::Object& SpawnInWorld(const engine::Template& original, const VoxelInfo& cell,
                                      engine::vec3 position, engine::quat rotation,
                                      std::uint16_t block);
};

/// An ordinary block: others can be placed against it, and it can be dug.
class DefaultVoxelEvents : public VoxelEvents {
 public:
  DESCRIBE(DefaultVoxelEvents, VoxelEvents)

  bool OnMouseDown(int mouseButton, const VoxelInfo& cell) override;
  bool OnBlockPlace(const VoxelInfo& cell) override;
  void OnBlockDestroy(const VoxelInfo& cell) override;
  void OnBlockRotate(const VoxelInfo& cell) override;

 protected:
  static constexpr float DROP_RANGE = 1;
  /// Returns a random position for loot above a destroyed block.
  static engine::vec3 GetSpawnPosition(engine::vec3 position);
  /// Drops the loot of the cell's block at `lootPosition`, or lets a pet be dug up there instead. A
  /// free block (free_blocks.h) drops no loot.
  static void Spawn(const VoxelInfo& cell, engine::vec3 lootPosition);
};

namespace VoxelEventsInstancesCache {
/// Returns the shared behaviour of a block type, or null if it has none.
VoxelEvents* GetInstanceForVoxelId(std::uint16_t voxelId);
}  // namespace VoxelEventsInstancesCache

}  // namespace Dunmarl
