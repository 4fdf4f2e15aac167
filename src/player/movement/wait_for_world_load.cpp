#include "player/movement/wait_for_world_load.h"

#include "voxel/core/engine.h"

REGISTER_COMPONENT(WaitForWorldLoad)

void WaitForWorldLoad::OnFrame() {
  auto* capsule = Owner().Get<engine::CapsuleMover>();
  if (!capsule || (!capsule->Enabled() && !waits_)) return;  // somebody else switched it off
  engine::vec3 feet = Owner().Position() - engine::Up * (capsule->height / 2 + 1);
  waits_ = !Dunmarl::Engine::PositionToVoxelInfo(feet);
  if (capsule->Enabled() == waits_) capsule->SetEnabled(!waits_);
}
