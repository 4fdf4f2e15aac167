/*
 * Derives the camera's depth under water from the voxel cells above it, and turns that into haze
 * and a screen tint. Update measures the depth and ShowDepth applies it; depth_ remembers the last
 * value, so that the overlay changes only when the camera crosses the surface.
 */
#include "player/movement/underwater_view.h"

#include "player/movement/player_movement.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

/// Plants that grow in water count as water.
static bool IsWater(const VoxelInfo& cell) {
  return cell && (cell.GetVoxel() == Engine::usefulIDs.waterBlockID ||
                  cell.GetVoxelType().isPlacingInWater);
}

std::optional<float> WaterSurfaceAbove(VoxelInfo cell) {
  constexpr int MaxDepth = 8;  // cells; the view doesn't get any darker below that
  if (!IsWater(cell)) return {};
  for (int i = 0; i < MaxDepth && IsWater(cell.Next(Direction::up)); ++i)
    cell = cell.Next(Direction::up);
  // Half a cell above the cell's position is its upper face.
  return cell.Position().y + 0.5f;
}

void UnderwaterView::SetOverlay(engine::Image* overlay) {
  overlay_ = overlay;
  // ShowDepth won't touch the overlay until the next crossing, so a new image must get the current
  // state here.
  ShowOverlay(depth_ > 0);
}

void UnderwaterView::ShowOverlay(bool visible) const {
  if (!overlay_) return;
  overlay_->color.a = visible ? PlayerMovement::WATER_OVERLAY_VISIBLE_ALFA : 0;
  overlay_->Owner().SetActive(visible);
}

void UnderwaterView::Update() {
  if (!camera_) return;
  const engine::vec3 position = camera_->Owner().Position();
  const auto surface = WaterSurfaceAbove(Engine::PositionToVoxelInfo(position));
  ShowDepth(surface ? std::max(*surface - position.y, 0.0f) : 0);
}

/// The fog gets denser with the depth.
void UnderwaterView::ShowDepth(float depth) {
  const bool wasUnder = std::exchange(depth_, depth) > 0;
  if (wasUnder != (depth > 0)) ShowOverlay(depth > 0);
  // The haze reaches full strength at 5 units; a depth of 2.5 gives 0.5.
  if (camera_) camera_->haze = {0.10f, 0.34f, 0.58f, engine::Clamp01(depth / 5)};
}

}  // namespace Dunmarl
