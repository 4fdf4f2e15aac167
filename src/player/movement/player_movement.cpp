#include "player/movement/player_movement.h"

#include "engine/bodies/capsule_mover.h"
#include "engine/core/clock.h"
#include "voxel/core/engine.h"
#include "voxel/terrain/common_terrain_generator.h"

namespace Dunmarl {

REGISTER_COMPONENT(PlayerMovement)

bool PlayerMovement::IsGrounded() const { return true; }
bool PlayerMovement::PlayerIsMoving() const { return false; }
void PlayerMovement::AssignUnderwaterOverlay(engine::Image* overlay) {
  underwaterOverlay_ = overlay;
}
void PlayerMovement::OnCreated() {}

void PlayerMovement::OnStart() {
  Owner().SetPosition(FindStart());
  Owner().SetAngles({0, Engine::EngineInstance->startPlayerYRotation, 0});
}

engine::vec3 PlayerMovement::FindStart() {
  auto* land = dynamic_cast<CommonTerrainGenerator*>(Engine::TerrainGenerator.Get());
  if (!land) return {0, 50, 0};
  int seed = Engine::WorldSeed();
  for (int distance = 0; distance < 400; distance += 8)
    for (int x = -distance; x <= distance; x += 8)
      for (int z : {-distance, distance}) {
        int height = land->GroundAt(seed, x, z).surface;
        if (height > 14 && height < 24) return {x, height + 3, z};
      }
  return {0, CommonTerrainGenerator::MAX_TERRAIN_HEIGHT + 3, 0};
}
void PlayerMovement::OnFrame() {}
void PlayerMovement::OnPhysicsStep() {
  if (movementBlock_) return;
  engine::vec3 way(playerInputX, float(jumpPressed) - float(fallPressed), playerInputY);
  Owner().Get<engine::CapsuleMover>()->Move(Owner().Rotation() * way * 6.0f *
                                            engine::Clock::Delta());
}
void PlayerMovement::OnGameplayStarted() {}
void PlayerMovement::OnGameSavedFrequent() {}

}  // namespace Dunmarl
