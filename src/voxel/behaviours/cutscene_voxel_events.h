#pragma once

#include "engine/animation/controller.h"
#include "voxel/behaviours/template_spawner_voxel_events.h"

namespace Dunmarl {

/// A block that plays an animation on the player who uses it, such as a slide or a trampoline. The
/// animation starts at the cell's centre, with the cell's rotation.
class CutsceneVoxelEvents : public TemplateSpawnerVoxelEvents {
 public:
  std::shared_ptr<engine::Controller> cutsceneAnimatorController;
  float duration = 3;  // seconds for which the animation controls the player
  DESCRIBE(CutsceneVoxelEvents, TemplateSpawnerVoxelEvents, cutsceneAnimatorController, duration)
  REQUIRED(cutsceneAnimatorController)
};

}  // namespace Dunmarl
