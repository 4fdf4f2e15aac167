/*
 * Works out which block faces of a chunk can be seen by combining 64-bit masks, so that a whole
 * row of cells along x is handled at once. Find copies the blocks with a border one cell wide,
 * turns the rows into masks, and only then derives the faces, because a row needs the masks of its
 * neighbours in y and z. In those masks bit x + 1 stands for cell x, while the resulting faces
 * have cell x at bit x.
 */
#include "voxel/mesh/visible_faces.h"

#include <bit>

#include "voxel/core/engine.h"

namespace Dunmarl {

void VisibleFaces::Find(const ChunkCells& chunk, Rules rules, Sides sides) {
  rules_ = rules;
  sides_ = sides;
  side_ = chunk.SideLength;
  paddedSide_ = side_ + 2;
  corner_ = chunk.InWorld(0, 0, 0);
  chunk.CopyWithBorder(blocks_);
  rows_.resize(std::size_t(paddedSide_) * paddedSide_);
  for (int z = -1; z <= side_; ++z)
    for (int y = -1; y <= side_; ++y) ReadRow(y, z);

  faces_.clear();
  meshes_.clear();
  for (int z = 0; z < side_; ++z)
    for (int y = 0; y < side_; ++y) {
      faces_.push_back(FindRow(y, z));
      // The mask includes the border cells, so bit 0 gives x = -1 and must be skipped. The step
      // `left &= left - 1` clears the lowest set bit.
      for (Cells left = RowAt(y, z).meshes; left; left &= left - 1) {
        int x = std::countr_zero(left) - 1;
        if (x >= 0 && x < side_ && !Enclosed(BlockIndex(x, y, z)))
          meshes_.push_back(chunk.RawIndex(x, y, z));
      }
    }
}

void VisibleFaces::ReadRow(int y, int z) {
  const std::uint16_t* ids = &blocks_[BlockIndex(-1, y, z)];
  Contents& row = rows_[y + 1 + paddedSide_ * (z + 1)];
  // Find reads the rows with y rising, so the row below is ready. Border rows are neither copied
  // nor copied from, because unloaded cells can get other masks there than between them.
  if (y > 0 && y < side_ && !RowAt(y - 1, z).dependsOnPosition &&
      std::equal(ids, ids + paddedSide_, ids - paddedSide_)) {
    // The row has the same blocks as the row below it, as most rows do, so the result is copied.
    row = RowAt(y - 1, z);
    return;
  }
  row = {};
  for (int x = 0; x < paddedSide_; ++x) {
    const BlockTraits& traits = Engine::Traits[ids[x]];
    if (traits.ordinary && ids[x] != Engine::usefulIDs.iceBlockID)
      row.byTransparency[int(traits.transparency)] |= Cells{1} << x;
    else
      AddSpecial(row, ids[x], {x - 1, y, z});
  }
}

void VisibleFaces::AddSpecial(Contents& row, std::uint16_t id, Index at) {
  const Cells cell = Cells{1} << (at.x + 1);
  if (id == NotLoaded) {
    if (at.y == side_)
      row.hidesNothing |= cell;
    else if (sides_ == Sides::Open && at.y >= 0) {
      row.byTransparency[int(Transparency::transparent)] |= cell;
      row.meshes |= cell;  // water gets no side faces towards unloaded chunks
    } else
      for (Transparency hiding : {Transparency::solid, Transparency::transparent})
        row.byTransparency[int(hiding)] |= cell;
    return;
  }
  const Voxel& type = Engine::GetVoxelType(id, (corner_ + at).ToVector3());
  row.dependsOnPosition |= Engine::Traits[id].dependsOnPosition;
  row.byTransparency[int(type.VTransparency)] |= cell;
  if (type.VCustomMesh)
    row.meshes |= cell;
  else if (type.VTransparency == Transparency::transparent)
    row.clearCubes |= cell;
  if (id == Engine::usefulIDs.blueprintID && type.VMesh) row.ghostMeshes |= cell;
  if (id == Engine::usefulIDs.iceBlockID) row.hidesNothing |= cell;
}

VisibleFaces::Row VisibleFaces::FindRow(int y, int z) const {
  using enum Transparency;
  const Contents& row = RowAt(y, z);
  // Sets side_ bits from bit 1 upwards: a side of 16 gives 0x1FFFE. Border cells thus only hide or
  // show the faces of others and get none.
  const Cells inside = (~Cells{0} >> (64 - side_)) << 1, cubes = inside & ~row.meshes;
  const Cells ordinary = cubes & (row[solid] | row[semiTransparent]);
  const Cells water = cubes & row[overlay];
  const Cells clear = rules_ == Rules::AllFaces ? cubes & row.clearCubes : 0;
  Row visible{};
  if (!(ordinary | water | clear)) return visible;
  auto findFace = [&](Facing face, const Contents& next, int step, auto beside) {
    Cells shown = ordinary & ~beside(next[solid]);
    if (water | clear) {
      Cells air = next[transparent] & ~next[solid];
      // Upwards a plant still counts as air, so the water's surface stays closed around it.
      // Sideways it doesn't, and downwards only the cells in hidesNothing show water.
      if (rules_ == Rules::SurfaceOfWater && face != Facing::up)
        air = face == Facing::down ? 0 : air & ~next.meshes;
      Cells showsWater = next.hidesNothing | air;
      shown |= (water & beside(showsWater)) | (clear & ~beside(next[transparent]));
    }
    // Equal semi-transparent blocks, such as glass, have no faces between them.
    const std::uint16_t* ids = &blocks_[BlockIndex(-1, y, z)];
    for (Cells left = shown & row[semiTransparent] & beside(next[semiTransparent]) &
                      ~beside(next.ghostMeshes);
         left; left &= left - 1) {
      // The ids start at the border cell, so bit x belongs to ids[x], and `step` leads from there
      // to the neighbour in blocks_.
      int x = std::countr_zero(left);
      if (ids[x] == ids[x + step]) shown &= ~(Cells{1} << x);
    }
    visible[int(face)] = shown >> 1;
  };
  auto same = [](Cells cells) { return cells; };
  findFace(Facing::up, RowAt(y + 1, z), paddedSide_, same);
  findFace(Facing::down, RowAt(y - 1, z), -paddedSide_, same);
  // The neighbour's bit has to land on the cell's own: cell 3 has bit 4 and its right neighbour
  // bit 5, which the shift moves to bit 4.
  findFace(Facing::right, row, 1, [](Cells cells) { return cells >> 1; });
  findFace(Facing::left, row, -1, [](Cells cells) { return cells << 1; });
  findFace(Facing::forward, RowAt(y, z + 1), paddedSide_ * paddedSide_, same);
  findFace(Facing::back, RowAt(y, z - 1), -paddedSide_ * paddedSide_, same);
  return visible;
}

bool VisibleFaces::Enclosed(int index) const {
  const int steps[] = {
      1, -1, paddedSide_, -paddedSide_, paddedSide_ * paddedSide_, -paddedSide_ * paddedSide_};
  return std::ranges::all_of(steps, [&](int step) {
    return Engine::Traits[blocks_[index + step]].transparency == Transparency::solid;
  });
}

}  // namespace Dunmarl
