// Meshes of boxes, of which half can't be seen.
#pragma once

#include <array>

#include "engine/graphics/mesh.h"

namespace engine {

/// In each of its lists the triangles that look along an axis come first, sorted by their side.
/// Whole sides that look away from the eye aren't drawn.
class SidedMesh : public Mesh {
 public:
  /// Up to which corner of a list the triangles look left, forward, up, right, back and down, in
  /// this order. All others follow.
  using SideEnds = std::array<std::uint32_t, 6>;
  std::vector<SideEnds> sideEnds;  // beside the lists
};

}  // namespace engine
