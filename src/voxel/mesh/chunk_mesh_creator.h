// Draws each face of a cube by itself.
#pragma once

#include "voxel/mesh/common_mesh_creator.h"

namespace Dunmarl {

class ChunkMeshCreator : public CommonMeshCreator {
 public:
  DESCRIBE(ChunkMeshCreator, CommonMeshCreator)

  /// Texture coordinates for the four corners of a face, from the upper left one clockwise. `pad`
  /// is left out at the edges of the tile, `tUnit` its size, both as parts of the texture; each
  /// quarter turn of `rotation` moves the picture on by one corner.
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
  const Cube& FindCube(std::uint16_t id, std::uint8_t rotation, Index place);

  /// Those that this chunk needed so far, with their blocks and rotations.
  std::vector<Cube> cubes_;
  std::vector<std::uint32_t> cubeKeys_;
  Cube onlyHere_;  // of a block that looks different elsewhere
};

}  // namespace Dunmarl
