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
  for (int i = 0; i < 4; ++i) turned[(i + rotation) % 4] = corners[i];
  return turned;
}

ChunkMeshCreator::Cube ChunkMeshCreator::MakeCube(const Voxel& type, std::uint8_t rotation) {
  constexpr float h = 0.5f, e = 0.5001f;  // neighbours overlap a little, so that no gap shows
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
    // The side that looks there now, clockwise as meshes turn
    const auto shown = RotationsUtility::RotateFacing(face, (4 - rotation) % 4);
    const auto uvs =
        GetTopUVs(pad, tUnit, Engine::GetTextureOffset(type, int(shown)), side ? 0 : rotation);
    const vec3 normal = Index().GetAdjacentIndex(direction).ToVector3();
    for (int i = 0; i < 4; ++i)
      cube.faces[int(face)][i] = {corners[int(face)][i], normal, uvs[i], {}, {}};
  }
  return cube;
}

const ChunkMeshCreator::Cube& ChunkMeshCreator::CubeAt(const ChunkCells& chunk, int cell,
                                                       std::uint16_t id) {
  const std::uint8_t rotation = chunk.GetVoxelRotationSimple(cell) % 4;
  const bool byPlace = Engine::Traits[id].looksByPlace;
  const std::uint32_t key = id * 4u + rotation;
  auto known = std::ranges::find(cubeKeys_, key);
  if (known != cubeKeys_.end() && !byPlace) return cubes_[known - cubeKeys_.begin()];
  const Index place = chunk.IndexOf(cell);
  const Voxel& type =
      Engine::GetVoxelType(id, chunk.InWorld(place.x, place.y, place.z).ToVector3());
  if (known != cubeKeys_.end()) return cubes_[known - cubeKeys_.begin()] = MakeCube(type, rotation);
  cubeKeys_.push_back(key);
  return cubes_.emplace_back(MakeCube(type, rotation));
}

void ChunkMeshCreator::AddCubes(const ChunkCells& chunk, const VisibleFaces& faces,
                                std::vector<Vertex>& vertices) {
  cubes_.clear();
  cubeKeys_.clear();
  vertices.resize(4 * std::size_t(faces.Count()));
  Vertex* to = vertices.data();
  for (int z = 0; z < chunk.SideLength; ++z)
    for (int y = 0; y < chunk.SideLength; ++y) {
      const VisibleFaces::Row& row = faces.At(y, z);
      VisibleFaces::Cells any = 0;
      for (auto cells : row) any |= cells;
      for (; any; any &= any - 1) {
        const int x = std::countr_zero(any);
        const Cube& cube = CubeAt(chunk, chunk.RawIndex(x, y, z), faces.Block(x, y, z));
        const vec3 center(x, y, z);
        for (Facing face : {Facing::forward, Facing::back, Facing::up, Facing::down, Facing::right,
                            Facing::left}) {
          if (!(row[int(face)] >> x & 1)) continue;
          const auto f = std::uint32_t(to - vertices.data());
          cube.triangles->insert(cube.triangles->end(), {f, f + 1, f + 3, f + 1, f + 2, f + 3});
          for (const Vertex& corner : cube.faces[int(face)]) {
            *to = corner;
            to++->position += center;
          }
        }
      }
    }
}

}  // namespace Dunmarl
