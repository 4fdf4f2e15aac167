#pragma once

namespace Dunmarl {

struct VoxelInfo;

/// Role of a component on an object that a block puts onto its cell.
struct OnCell {
  virtual ~OnCell() = default;
  /// The object was just made there, unturned: it turns itself as the cell is.
  virtual void SetCell(const VoxelInfo&) = 0;
};

}  // namespace Dunmarl
