#pragma once

namespace Dunmarl {

struct VoxelInfo;

/// The interface of components whose object is spawned on a block's cell.
struct OnCell {
  virtual ~OnCell() = default;
  /// Called right after the spawn. The object isn't rotated yet, and should take the cell's
  /// rotation.
  virtual void SetCell(const VoxelInfo&) = 0;
};

}  // namespace Dunmarl
