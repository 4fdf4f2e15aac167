// How blocks react.
//
//   class BellEvents : public DefaultVoxelEvents {
//    public:
//     float loudness = 1;
//     DESCRIBE(BellEvents, DefaultVoxelEvents, loudness)
//     bool OnMouseDown(int button, const VoxelInfo& cell) override { ... }
//   };
//   REGISTER_COMPONENT(BellEvents)        // and <BellEvents/> inside the block's record
//
// One instance serves all cells of a block type, so it keeps nothing about a cell: that belongs
// into the chunk or the store.
#pragma once

#include "engine/core/template.h"
#include "voxel/core/voxel_info.h"

namespace Dunmarl {

/// What the player's hand does to an aimed cell.
enum MouseButton { AddButton = 0, DigButton = 1 };

/// Base of all behaviours; does nothing.
class VoxelEvents : public engine::Component {
 public:
  DESCRIBE(VoxelEvents, engine::Component)

  /// The chunk's mesh is about to be made. Called for each cell of types with `hasStartBehaviour`;
  /// objects that belong to a cell are put below the chunk now, since the last ones were destroyed.
  virtual void OnBlockRebuilded(Chunk&, int /*x*/, int /*y*/, int /*z*/) {}
  /// The player adds to the cell or digs it. False if that changed nothing, so that the player
  /// keeps what is in the hand.
  virtual bool OnMouseDown(int /*mouseButton*/, const VoxelInfo&) { return false; }
  virtual void OnLook(const VoxelInfo&) {}  // each frame, for the cell that is aimed at
  /// The block was just placed there by the player. False if it can't be there after all: the cell
  /// gets back what it held.
  virtual bool OnBlockPlace(const VoxelInfo&) { return true; }
  virtual void OnBlockDestroy(const VoxelInfo&) {}  // the cell still holds the block
  virtual void OnBlockChange(const VoxelInfo&) {}   // the cell was just rewritten
  virtual void OnBlockEnter(engine::Object& /*entering*/, const VoxelInfo&) {}
  virtual void OnBlockStay(engine::Object& /*staying*/, const VoxelInfo&) {}  // each physics step
  virtual void OnBlockRotate(const VoxelInfo&) {}
  /// What it puts into the world where it is placed; none for most.
  virtual const engine::Template* Brings() const { return nullptr; }
  /// What the player places to get this block: a family has one for all its shapes.
  virtual std::uint16_t PlacedAs(std::uint16_t block) const { return block; }

 protected:
  /// Puts a copy of a template onto a cell, until the next mesh is made: see OnBlockRebuilded.
  static engine::Object& Attach(const engine::Template& original, const VoxelInfo& cell);
  /// Lets a copy of a template stand by itself in the cell's world, which stores it. A vehicle
  /// learns which block it came from.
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
  /// Somewhere above a destroyed block.
  static engine::vec3 GetSpawnPosition(engine::vec3 position);
  /// Drops what falls out of the cell's block.
  static void Spawn(const VoxelInfo& cell, engine::vec3 lootPosition);
};

namespace VoxelEventsInstancesCache {
/// The behaviour of a block type, to be called for any of its cells. None if it has none.
VoxelEvents* GetInstanceForVoxelId(std::uint16_t voxelId);
}  // namespace VoxelEventsInstancesCache

}  // namespace Dunmarl
