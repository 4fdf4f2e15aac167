#include "voxel/mesh/greedy_mesh_creator.h"

#include <bit>

#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(GreedyMeshCreator)

using engine::vec2, engine::vec3, engine::Vertex;

void GreedyMeshCreator::InitSubmeshArrays(
    std::span<const std::shared_ptr<engine::Material>> sharedMaterials, Chunk& chunkTemplate) {
  CommonMeshCreator::InitSubmeshArrays(sharedMaterials, chunkTemplate);
  for (auto& material : chunkMaterials) {
    if (!material || material->shader != "lit" || material->name.find("Sheet") == std::string::npos)
      continue;
    material = std::make_shared<engine::Material>(*material);
    material->shader = "lit-tiles";
  }
}

Facing GreedyMeshCreator::Side::Face() const {
  static constexpr Facing faces[][2] = {
      {Facing::left, Facing::right}, {Facing::down, Facing::up}, {Facing::back, Facing::forward}};
  return faces[axis][high];
}

void GreedyMeshCreator::AddCubes(const ChunkCells& chunk, const VisibleFaces& faces) {
  sideLength_ = chunk.SideLength;
  corner_ = chunk.InWorld(0, 0, 0);
  // Another world may have another tileset, so the textures are updated.
  for (std::size_t i = 0; i < chunkMaterials.size(); ++i)
    if (chunkMaterials[i]) chunkMaterials[i]->texture = materialsCache[i]->texture;
  SideEnds.resize(Faces.size());
  // The order of a mesh's SideEnds: left, forward, up, right, back, down.
  constexpr Side sides[] = {{0, false}, {2, true}, {1, true}, {0, true}, {2, false}, {1, false}};
  for (std::size_t i = 0; i < std::size(sides); ++i) {
    CollectSlices(sides[i], faces);
    for (int slice = 0; slice < sideLength_; ++slice) MergeSlice(sides[i], slice, chunk, faces);
    for (std::size_t list = 0; list < Faces.size(); ++list)
      SideEnds[list][i] = std::uint32_t(Faces[list].size());
  }
}

void GreedyMeshCreator::CollectSlices(Side side, const VisibleFaces& faces) {
  slices_.assign(std::size_t(sideLength_) * sideLength_, 0);
  for (int z = 0; z < sideLength_; ++z)
    for (int y = 0; y < sideLength_; ++y)
      for (Cells left = faces.At(y, z)[int(side.Face())]; left; left &= left - 1) {
        const int cell[] = {std::countr_zero(left), y, z};
        slices_[cell[side.axis] * sideLength_ + cell[side.V()]] |= Cells{1} << cell[side.U()];
      }
}

void GreedyMeshCreator::MergeSlice(Side side, int slice, const ChunkCells& chunk,
                                   const VisibleFaces& faces) {
  Cells* rows = &slices_[std::size_t(slice) * sideLength_];
  auto lookOf = [&](int u, int v) -> Look {
    int cell[3];
    cell[side.axis] = slice;
    cell[side.U()] = u;
    cell[side.V()] = v;
    return {faces.Block(cell[0], cell[1], cell[2]),
            std::uint8_t(chunk.VoxelRotation[chunk.RawIndex(cell[0], cell[1], cell[2])] & 3)};
  };
  for (int v = 0; v < sideLength_; ++v)
    while (rows[v]) {
      const int u = std::countr_zero(rows[v]);
      const Look look = lookOf(u, v);
      // Equal neighbouring cells are merged into one large face. Cells of a blueprint show
      // different blocks under the same id, so they are never merged.
      const bool merges = look.id != Engine::usefulIDs.blueprintID;
      int highU = u + 1, highV = v + 1;
      while (merges && rows[v] >> highU & 1 && lookOf(highU, v) == look) ++highU;
      const Cells columns = (Cells{1} << highU) - (Cells{1} << u);
      auto continues = [&](int row) {
        if ((rows[row] & columns) != columns) return false;
        for (int at = u; at < highU; ++at)
          if (lookOf(at, row) != look) return false;
        return true;
      };
      while (merges && highV < sideLength_ && continues(highV)) ++highV;
      for (int row = v; row < highV; ++row) rows[row] &= ~columns;
      CreateFace(side, slice, {u, v, highU, highV}, look);
    }
}

namespace {
/// The axis of the chunk that a face's texture runs along, and whether it runs backwards.
struct TextureAxis {
  int axis;
  bool backwards = false;
};
/// Returns the axes along which a face's texture runs to the right and upwards, seen from outside.
std::array<TextureAxis, 2> TextureAxes(Facing face, int rotation) {
  static constexpr std::array<TextureAxis, 2> unturned[] = {{{{0}, {2}}},       {{{0}, {2, true}}},
                                                            {{{2}, {1}}},       {{{2, true}, {1}}},
                                                            {{{0, true}, {1}}}, {{{0}, {1}}}};
  auto axes = unturned[int(face)];
  if (face == Facing::up || face == Facing::down)
    for (; rotation > 0; --rotation) axes = {{{axes[1].axis, !axes[1].backwards}, axes[0]}};
  return axes;
}
}  // namespace

void GreedyMeshCreator::CreateFace(Side side, int slice, const Rectangle& cells, Look look) {
  const int u = side.U(), v = side.V();
  float low[3], high[3];
  low[side.axis] = float(slice);
  low[u] = float(cells.lowU);
  low[v] = float(cells.lowV);
  const vec3 first(low[0], low[1], low[2]);
  const Voxel& type = Engine::GetVoxelType(look.id, corner_.ToVector3() + first);
  low[side.axis] = high[side.axis] = float(slice + side.high);
  high[u] = float(cells.highU);
  high[v] = float(cells.highV);

  // A rotated block shows another of its sides here, and its top and bottom textures are rotated.
  const Facing face = side.Face();
  Facing shown = RotationsUtility::RotateFacing(face, (4 - look.rotation) % 4);
  if (detail_ == Detail::Coarse && type.isItSomeKindOfGrass) shown = Facing::up;
  const auto [across, upward] = TextureAxes(face, look.rotation);
  const vec2 tile = Engine::GetTextureOffset(type, int(shown));
  const vec2 size(high[across.axis] - low[across.axis], high[upward.axis] - low[upward.axis]);
  const vec2 uvLow = (tile + Engine::TexturePadding) * Engine::TextureUnit;
  const vec2 uvHigh = (tile + size - Engine::TexturePadding) * Engine::TextureUnit;

  // Each face is larger by this many units at every edge, to hide the cracks that rounding opens
  // between neighbours.
  constexpr float overlap = 0.0001f;
  for (int axis : {u, v}) {
    low[axis] -= overlap;
    high[axis] += overlap;
  }
  const vec3 normal = Index().GetAdjacentIndex(Direction(face)).ToVector3();
  Vertex* vertex = AddFace(FacesOf(type));
  for (int corner = 0; corner < 4; ++corner, ++vertex) {
    bool isHigh[3] = {false, false, false};
    // Opposite sides of a block swap u and v, so that both faces point outwards.
    isHigh[side.high ? u : v] = corner == 1 || corner == 2;
    isHigh[side.high ? v : u] = corner >= 2;
    auto at = [&](int axis) { return (isHigh[axis] ? high[axis] : low[axis]) - 0.5f; };
    vertex->position = {at(0), at(1), at(2)};
    vertex->normal = normal;
    vertex->uv = {isHigh[across.axis] != across.backwards ? uvHigh.x : uvLow.x,
                  isHigh[upward.axis] != upward.backwards ? uvHigh.y : uvLow.y};
    vertex->uv2 = tile * Engine::TextureUnit;
    vertex->color = {};
  }
}

}  // namespace Dunmarl
