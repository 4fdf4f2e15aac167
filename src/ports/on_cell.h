#pragma once

namespace Dunmarl {

struct VoxelInfo;

/// The interface of components whose object is spawned on a block's cell.
struct OnCell {
  virtual ~OnCell() = default;
  /// Tells the component its object's cell, right after the spawn. The object isn't rotated yet; to
  /// face as the block does, it must take the cell's rotation.
  virtual void SetCell(const VoxelInfo&) = 0;
};

}  // namespace Dunmarl
