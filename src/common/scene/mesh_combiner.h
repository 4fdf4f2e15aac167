#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/renderer.h"

namespace Common::Utils::MeshCombiner {

struct Combined {
  std::shared_ptr<engine::Mesh> mesh;
  std::vector<std::shared_ptr<engine::Material>> materials;  // one for each submesh
};
/// Static batching: bakes models that never move against each other into one mesh. The mesh
/// is in the local space of `origin`.
Combined CustomCombine(const std::vector<engine::Model*>& pieces, const engine::Object& origin);

}  // namespace Common::Utils::MeshCombiner
