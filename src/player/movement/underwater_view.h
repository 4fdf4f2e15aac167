#pragma once

#include <optional>

#include "engine/canvas/image.h"
#include "engine/graphics/camera.h"
#include "voxel/core/voxel_info.h"

namespace Dunmarl {

/// Returns the world height of the water surface above this cell, or none if the cell isn't water.
/// It looks only a few cells up.
std::optional<float> WaterSurfaceAbove(VoxelInfo cell);

/// Fogs the player's camera and tints the screen while the camera is under water. The player's body
/// may be above the surface then, or the other way round.
class UnderwaterView {
 public:
  UnderwaterView() = default;
  explicit UnderwaterView(engine::Camera* camera) : camera_(camera) {}

  /// Sets the HUD image that tints the screen.
  void SetOverlay(engine::Image* overlay);
  void ShowOverlay(bool visible) const;
  /// Adapts the view to the camera's position. Call it in each frame, after the camera has moved.
  void Update();
  /// Removes the fog and the tint.
  void Clear() { ShowDepth(0); }

 private:
  void ShowDepth(float depth);

  engine::Ref<engine::Camera> camera_;
  engine::Ref<engine::Image> overlay_;
  float depth_ = 0;  // the camera's depth below the water surface, in units; 0 above it
};

}  // namespace Dunmarl
