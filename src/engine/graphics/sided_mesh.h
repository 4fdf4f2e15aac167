// A mesh that skips whole groups of back faces before they reach the GPU.
#pragma once

#include <array>

#include "engine/graphics/mesh.h"

namespace engine {

/// In each triangle list, the triangles that face along an axis come first, sorted by direction. A
/// direction that faces away from the camera isn't drawn.
class SidedMesh : public Mesh {
 public:
  /// The indices at which the triangles that face left, forward, up, right, back and down end, in
  /// this order. All other triangles follow.
  using SideEnds = std::array<std::uint32_t, 6>;
  std::vector<SideEnds> sideEnds;  // one entry for each triangle list
};

}  // namespace engine
