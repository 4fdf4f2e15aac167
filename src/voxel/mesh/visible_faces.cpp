#include "voxel/mesh/visible_faces.h"

#include <bit>

#include "voxel/core/engine.h"

namespace Dunmarl {

void VisibleFaces::Find(const ChunkCells& chunk, Rules rules) {
  side_ = chunk.SideLength;
  wide_ = side_ + 2;
  corner_ = chunk.InWorld(0, 0, 0);
  chunk.CopyWithBorder(blocks_);
  rows_.resize(std::size_t(wide_) * wide_);
  for (int z = -1; z <= side_; ++z)
    for (int y = -1; y <= side_; ++y) ReadRow(y, z, rules);

  faces_.clear();
  meshes_.clear();
  count_ = 0;
  for (int z = 0; z < side_; ++z)
    for (int y = 0; y < side_; ++y) {
      faces_.push_back(Seen(y, z));
      for (Cells seen : faces_.back())
        if (seen) count_ += std::popcount(seen);
      for (Cells left = RowAt(y, z).meshes; left; left &= left - 1) {
        int x = std::countr_zero(left) - 1;
        if (x >= 0 && x < side_ && !Enclosed(Place(x, y, z)))
          meshes_.push_back(chunk.RawIndex(x, y, z));
      }
    }
}

void VisibleFaces::ReadRow(int y, int z, Rules rules) {
  const std::uint16_t* ids = &blocks_[Place(-1, y, z)];
  Contents& row = rows_[y + 1 + wide_ * (z + 1)];
  if (y >= 0 && y < side_ && !RowAt(y - 1, z).byPlace &&
      std::equal(ids, ids + wide_, ids - wide_)) {
    row = RowAt(y - 1, z);  // the same as below, as most rows are
    return;
  }
  row = {};
  auto add = [&](Cells cells, std::uint16_t id, Transparency transparency, bool mesh) {
    static constexpr Kind kinds[] = {Cube, Cube, Clear, Water};  // by transparency
    Kind kind = kinds[int(transparency)];
    bool surfaceAlone = rules == Rules::SurfaceOfWater;
    if (mesh)
      row.meshes |= cells;
    else if (kind != Clear || (id && !surfaceAlone && Engine::GetVoxelType(id).index))
      row.shown[kind] |= cells;
    if (transparency == Transparency::solid) row.hiding[Cube] |= cells;
    if (transparency == Transparency::semiTransparent) row.semiTransparent |= cells;
    if (kind == Clear) row.hiding[Clear] |= cells;
    bool ice = id == Engine::usefulIDs.iceBlockID;
    if (kind != Clear && !ice) row.hiding[Water] |= cells;
    if ((kind != Clear || surfaceAlone) && !ice) row.hiding[WaterBeside] |= cells;
  };

  for (int x = 0, end; x < wide_; x = end) {
    const std::uint16_t id = ids[x];
    for (end = x + 1; end < wide_ && ids[end] == id;) ++end;
    const Cells cells = ~Cells{0} >> (64 - (end - x)) << x;
    const BlockTraits& traits = Engine::Traits[id];
    if (id == NotLoaded) {
      if (y < side_)
        for (Cells& hiding : row.hiding) hiding |= cells;
    } else if (!traits.looksByPlace) {
      add(cells, id, traits.transparency, traits.customMesh);
    } else {
      row.byPlace = true;
      for (int at = x; at < end; ++at) {
        Index place = corner_ + Index(at - 1, y, z);
        const Voxel& type = Engine::GetVoxelType(id, place.ToVector3());
        add(Cells{1} << at, id, type.VTransparency, type.VCustomMesh);
        if (id == Engine::usefulIDs.blueprintID && type.VMesh) row.ghostMeshes |= Cells{1} << at;
      }
    }
  }
}

VisibleFaces::Row VisibleFaces::Seen(int y, int z) const {
  const Contents& row = RowAt(y, z);
  Row seen{};
  const bool rare = row.shown[Clear] | row.shown[Water];
  if (!row.shown[Cube] && !rare) return seen;
  const Cells inside = (~Cells{0} >> (64 - side_)) << 1;
  auto look = [&](Facing face, const Contents& next, int step, auto beside) {
    Cells shown = row.shown[Cube] & ~beside(next.hiding[Cube]);
    if (rare) {
      Kind water = face == Facing::up ? Water : WaterBeside;
      shown |= row.shown[Clear] & ~beside(next.hiding[Clear]);
      shown |= row.shown[Water] & ~beside(next.hiding[water]);
    }
    shown &= inside;
    // Equal blocks of glass are one piece of glass.
    const std::uint16_t* ids = &blocks_[Place(-1, y, z)];
    for (Cells left =
             shown & row.semiTransparent & beside(next.semiTransparent) & ~beside(next.ghostMeshes);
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
