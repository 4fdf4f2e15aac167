#pragma once

#include "engine/core/object.h"
#include "player/hover/removable.h"
#include "ports/on_cell.h"
#include "voxel/core/voxel_info.h"

/// The base class of objects that the player aims at and uses, such as a chest, a machine or a
/// swing. Most are spawned by a block (TemplateSpawnerVoxelEvents) and are recreated whenever their
/// chunk's mesh is rebuilt, so keep lasting state in the store.
class InteractiveObject : public engine::Component, public Dunmarl::OnCell, public BlockGuard {
 public:
  bool isUsable = true;
  /// Whether the player may rotate and dig the block that spawned this object.
  bool isRotatable = true, isDestroyable = true;
  /// Whether the player can use this object while standing inside it, without aiming at it, as in a
  /// booth.
  bool usableInside = false;
  DESCRIBE(InteractiveObject, engine::Component, isUsable, isRotatable, isDestroyable, usableInside)

  virtual void OnUse() {}
  /// Whether the point is within the bounds of the first collider on this object or its children.
  virtual bool Contains(engine::vec3 point) const;

  bool AllowsDigging(const Dunmarl::VoxelInfo& cell) const override {
    return isDestroyable || cell != voxelInfo;
  }
  bool AllowsRotating(const Dunmarl::VoxelInfo& cell) const override {
    return isRotatable || cell != voxelInfo;
  }
  void SetCell(const Dunmarl::VoxelInfo& cell) override;

 protected:
  /// Override to set the object up once it is placed on its cell and `voxelInfo` is set.
  virtual void Init() {}
  Dunmarl::VoxelInfo voxelInfo;
};

/// An interface for the behaviour of a block that can be used without having an object, such as a
/// chair.
struct UsableBlock {
  virtual ~UsableBlock() = default;
  virtual void OnUse(const Dunmarl::VoxelInfo& cell) = 0;
};
