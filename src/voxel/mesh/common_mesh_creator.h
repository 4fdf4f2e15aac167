// The part of meshing that both meshers share: everything but the faces of cubes.
#pragma once

#include "engine/bodies/colliders.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/sided_mesh.h"
#include "voxel/core/chunk.h"
#include "voxel/mesh/mesh_creator.h"
#include "voxel/mesh/visible_faces.h"

namespace Dunmarl {

/// A scratch array that grows without initialising, and keeps its memory when it is cleared.
template <class T>
class WorkList {
 public:
  /// Appends `count` items with unspecified values, and returns the first.
  T* Add(std::size_t count) {
    if (items_.size() < size_ + count) items_.resize(2 * (size_ + count));
    return &items_[std::exchange(size_, size_ + count)];
  }
  void Clear() { size_ = 0; }
  void Reserve(std::size_t count) { items_.resize(std::max(items_.size(), count)); }
  std::size_t size() const { return size_; }
  std::size_t capacity() const { return items_.size(); }
  const T* begin() const { return items_.data(); }
  const T* end() const { return items_.data() + size_; }

 private:
  std::vector<T> items_;
  std::size_t size_ = 0;
};

/// The base class of ChunkMeshCreator and GreedyMeshCreator, which build chunk meshes. It reuses
/// its scratch arrays, and each chunk reuses its mesh, so that a rebuild allocates nothing.
class CommonMeshCreator : public engine::Component, public IMeshCreator {
 public:
  DESCRIBE(CommonMeshCreator, engine::Component)

  /// A block whose mesh has more vertices than this gets an object of its own, outside the chunk's
  /// mesh.
  static constexpr int MAX_VERTEX_COUNT = 200;

  void Init() override;
  void InitSubmeshArrays(std::span<const std::shared_ptr<engine::Material>> sharedMaterials,
                         Chunk& chunkTemplate) override;
  void Generate(Chunk& chunk, bool triggerVoxelEvents) override;
  /// The level of detail of a mesh.
  enum class Detail {
    All,
    WithoutSmallThings,
    Coarse,  // like WithoutSmallThings, and grass blocks show their top tile on all sides
  };
  /// Gives `model` a mesh, without colliders, of cells that aren't a loaded chunk, such as far
  /// land. Faces at the border are drawn, except on the underside and those of water at the sides.
  void GenerateLook(const ChunkCells& cells, engine::Model& model, Detail detail);
  void LogSizes() override;

 protected:
  using Triangles = WorkList<std::uint32_t>;

  virtual void AddCubes(const ChunkCells& chunk, const VisibleFaces& faces) = 0;
  virtual VisibleFaces::Rules Rules() const = 0;
  bool NeedsOwnObject(const Voxel& type) const;

  /// Returns the index list of the submesh that has the block's material.
  Triangles& FacesOf(const Voxel& type);
  /// Adds a quad's two triangles. Returns its four vertices, for the caller to fill.
  engine::Vertex* AddFace(Triangles& triangles) {
    const auto first = std::uint32_t(Vertices.size());
    std::uint32_t* corner = triangles.Add(6);
    for (int i : {0, 1, 3, 1, 2, 3}) *corner++ = first + i;
    return Vertices.Add(4);
  }

  /// The blocks' own materials, and the materials that the chunks are drawn with.
  std::vector<std::shared_ptr<engine::Material>> materialsCache, chunkMaterials;
  std::vector<Triangles> Faces;  // an index list for each material
  /// For each material, where the faces of each direction end in `Faces`, if the mesher sorts them.
  std::vector<engine::SidedMesh::SideEnds> SideEnds;
  WorkList<engine::Vertex> Vertices;
  Detail detail_ = Detail::All;  // the level of detail of the mesh that is being built

 private:
  /// Returns the type of a block with a custom mesh. Logs an error and returns null if the mesh is
  /// missing.
  const Voxel* FindMeshType(const ChunkCells& chunk, int cell) const;
  void CreateCustomMesh(Chunk& chunk, int cell);
  void AddMesh(const Voxel& type, engine::vec3 center, MeshRotation rotation);
  void AddCollider(const Voxel& type, engine::vec3 center, MeshRotation rotation);
  void AddCubeMesh(engine::vec3 center, float height);
  void AddAdditionalCustomMeshObject(Chunk& chunk, engine::vec3 center, const Voxel& type,
                                     MeshRotation rotation);
  /// Copies the scratch arrays into the model's mesh, and clears them.
  void UpdateMesh(engine::Model& model);
  void UpdateCollider(engine::MeshCollider& collider);

  VisibleFaces visibleFaces_;
  WorkList<engine::vec3> SolidColliderVertices;
  Triangles SolidColliderFaces;
};

}  // namespace Dunmarl
