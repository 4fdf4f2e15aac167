#pragma once

#include "engine/animation/controller.h"
#include "voxel/behaviours/template_spawner_voxel_events.h"

namespace Dunmarl {

/// A block that does something with the player who uses it: a slide, a trampoline. The player is
/// moved by the controller, beginning at the cell's centre and turned as the cell is.
class CutsceneVoxelEvents : public TemplateSpawnerVoxelEvents {
 public:
  std::shared_ptr<engine::Controller> cutsceneAnimatorController;
  float duration = 3;  // seconds
  DESCRIBE(CutsceneVoxelEvents, TemplateSpawnerVoxelEvents, cutsceneAnimatorController, duration)
  REQUIRED(cutsceneAnimatorController)
};

}  // namespace Dunmarl
