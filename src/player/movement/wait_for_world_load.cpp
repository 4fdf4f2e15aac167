/*
 * Holds a claim on the motor's `carried` while the cell below the player can't be looked up, and
 * releases it once it can. IsOverAt is a separate, stricter test for callers that wait for
 * terrain.
 */
#include "player/movement/wait_for_world_load.h"

#include "voxel/core/engine.h"

REGISTER_COMPONENT(WaitForWorldLoad)

void WaitForWorldLoad::OnFrame() {
  auto* capsule = Owner().Get<engine::CapsuleMover>();
  auto* motor = Owner().Get<Dunmarl::CapsuleMotor>();
  if (!capsule || !motor) return;
  // This point lies one unit below the capsule's lower end.
  engine::vec3 feet = Owner().Position() - engine::Up * (capsule->height / 2 + 1);
  if (Dunmarl::Engine::PositionToVoxelInfo(feet))
    waits_.Release();
  else if (!waits_)
    waits_ = Common::Claim(motor->carried);
}

bool WaitForWorldLoad::IsOverAt(engine::vec3 position) {
  const auto* chunks = Dunmarl::Engine::ChunkManagerInstance.Get();
  if (!chunks) return true;
  const auto* around = Dunmarl::Engine::PositionToChunk(position);
  // A position without a chunk counts as still loading.
  return around && !around->Fresh && !chunks->SpawningChunks();
}
