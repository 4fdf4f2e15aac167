/*
 * Looks for terrain with a fresh sphere overlap at the object's position on each call; triggers
 * don't count.
 */
#include "player/cameras/camera_nearby_ground_check.h"

#include "engine/bodies/physics.h"

REGISTER_COMPONENT(CameraNearbyGroundCheck)

bool CameraNearbyGroundCheck::groundNearby() const {
  using namespace engine;
  return !Physics::Overlap(Physics::Sphere{Owner().Position(), radius},
                           {Layer::Mask(Layer::Terrain), Triggers::Ignored})
              .empty();
}
