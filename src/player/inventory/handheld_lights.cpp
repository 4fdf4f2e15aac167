/*
 * Compares the held block and its surroundings with the last frame and acts only on a change. A
 * toggle made through TorchOn from elsewhere therefore lasts until the block or the water state
 * changes.
 */
#include "player/inventory/handheld_lights.h"

#include "voxel/behaviours/torch_voxel_events.h"
#include "voxel/core/engine.h"

namespace Gameplay {

REGISTER_COMPONENT(HandheldLights)

void HandheldLights::TorchOn() { torch->SetActive(!torch->ActiveSelf()); }

void HandheldLights::OnFrame() {
  using namespace Dunmarl;
  if (!Engine::Initialized || !torch) return;
  const int held = ExampleInventory::HeldBlock;
  const auto* light = Engine::GetVoxelTemplate(held).Get<TorchVoxelEvents>();
  // Water is looked up at the light's own position, not the player's.
  const bool isExtinguished =
      light && light->burns &&
      Engine::PositionToVoxelInfo(torch->Position()).GetVoxel() == Engine::usefulIDs.waterBlockID;
  if (std::exchange(last_, {held, isExtinguished}) == std::pair(held, isExtinguished)) return;
  const bool shines = light && !isExtinguished;
  // TorchOn toggles, so it may be called only when the state differs.
  if (torch->ActiveSelf() != shines) TorchOn();
}

}  // namespace Gameplay
