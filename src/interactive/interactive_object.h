#pragma once

#include "engine/core/object.h"
#include "ports/on_cell.h"
#include "voxel/core/voxel_info.h"

/// Something that the player uses when he aims at it: a chest, a machine, a swing. Derive from it.
/// Most stand on the cell of a block (TemplateSpawnerVoxelEvents), and are made anew whenever the
/// blocks around them change: what has to outlast that belongs into the store.
class InteractiveObject : public engine::Component, public Dunmarl::OnCell {
 public:
  bool isUsable = true;
  /// For booths and cabins: whoever stands inside needn't aim at it.
  bool usableInside = false;
  DESCRIBE(InteractiveObject, engine::Component, isUsable, usableInside)

  virtual void OnUse() {}
  /// Within the first collider on it or below it.
  virtual bool Contains(engine::vec3 point) const;

  void SetCell(const Dunmarl::VoxelInfo& cell) override;

 protected:
  /// It stands on its cell now.
  virtual void Init() {}
  Dunmarl::VoxelInfo voxelInfo;
};

/// The same for a block that needs no object: a role of its behaviour.
struct UsableBlock {
  virtual ~UsableBlock() = default;
  virtual void OnUse(const Dunmarl::VoxelInfo& cell) = 0;
};
