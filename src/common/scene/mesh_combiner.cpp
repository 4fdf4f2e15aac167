/*
 * Merges the vertices of all pieces into one list and groups their triangles by material, so
 * pieces with the same material share a submesh. The material list and the triangle lists grow
 * together, which keeps their indices equal.
 */
#include "common/scene/mesh_combiner.h"

#include <algorithm>
#include <glm/gtc/matrix_inverse.hpp>

namespace Common::Utils {

MeshCombiner::Combined MeshCombiner::CustomCombine(const std::vector<engine::Model*>& pieces,
                                                   const engine::Object& origin) {
  Combined result{std::make_shared<engine::Mesh>(), {}};
  auto& [mesh, materials] = result;
  mesh->triangles.clear();
  for (const engine::Model* piece : pieces) {
    if (!piece->mesh) continue;
    // Leads from the piece's local space to the world, and from there into the space of `origin`.
    glm::mat4 matrix = glm::inverse(origin.Matrix()) * piece->Owner().Matrix();
    // The inverse transpose keeps normals perpendicular to their surface under uneven scaling.
    glm::mat3 normals = glm::inverseTranspose(glm::mat3(matrix));
    // A piece's indices count from its own first vertex. With 24 vertices already in the mesh, its
    // index 2 becomes 26.
    auto first = static_cast<std::uint32_t>(mesh->vertices.size());
    for (engine::Vertex vertex : piece->mesh->vertices) {
      vertex.position = engine::vec3(matrix * engine::vec4(vertex.position, 1));
      vertex.normal = engine::Normalized(normals * vertex.normal);
      mesh->vertices.push_back(vertex);
    }
    for (std::size_t list = 0; list < piece->mesh->triangles.size(); ++list) {
      // A submesh without a material of its own uses the model's last material, as in rendering.
      const auto& own = piece->materials;
      auto material = own.empty() ? nullptr : own[std::min(list, own.size() - 1)];
      auto known = std::find(materials.begin(), materials.end(), material);
      std::size_t submesh = known - materials.begin();
      if (known == materials.end()) {
        // Null counts as a material too, so pieces without one share a submesh.
        materials.push_back(material);
        mesh->triangles.emplace_back();
      }
      for (auto index : piece->mesh->triangles[list])
        mesh->triangles[submesh].push_back(first + index);
    }
  }
  mesh->Changed();
  return result;
}

}  // namespace Common::Utils
