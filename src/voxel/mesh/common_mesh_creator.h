// What both mesh creators have in common: all but the cubes.
#pragma once

#include "engine/bodies/colliders.h"
#include "engine/graphics/renderer.h"
#include "voxel/core/chunk.h"
#include "voxel/mesh/mesh_creator.h"
#include "voxel/mesh/visible_faces.h"

namespace Dunmarl {

/// The lists are kept from chunk to chunk, and each chunk keeps its mesh, so that making one anew
/// takes no memory.
class CommonMeshCreator : public engine::Component, public IMeshCreator {
 public:
  DESCRIBE(CommonMeshCreator, engine::Component)

  /// Blocks whose mesh has more vertices are shown by objects of their own.
  static constexpr int MAX_VERTEX_COUNT = 200;

  void Init() override;
  void InitSubmeshArrays(std::span<const std::shared_ptr<engine::Material>> sharedMaterials,
                         Chunk& chunkTemplate) override;
  void Generate(Chunk& chunk, bool triggerVoxelEvents) override;
  void LogSizes() override;

 protected:
  using Triangles = std::vector<std::uint32_t>;

  /// Adds all cubes; `vertices` holds those of the chunk's last mesh.
  virtual void AddCubes(const ChunkCells& chunk, const VisibleFaces& faces,
                        std::vector<engine::Vertex>& vertices) = 0;
  virtual VisibleFaces::Rules Rules() const = 0;
  virtual bool NeedsOwnObject(const Voxel& type) const;

  /// The triangle list of the block's material.
  Triangles& FacesOf(const Voxel& type);

  /// Those of the blocks, and those that show the chunks' meshes.
  std::vector<std::shared_ptr<engine::Material>> materialsCache, chunkMaterials;
  std::vector<Triangles> Faces;  // for each material

 private:
  void CreateCustomMesh(Chunk& chunk, int cell, std::vector<engine::Vertex>& vertices);
  void AddCollider(const Voxel& type, engine::vec3 center, MeshRotation rotation);
  void AddCubeMesh(engine::vec3 center, float height);
  void AddAdditionalCustomMeshObject(Chunk& chunk, engine::vec3 center, const Voxel& type,
                                     MeshRotation rotation);
  /// Hands over what is in the lists, and empties them.
  void UpdateMesh(engine::Model& model);
  void UpdateCollider(engine::MeshCollider& collider);

  VisibleFaces visibleFaces_;
  engine::Mesh solid_;  // what the chunk's MeshCollider is to hold
};

}  // namespace Dunmarl
