#pragma once

#include "engine/graphics/renderer.h"
#include "voxel/core/voxel_info.h"

/// The outline around the aimed block, drawn by the Model on the same object. The world's scene has
/// one.
class SelectedBlock : public engine::Component {
 public:
  DESCRIBE(SelectedBlock, engine::Component)

  /// Moves the outline to a cell and fits it to the block's shape.
  void Show(const Dunmarl::VoxelInfo& cell);
  void Hide();
  /// Hides the outline while the main camera isn't the player's own.
  void OnLateFrame() override;

 private:
  void MakeFrame();
  // The size and line width that the mesh was last built for.
  engine::vec3 size_{0};
  float width_ = 0;
};
