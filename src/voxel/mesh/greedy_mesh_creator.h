// Draws equal faces side by side as one rectangle.
#pragma once

#include "voxel/mesh/common_mesh_creator.h"

namespace Dunmarl {

/// Makes half the triangles, or fewer. Materials that show the tileset get a shader that repeats
/// one tile.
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
    bool high;  // they look towards the greater coordinates
    int U() const { return (axis + 1) % 3; }
    int V() const { return (axis + 2) % 3; }
    Facing Face() const;
  };
  /// The high ends are outside.
  struct Rectangle {
    int lowU, lowV, highU, highV;
  };

  void AddCubes(const ChunkCells& chunk, const VisibleFaces& faces) override;
  VisibleFaces::Rules Rules() const override { return VisibleFaces::Rules::SurfaceOfWater; }

  /// A block and its rotation: what equal faces have in common.
  struct Look {
    std::uint16_t id;
    std::uint8_t rotation;
    bool operator==(const Look&) const = default;
  };

  void TakeSlices(Side side, const VisibleFaces& faces);
  void MergeSlice(Side side, int slice, const ChunkCells& chunk, const VisibleFaces& faces);
  void CreateFace(Side side, int slice, const Rectangle& cells, Look look);

  int sideLength_ = 0;
  Index corner_;               // of the chunk in the world
  std::vector<Cells> slices_;  // rows along u
};

}  // namespace Dunmarl
