// Screen-space ambient occlusion: soft shadows in corners and where objects touch.
#pragma once

#include "engine/graphics/camera.h"

namespace engine {

/// Darkens what was drawn into the target's area so far, judging by its depth. The shaders'
/// surroundings must be those of the camera that drew it.
void DrawOcclusion(const Target& target, vec4 area);

}  // namespace engine
