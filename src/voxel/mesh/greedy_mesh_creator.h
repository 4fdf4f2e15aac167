// The greedy mesher: it merges adjacent equal faces into one rectangle.
#pragma once

#include "voxel/mesh/common_mesh_creator.h"

namespace Dunmarl {

/// A mesher that merges adjacent equal faces, and so usually makes far fewer triangles than
/// ChunkMeshCreator. Materials that use the tileset get a shader that repeats one tile across a
/// rectangle.
class GreedyMeshCreator : public CommonMeshCreator {
 public:
  DESCRIBE(GreedyMeshCreator, CommonMeshCreator)

  void InitSubmeshArrays(std::span<const std::shared_ptr<engine::Material>> sharedMaterials,
                         Chunk& chunkTemplate) override;

 private:
  using Cells = VisibleFaces::Cells;
  /// All faces of the chunk that look in one direction. Cells are counted by their slice along
  /// `axis`, and by u and v, the two axes that follow it in the order x, y, z.
  struct Side {
    int axis;
    bool high;  // true if this side's faces point in the positive direction of `axis`
    int U() const { return (axis + 1) % 3; }
    int V() const { return (axis + 2) % 3; }
    Facing Face() const;
  };
  /// A rectangle of cells in one layer of a chunk. The high ends are exclusive.
  struct Rectangle {
    int lowU, lowV, highU, highV;
  };

  void AddCubes(const ChunkCells& chunk, const VisibleFaces& faces) override;
  VisibleFaces::Rules Rules() const override { return VisibleFaces::Rules::SurfaceOfWater; }

  /// A block's id and rotation. Two faces can merge only if these are equal.
  struct Look {
    std::uint16_t id;
    std::uint8_t rotation;
    bool operator==(const Look&) const = default;
  };

  void CollectSlices(Side side, const VisibleFaces& faces);
  void MergeSlice(Side side, int slice, const ChunkCells& chunk, const VisibleFaces& faces);
  void CreateFace(Side side, int slice, const Rectangle& cells, Look look);

  int sideLength_ = 0;
  Index corner_;  // the chunk's lowest cell, in world coordinates
  /// A bit for each block face of the current Side that is still to be meshed, in rows along
  /// Side::U.
  std::vector<Cells> slices_;
};

}  // namespace Dunmarl
