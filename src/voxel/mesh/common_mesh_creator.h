// What both mesh creators have in common: all but the cubes.
#pragma once

#include "engine/bodies/colliders.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/sided_mesh.h"
#include "voxel/core/chunk.h"
#include "voxel/mesh/mesh_creator.h"
#include "voxel/mesh/visible_faces.h"

namespace Dunmarl {

/// Grows quickly, and keeps its memory when it is cleared.
template <class T>
class WorkList {
 public:
  /// Makes room at the end. What is there has any value.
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

/// Base of both. The lists are kept from chunk to chunk, and each chunk keeps its mesh, so that
/// making one anew takes no memory.
class CommonMeshCreator : public engine::Component, public IMeshCreator {
 public:
  DESCRIBE(CommonMeshCreator, engine::Component)

  /// Blocks whose mesh has more vertices are shown by objects of their own.
  static constexpr int MAX_VERTEX_COUNT = 200;

  void Init() override;
  void InitSubmeshArrays(std::span<const std::shared_ptr<engine::Material>> sharedMaterials,
                         Chunk& chunkTemplate) override;
  void Generate(Chunk& chunk, bool triggerVoxelEvents) override;
  /// The look alone of cells that are no chunk in the scene: open to all sides but below.
  enum class Detail {
    All,
    WithoutSmallThings,
    Coarse,  // the same for cells of several blocks: meadows are green from the side, too
  };
  void GenerateLook(const ChunkCells& cells, engine::Model& model, Detail detail);
  void LogSizes() override;

 protected:
  using Triangles = WorkList<std::uint32_t>;

  virtual void AddCubes(const ChunkCells& chunk, const VisibleFaces& faces) = 0;
  virtual VisibleFaces::Rules Rules() const = 0;
  bool NeedsOwnObject(const Voxel& type) const;

  /// The triangle list of the block's material.
  Triangles& FacesOf(const Voxel& type);
  /// Adds the triangles of a face. Returns its four corners, whose fields are to be set.
  engine::Vertex* AddFace(Triangles& triangles) {
    const auto first = std::uint32_t(Vertices.size());
    std::uint32_t* corner = triangles.Add(6);
    for (int i : {0, 1, 3, 1, 2, 3}) *corner++ = first + i;
    return Vertices.Add(4);
  }

  /// Those of the blocks, and those that show the chunks' meshes.
  std::vector<std::shared_ptr<engine::Material>> materialsCache, chunkMaterials;
  std::vector<Triangles> Faces;                       // for each material
  std::vector<engine::SidedMesh::SideEnds> SideEnds;  // beside them, if the cubes' sides are sorted
  WorkList<engine::Vertex> Vertices;
  Detail detail_ = Detail::All;  // of what is made now

 private:
  /// The type of a block with a mesh of its own; none, and an error, if that is missing.
  const Voxel* FindMeshType(const ChunkCells& chunk, int cell) const;
  void CreateCustomMesh(Chunk& chunk, int cell);
  void AddMesh(const Voxel& type, engine::vec3 center, MeshRotation rotation);
  void AddCollider(const Voxel& type, engine::vec3 center, MeshRotation rotation);
  void AddCubeMesh(engine::vec3 center, float height);
  void AddAdditionalCustomMeshObject(Chunk& chunk, engine::vec3 center, const Voxel& type,
                                     MeshRotation rotation);
  /// Hands over what is in the lists, and empties them.
  void UpdateMesh(engine::Model& model);
  void UpdateCollider(engine::MeshCollider& collider);

  VisibleFaces visibleFaces_;
  WorkList<engine::vec3> SolidColliderVertices;
  Triangles SolidColliderFaces;
};

}  // namespace Dunmarl
