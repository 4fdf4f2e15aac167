#include "voxel/mesh/visible_faces.h"

#include <bit>

#include "voxel/core/engine.h"

namespace Dunmarl {

void VisibleFaces::Find(const ChunkCells& chunk, Rules rules, Sides sides) {
  rules_ = rules;
  sides_ = sides;
  side_ = chunk.SideLength;
  wide_ = side_ + 2;
  corner_ = chunk.InWorld(0, 0, 0);
  chunk.CopyWithBorder(blocks_);
  rows_.resize(std::size_t(wide_) * wide_);
  for (int z = -1; z <= side_; ++z)
    for (int y = -1; y <= side_; ++y) ReadRow(y, z);

  faces_.clear();
  meshes_.clear();
  for (int z = 0; z < side_; ++z)
    for (int y = 0; y < side_; ++y) {
      faces_.push_back(Seen(y, z));
      for (Cells left = RowAt(y, z).meshes; left; left &= left - 1) {
        int x = std::countr_zero(left) - 1;
        if (x >= 0 && x < side_ && !Enclosed(Place(x, y, z)))
          meshes_.push_back(chunk.RawIndex(x, y, z));
      }
    }
}

void VisibleFaces::ReadRow(int y, int z) {
  const std::uint16_t* ids = &blocks_[Place(-1, y, z)];
  Contents& row = rows_[y + 1 + wide_ * (z + 1)];
  if (y > 0 && y < side_ && !RowAt(y - 1, z).byPlace && std::equal(ids, ids + wide_, ids - wide_)) {
    row = RowAt(y - 1, z);  // the same as below, as most rows are
    return;
  }
  row = {};
  for (int x = 0; x < wide_; ++x) {
    const BlockTraits& traits = Engine::Traits[ids[x]];
    if (traits.ordinary && ids[x] != Engine::usefulIDs.iceBlockID)
      row.like[int(traits.transparency)] |= Cells{1} << x;
    else
      AddSpecial(row, ids[x], {x - 1, y, z});
  }
}

void VisibleFaces::AddSpecial(Contents& row, std::uint16_t id, Index at) {
  const Cells cell = Cells{1} << (at.x + 1);
  if (id == NotLoaded) {
    if (at.y == side_)
      row.windows |= cell;
    else if (sides_ == Sides::Open && at.y >= 0) {
      row.like[int(Transparency::transparent)] |= cell;
      row.meshes |= cell;  // water goes on there, as around a post
    } else
      for (Transparency hiding : {Transparency::solid, Transparency::transparent})
        row.like[int(hiding)] |= cell;
    return;
  }
  const Voxel& type = Engine::GetVoxelType(id, (corner_ + at).ToVector3());
  row.byPlace |= Engine::Traits[id].looksByPlace;
  row.like[int(type.VTransparency)] |= cell;
  if (type.VCustomMesh)
    row.meshes |= cell;
  else if (type.VTransparency == Transparency::transparent)
    row.clearCubes |= cell;
  if (id == Engine::usefulIDs.blueprintID && type.VMesh) row.ghostMeshes |= cell;
  if (id == Engine::usefulIDs.iceBlockID) row.windows |= cell;
}

VisibleFaces::Row VisibleFaces::Seen(int y, int z) const {
  using enum Transparency;
  const Contents& row = RowAt(y, z);
  const Cells inside = (~Cells{0} >> (64 - side_)) << 1, cubes = inside & ~row.meshes;
  const Cells ordinary = cubes & (row[solid] | row[semiTransparent]);
  const Cells water = cubes & row[overlay];
  const Cells clear = rules_ == Rules::AllFaces ? cubes & row.clearCubes : 0;
  Row seen{};
  if (!(ordinary | water | clear)) return seen;
  auto look = [&](Facing face, const Contents& next, int step, auto beside) {
    Cells shown = ordinary & ~beside(next[solid]);
    if (water | clear) {
      Cells air = next[transparent] & ~next[solid];
      if (rules_ == Rules::SurfaceOfWater && face != Facing::up)
        air = face == Facing::down ? 0 : air & ~next.meshes;
      Cells showsWater = next.windows | air;
      shown |= (water & beside(showsWater)) | (clear & ~beside(next[transparent]));
    }
    // Equal blocks of glass are one piece of glass.
    const std::uint16_t* ids = &blocks_[Place(-1, y, z)];
    for (Cells left = shown & row[semiTransparent] & beside(next[semiTransparent]) &
                      ~beside(next.ghostMeshes);
         left; left &= left - 1) {
      int x = std::countr_zero(left);
      if (ids[x] == ids[x + step]) shown &= ~(Cells{1} << x);
    }
    seen[int(face)] = shown >> 1;
  };
  auto same = [](Cells cells) { return cells; };
  look(Facing::up, RowAt(y + 1, z), wide_, same);
  look(Facing::down, RowAt(y - 1, z), -wide_, same);
  look(Facing::right, row, 1, [](Cells cells) { return cells >> 1; });
  look(Facing::left, row, -1, [](Cells cells) { return cells << 1; });
  look(Facing::forward, RowAt(y, z + 1), wide_ * wide_, same);
  look(Facing::back, RowAt(y, z - 1), -wide_ * wide_, same);
  return seen;
}

bool VisibleFaces::Enclosed(int place) const {
  const int steps[] = {1, -1, wide_, -wide_, wide_ * wide_, -wide_ * wide_};
  return std::ranges::all_of(steps, [&](int step) {
    return Engine::Traits[blocks_[place + step]].transparency == Transparency::solid;
  });
}

}  // namespace Dunmarl
