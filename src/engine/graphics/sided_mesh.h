// A mesh that skips whole groups of back faces before they reach the GPU.
#pragma once

#include <array>

#include "engine/graphics/mesh.h"

namespace engine {

/// A mesh whose triangle lists begin with the triangles that face along an axis, sorted by
/// direction. A direction whose triangles all face away from the camera isn't drawn.
class SidedMesh : public Mesh {
 public:
  /// The indices at which the triangles that face left, forward, up, right, back and down end, in
  /// this order. All other triangles follow.
  using SideEnds = std::array<std::uint32_t, 6>;
  std::vector<SideEnds> sideEnds;  // one entry for each triangle list; empty to draw everything
};

}  // namespace engine
