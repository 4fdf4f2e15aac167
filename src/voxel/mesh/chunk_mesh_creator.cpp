/*
 * Emits one quad for each visible face of a cube. AddCubes walks the face bitmasks row by row and
 * gets from FindCube a cube built around the origin by MakeCube, usually a cached one, so that
 * only the cell's position has to be added to the corners. The quads land in the base class's
 * scratch arrays, which it copies to the model later. The cache lasts for one AddCubes call.
 */
#include "voxel/mesh/chunk_mesh_creator.h"

#include <bit>

#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(ChunkMeshCreator)

using engine::vec2, engine::vec3, engine::Vertex;

std::array<vec2, 4> ChunkMeshCreator::GetTopUVs(float pad, float tUnit, vec2 tile,
                                                std::uint8_t rotation) {
  const vec2 low = tile * tUnit + pad, high = (tile + 1.0f) * tUnit - pad;
  const vec2 corners[] = {{low.x, high.y}, high, {high.x, low.y}, low};
  std::array<vec2, 4> turned;
  // With a rotation of 1, vertex 0 gets the picture's lower left corner and vertex 1 its upper
  // left.
  for (int i = 0; i < 4; ++i) turned[(i + rotation) % 4] = corners[i];
  return turned;
}

ChunkMeshCreator::Cube ChunkMeshCreator::MakeCube(const Voxel& type, std::uint8_t rotation) {
  // `h` is half the side of a cube. Its faces reach a little further, up to `e`, so that no gap
  // shows between neighbours.
  constexpr float h = 0.5f, e = 0.5001f;
  // Rows are in the numeric order of Facing. Each starts at the face's upper left and runs
  // clockwise seen from outside, to match GetTopUVs.
  static constexpr vec3 corners[6][4] = {
      {{-e, h, e}, {e, h, e}, {e, h, -e}, {-e, h, -e}},
      {{-e, -h, -e}, {e, -h, -e}, {e, -h, e}, {-e, -h, e}},
      {{h, e, -e}, {h, e, e}, {h, -e, e}, {h, -e, -e}},
      {{-h, e, e}, {-h, e, -e}, {-h, -e, -e}, {-h, -e, e}},
      {{e, e, h}, {-e, e, h}, {-e, -e, h}, {e, -e, h}},
      {{-e, e, -h}, {e, e, -h}, {e, -e, -h}, {-e, -e, -h}},
  };
  const float sizeOfBlock = Engine::ChunkManagerInstance->sizeOfBlock();
  const float tUnit =
      sizeOfBlock ? sizeOfBlock / float(type.GetMaterialTextureSize()) : Engine::TextureUnit;
  const float pad = tUnit * Engine::TexturePadding;
  Cube cube;
  cube.triangles = &FacesOf(type);
  for (Direction direction : Dunmarl::Faces) {
    const Facing face{int(direction)};
    const bool side = face != Facing::up && face != Facing::down;
    // The block's own side that faces this direction once the block is rotated
    const auto shown = RotationsUtility::RotateFacing(face, (4 - rotation) % 4);
    // Turning a block swaps its side pictures, which `shown` handles. Top and bottom stay in
    // place, so their pictures are turned instead.
    const auto uvs =
        GetTopUVs(pad, tUnit, Engine::GetTextureOffset(type, int(shown)), side ? 0 : rotation);
    const vec3 normal = Index().GetAdjacentIndex(direction).ToVector3();
    for (int i = 0; i < 4; ++i)
      cube.faces[int(face)][i] = {corners[int(face)][i], normal, uvs[i], {}, {}};
  }
  return cube;
}

const ChunkMeshCreator::Cube& ChunkMeshCreator::FindCube(std::uint16_t id, std::uint8_t rotation,
                                                         Index position) {
  // The rotation is below 4, so keys can't collide: id 5 with rotation 3 gives 23.
  const std::uint32_t key = id * 4u + rotation % 4;
  const std::size_t known = std::ranges::find(cubeKeys_, key) - cubeKeys_.begin();
  if (known < cubes_.size()) return cubes_[known];
  const Voxel& type = Engine::GetVoxelType(id, position.ToVector3());
  // The returned reference holds only until the next call, which may overwrite this cube or move
  // the cached ones.
  if (Engine::Traits[id].dependsOnPosition) return uncachedCube_ = MakeCube(type, rotation);
  cubeKeys_.push_back(key);
  return cubes_.emplace_back(MakeCube(type, rotation));
}

void ChunkMeshCreator::AddCubes(const ChunkCells& chunk, const VisibleFaces& faces) {
  cubes_.clear();
  cubeKeys_.clear();
  const Cube* cube = nullptr;
  std::uint16_t lastId = 0;
  std::uint8_t lastRotation = 0;
  for (int z = 0; z < chunk.SideLength; ++z)
    for (int y = 0; y < chunk.SideLength; ++y) {
      const VisibleFaces::Row& row = faces.At(y, z);
      const std::uint16_t* ids = faces.Blocks(y, z);
      const std::uint8_t* rotations = &chunk.VoxelRotation[chunk.RawIndex(0, y, z)];
      for (int face = 0; face < 6; ++face)
        for (auto left = row[face]; left; left &= left - 1) {
          const int x = std::countr_zero(left);
          // Runs of equal blocks skip the lookup. A position-dependent cube is looked up again for
          // each face, as its look may change from cell to cell under one id.
          if (ids[x] != lastId || rotations[x] != lastRotation || cube == &uncachedCube_) {
            lastId = ids[x];
            lastRotation = rotations[x];
            cube = &FindCube(lastId, lastRotation & 3, chunk.InWorld(x, y, z));
          }
          const vec3 center(x, y, z);
          Vertex* added = AddFace(*cube->triangles);
          for (const Vertex& corner : cube->faces[face])
            *added++ = {center + corner.position, corner.normal, corner.uv, {}, {}};
        }
    }
}

}  // namespace Dunmarl
