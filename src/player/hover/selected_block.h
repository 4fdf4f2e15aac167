#pragma once

#include "engine/graphics/renderer.h"
#include "voxel/core/voxel_info.h"

/// The frame around the block that is aimed at, drawn by the Model beside it. One is in the world's
/// scene.
class SelectedBlock : public engine::Component {
 public:
  DESCRIBE(SelectedBlock, engine::Component)

  /// Fits the block's shape.
  void Show(const Dunmarl::VoxelInfo& cell);
  void Hide();
  /// A film shows the world without it.
  void OnLateFrame() override;

 private:
  void MakeFrame();
  // Of the present frame
  engine::vec3 size_{0};
  float width_ = 0;
};
