#include "voxel/core/standing.h"

#include <algorithm>
#include <vector>

#include "voxel/core/engine.h"

namespace Dunmarl::Standing {

using engine::vec3;

namespace {
// A body that reaches less than this many units into a block only touches it, and isn't stopped.
constexpr float Touch = 0.05f;

int CellOf(float coordinate) { return engine::RoundToInt(coordinate); }
float FloorOf(int cell) { return float(cell) - 0.5f; }

using Form = BlockTraits::Form;

/// Returns the height, 0..1, up to which a block fills its cell.
float FilledHeight(std::uint16_t block) {
  const BlockTraits& traits = Engine::Traits[block];
  if (traits.solidHeight > 0) return traits.solidHeight;
  if (traits.form == Form::low) return traits.lowHeight;
  // A blueprint's missing block counts as if it were built already.
  return traits.collider != ColliderType::none || block == Engine::usefulIDs.blueprintID;
}

/// Reads the block ids of cells by world coordinates; an open door counts as air. It remembers the
/// last chunk, since the next cell is usually in the same one.
class Cells {
 public:
  std::uint16_t operator()(Index cell) {
    Index at = cell - corner_;
    if (!chunk_ || !chunk_->Inside(at.x, at.y, at.z)) {
      chunk_ = Engine::PositionToChunk(cell.ToVector3());
      if (!chunk_) return NotLoaded;
      corner_ = chunk_->InWorld(0, 0, 0);
      at = cell - corner_;
    }
    const int rawIndex = chunk_->RawIndex(at.x, at.y, at.z);
    const std::uint16_t block = chunk_->GetVoxelSimple(rawIndex);
    const bool maybeDoor = Engine::Traits[block].collider == ColliderType::mesh;
    return maybeDoor && chunk_->IsOpenDoor(rawIndex) ? 0 : block;
  }

  /// Returns the height, 0..1, up to which a cell is filled under a body with its middle at `feet`
  /// that reaches `half` units to each side. Stairs count as half a cell if the body is only over
  /// their low half.
  float FilledHeightUnder(Index cell, vec3 feet, float half) {
    const std::uint16_t block = (*this)(cell);
    if (block == NotLoaded) return 1;
    if (Engine::Traits[block].form != Form::stairs) return FilledHeight(block);
    const MeshRotation turn = RotationsUtility::RotateMeshRotation(
        chunk_->GetVoxelRotation(cell - corner_), Engine::GetVoxelType(block).VRotation);
    const float x = feet.x - float(cell.x), z = feet.z - float(cell.z);
    const float behind = turn == MeshRotation::none    ? z
                         : turn == MeshRotation::right ? x
                         : turn == MeshRotation::back  ? -z
                                                       : -x;
    return behind + half > 0 ? 1 : 0.5f;
  }

 private:
  const Chunk* chunk_ = nullptr;
  Index corner_;
};

bool Fits(Cells& cells, vec3 feet, const Body& body) {
  const float half = body.width / 2 - Touch;
  const int low = CellOf(feet.y + Touch), high = CellOf(feet.y + body.height - Touch);
  const std::uint16_t water = Engine::usefulIDs.waterBlockID;
  for (int x = CellOf(feet.x - half); x <= CellOf(feet.x + half); ++x)
    for (int z = CellOf(feet.z - half); z <= CellOf(feet.z + half); ++z) {
      for (int y = low; y <= high; ++y) {
        const std::uint16_t block = cells({x, y, z});
        const float filled = cells.FilledHeightUnder({x, y, z}, feet, half);
        if (filled > 0 && FloorOf(y) + filled > feet.y + Touch) return false;
        if ((block == water) != (body.element == Element::Water)) return false;
      }
      if (body.element != Element::Land) continue;
      // The ground must be at the feet's height under the body's middle, and may be one step lower
      // elsewhere.
      const bool isMiddle = x == CellOf(feet.x) && z == CellOf(feet.z);
      float top = -INFINITY;
      for (int y = low; y >= low - 2 && top == -INFINITY; --y)
        if (cells({x, y, z}) != NotLoaded)
          if (const float filled = cells.FilledHeightUnder({x, y, z}, feet, half); filled > 0)
            top = FloorOf(y) + filled;
      if (top < feet.y - (isMiddle ? Touch : 1 + Touch)) return false;
    }
  return true;
}

/// Tests a body against the blocks below and beside it.
class Walker {
 public:
  explicit Walker(const Body& body) : body_(body), half_(body.width / 2 - Touch) {}

  /// Calls `visit(x, z)` for each column of cells that the body covers with its feet at `feet`,
  /// until a call returns true. Returns whether one did.
  template <class Visit>
  bool Any(vec3 feet, const Visit& visit) const {
    for (int x = CellOf(feet.x - half_); x <= CellOf(feet.x + half_); ++x)
      for (int z = CellOf(feet.z - half_); z <= CellOf(feet.z + half_); ++z)
        if (visit(x, z)) return true;
    return false;
  }
  /// Returns the world height of the top of the cell's block, or of the cell's floor if it is
  /// empty.
  float TopOf(Index cell, vec3 feet) {
    return FloorOf(cell.y) + cells_.FilledHeightUnder(cell, feet, half_);
  }
  bool Overlaps(vec3 feet) {
    return Any(feet, [&](int x, int z) {
      for (int y = CellOf(feet.y + Touch); y <= CellOf(feet.y + body_.height - Touch); ++y)
        if (const float top = TopOf({x, y, z}, feet); top > FloorOf(y) && top > feet.y + Touch)
          return true;
      return false;
    });
  }
  bool IsOverFence(vec3 feet) {
    return Any(feet, [&](int x, int z) {
      const std::uint16_t below = cells_({x, CellOf(feet.y + Touch) - 1, z});
      return below != NotLoaded && Engine::Traits[below].form == Form::fence;
    });
  }
  bool HasRoom(vec3 feet) { return !Overlaps(feet) && !IsOverFence(feet); }
  std::uint16_t BlockAt(vec3 position) {
    return cells_({CellOf(position.x), CellOf(position.y), CellOf(position.z)});
  }

 private:
  Cells cells_;
  Body body_;
  float half_;
};

/// Returns the offsets to all cells within 8 cells along each axis, the nearest first. Vertical
/// distance counts twice.
const std::vector<Index>& StepsAround() {
  static const std::vector<Index> steps = [] {
    constexpr int Reach = 8;
    auto distance = [](Index step) {
      return step.x * step.x + 4 * step.y * step.y + step.z * step.z;
    };
    std::vector<Index> all;
    for (int x = -Reach; x <= Reach; ++x)
      for (int y = -Reach; y <= Reach; ++y)
        for (int z = -Reach; z <= Reach; ++z) all.emplace_back(x, y, z);
    std::ranges::stable_sort(all, {}, distance);
    return all;
  }();
  return steps;
}
}  // namespace

Matter At(vec3 position) {
  const VoxelInfo cell = Engine::PositionToVoxelInfo(position);
  if (!cell) return Matter::NotLoaded;
  const std::uint16_t block = cell.GetVoxel();
  if (block == Engine::usefulIDs.waterBlockID) return Matter::Water;
  const Voxel& type = Engine::GetVoxelType(block);
  if (type.GivesWay()) return Matter::Air;
  const auto& land = Engine::TerrainGenerator;
  const Index worldCell = cell.chunk->InWorld(cell.index.x, cell.index.y, cell.index.z);
  if (land && land->IsGround(Engine::WorldSeed(), worldCell, block)) return Matter::Ground;
  return type.blockCategory == Category::organic ? Matter::Tree : Matter::Built;
}

bool IsSolid(vec3 position) {
  const std::uint16_t block = Engine::PositionToVoxelInfo(position).GetVoxel();
  return Engine::Traits[block].solidHeight > position.y - FloorOf(CellOf(position.y)) + Touch;
}

bool Fits(vec3 feet, const Body& body) {
  Cells cells;
  return Fits(cells, feet, body);
}

std::optional<vec3> Nearest(vec3 feet, const Body& body) {
  Cells cells;
  if (Fits(cells, feet, body)) return feet;
  const Index from{CellOf(feet.x), CellOf(feet.y + Touch), CellOf(feet.z)};
  for (Index step : StepsAround()) {
    const Index cell = from + step;
    const std::uint16_t block = cells(cell);
    if (block == NotLoaded) continue;
    const float filled = FilledHeight(block);  // 0.5 for a slab, on which a body can stand
    if (filled >= 1) continue;
    const vec3 position(cell.x, FloorOf(cell.y) + filled, cell.z);
    if (Fits(cells, position, body)) return position;
  }
  return std::nullopt;
}

std::optional<vec3> GroundBelow(vec3 position, int deepest) {
  const float top = position.y;
  for (; position.y > top - float(deepest); --position.y) {
    const Matter matter = At(position);
    if (matter == Matter::Ground && position.y < top)
      return vec3(position.x, FloorOf(CellOf(position.y) + 1), position.z);
    if (matter != Matter::Air && matter != Matter::Tree) return std::nullopt;
  }
  return std::nullopt;
}

std::optional<float> FloorAhead(vec3 position, const Body& body) {
  constexpr float Step = 1 + Touch;
  Walker walker(body);
  float lowest = position.y - Step;
  for (;;) {  // try each floor under the body, from the lowest up
    float floor = INFINITY;
    walker.Any(position, [&](int x, int z) {
      for (int y = CellOf(position.y - Step); y <= CellOf(position.y + Step); ++y)
        if (const float top = walker.TopOf({x, y, z}, position); top > FloorOf(y) && top >= lowest)
          floor = std::min(floor, top);
      return false;
    });
    if (floor > position.y + Step) return std::nullopt;
    const vec3 feet(position.x, floor, position.z);
    if (walker.HasRoom(feet)) {
      const bool isWet = walker.BlockAt(feet + engine::Up * 0.2f) == Engine::usefulIDs.waterBlockID;
      return isWet && body.element == Element::Land ? std::nullopt : std::optional(floor);
    }
    lowest = floor + Touch;
  }
}

Moved Move(vec3 feet, vec3 offset, const Body& body) {
  // A body that climbs a low step rises by this many units in each call.
  constexpr float ClimbPerMove = 0.08f;
  Walker walker(body);
  Moved moved{feet};
  // A body that is inside a block or on a fence already may move out of it.
  const bool stuck = walker.Overlaps(feet), climbed = walker.IsOverFence(feet);
  bool climbs = false;
  for (int axis : {0, 2}) {
    if (offset[axis] == 0) continue;
    vec3 next = moved.feet;
    next[axis] += offset[axis];
    if ((stuck || !walker.Overlaps(next)) && (climbed || !walker.IsOverFence(next)))
      moved.feet = next;
    else if (offset.y < Touch && walker.HasRoom(next + engine::Up * LowStep))
      climbs = true;
    else
      moved.atWall = true;
  }
  if (stuck) offset.y = Touch;  // a block was placed on the body: lift it out slowly
  if (climbs) offset.y = ClimbPerMove;
  moved.grounded = climbs;
  float& height = moved.feet.y;
  const float from = height;
  height += offset.y;
  walker.Any(moved.feet, [&](int x, int z) {
    if (offset.y > 0) {
      const int head = CellOf(from + offset.y + body.height);
      if (walker.TopOf({x, head, z}, moved.feet) > FloorOf(head) &&
          FloorOf(head) >= from + body.height - Touch)
        height = std::min(height, FloorOf(head) - body.height);
      return false;
    }
    for (int y = CellOf(from + Touch); y >= CellOf(from + offset.y - Touch); --y) {
      const float top = walker.TopOf({x, y, z}, moved.feet);
      if (top == FloorOf(y) || top > from + Touch || top < height) continue;
      height = top;
      moved.grounded = true;
    }
    return false;
  });
  return moved;
}

}  // namespace Dunmarl::Standing
