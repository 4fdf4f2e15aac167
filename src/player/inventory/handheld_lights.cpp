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
  if (std::exchange(held_, held) == held) return;
  const bool shines = Engine::GetVoxelTemplate(held).Get<TorchVoxelEvents>();
  if (torch->ActiveSelf() != shines) TorchOn();
}

}  // namespace Gameplay
