// The simple mesher: one quad for each visible face of a cube.
#pragma once

#include "voxel/mesh/common_mesh_creator.h"

namespace Dunmarl {

class ChunkMeshCreator : public CommonMeshCreator {
 public:
  DESCRIBE(ChunkMeshCreator, CommonMeshCreator)

  /// Returns the texture coordinates of a face's four corners, clockwise from the upper left.
  /// `tUnit` is a tile's size and `pad` the margin trimmed from it, both as fractions of the
  /// texture. Each quarter turn of `rotation` shifts the picture by one corner.
  static std::array<engine::vec2, 4> GetTopUVs(float pad, float tUnit, engine::vec2 tile,
                                               std::uint8_t rotation);

 private:
  /// The faces of a cube around the origin.
  struct Cube {
    std::array<std::array<engine::Vertex, 4>, 6> faces;
    Triangles* triangles;
  };

  void AddCubes(const ChunkCells& chunk, const VisibleFaces& faces) override;
  VisibleFaces::Rules Rules() const override { return VisibleFaces::Rules::AllFaces; }
  Cube MakeCube(const Voxel& type, std::uint8_t rotation);
  const Cube& FindCube(std::uint16_t id, std::uint8_t rotation, Index position);

  /// A cache of the cubes that this chunk has needed, and the block id and rotation of each.
  std::vector<Cube> cubes_;
  std::vector<std::uint32_t> cubeKeys_;
  Cube uncachedCube_;  // the uncached cube of a block whose look depends on its position
};

}  // namespace Dunmarl
