#include "voxel/core/standing.h"

#include <algorithm>
#include <vector>

#include "voxel/core/engine.h"

namespace Dunmarl::Standing {

using engine::vec3;

namespace {
constexpr float Touch = 0.05f;  // whoever stands on something isn't in it

int CellOf(float place) { return engine::RoundToInt(place); }
float FloorOf(int cell) { return float(cell) - 0.5f; }

using Form = BlockTraits::Form;

/// How much of a cell is taken, from its floor up.
float Taken(std::uint16_t block) {
  const BlockTraits& traits = Engine::Traits[block];
  if (traits.solidHeight > 0) return traits.solidHeight;
  if (traits.form == Form::low) return traits.lowHeight;
  // What is planned will be there.
  return traits.collider != ColliderType::none || block == Engine::usefulIDs.blueprintID;
}

/// The cells around a place; an open door is air. The chunk is looked up only when another one is
/// needed.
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
    const int place = chunk_->RawIndex(at.x, at.y, at.z);
    const std::uint16_t block = chunk_->GetVoxelSimple(place);
    const bool maybeDoor = Engine::Traits[block].collider == ColliderType::mesh;
    return maybeDoor && chunk_->IsOpenDoor(place) ? 0 : block;
  }

  /// The same for a body over it, whose middle is there. Of stairs it may touch only the low half.
  float TakenBelow(Index cell, vec3 feet, float half) {
    const std::uint16_t block = (*this)(cell);
    if (block == NotLoaded) return 1;
    if (Engine::Traits[block].form != Form::stairs) return Taken(block);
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
        const float taken = cells.TakenBelow({x, y, z}, feet, half);
        if (taken > 0 && FloorOf(y) + taken > feet.y + Touch) return false;
        if ((block == water) != (body.element == Element::Water)) return false;
      }
      if (body.element != Element::Land) continue;
      // At the same height below its middle, and no more than a step lower elsewhere
      const bool isMiddle = x == CellOf(feet.x) && z == CellOf(feet.z);
      float top = -INFINITY;
      for (int y = low; y >= low - 2 && top == -INFINITY; --y)
        if (cells({x, y, z}) != NotLoaded)
          if (const float taken = cells.TakenBelow({x, y, z}, feet, half); taken > 0)
            top = FloorOf(y) + taken;
      if (top < feet.y - (isMiddle ? Touch : 1 + Touch)) return false;
    }
  return true;
}

/// A body among the cells below and beside it.
class Walker {
 public:
  explicit Walker(const Body& body) : body_(body), half_(body.width / 2 - Touch) {}

  /// Calls `visit` with each column that it is over when it is there, until one answers true.
  template <class Visit>
  bool Any(vec3 feet, const Visit& visit) const {
    for (int x = CellOf(feet.x - half_); x <= CellOf(feet.x + half_); ++x)
      for (int z = CellOf(feet.z - half_); z <= CellOf(feet.z + half_); ++z)
        if (visit(x, z)) return true;
    return false;
  }
  /// Of what the cell holds; its floor if that is nothing.
  float TopOf(Index cell, vec3 feet) {
    return FloorOf(cell.y) + cells_.TakenBelow(cell, feet, half_);
  }
  bool Sticks(vec3 feet) {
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
  bool HasRoom(vec3 feet) { return !Sticks(feet) && !IsOverFence(feet); }
  std::uint16_t BlockAt(vec3 place) {
    return cells_({CellOf(place.x), CellOf(place.y), CellOf(place.z)});
  }

 private:
  Cells cells_;
  Body body_;
  float half_;
};

/// Steps to the cells around one, the nearest first. Going up or down counts twice.
const std::vector<Index>& StepsAround() {
  static const std::vector<Index> steps = [] {
    constexpr int Reach = 8;
    auto away = [](Index step) { return step.x * step.x + 4 * step.y * step.y + step.z * step.z; };
    std::vector<Index> all;
    for (int x = -Reach; x <= Reach; ++x)
      for (int y = -Reach; y <= Reach; ++y)
        for (int z = -Reach; z <= Reach; ++z) all.emplace_back(x, y, z);
    std::ranges::stable_sort(all, {}, away);
    return all;
  }();
  return steps;
}
}  // namespace

Matter At(vec3 place) {
  const VoxelInfo cell = Engine::PositionToVoxelInfo(place);
  if (!cell) return Matter::NotLoaded;
  const std::uint16_t block = cell.GetVoxel();
  if (block == Engine::usefulIDs.waterBlockID) return Matter::Water;
  const Voxel& type = Engine::GetVoxelType(block);
  if (type.GivesWay()) return Matter::Air;
  const auto& land = Engine::TerrainGenerator;
  const Index there = cell.chunk->InWorld(cell.index.x, cell.index.y, cell.index.z);
  if (land && land->IsGround(Engine::WorldSeed(), there, block)) return Matter::Ground;
  return type.blockCategory == Category::organic ? Matter::Tree : Matter::Built;
}

bool IsSolid(vec3 place) {
  const std::uint16_t block = Engine::PositionToVoxelInfo(place).GetVoxel();
  return Engine::Traits[block].solidHeight > place.y - FloorOf(CellOf(place.y)) + Touch;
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
    const float taken = Taken(block);  // half a cell, if it is a slab
    if (taken >= 1) continue;
    const vec3 place(cell.x, FloorOf(cell.y) + taken, cell.z);
    if (Fits(cells, place, body)) return place;
  }
  return std::nullopt;
}

std::optional<vec3> GroundBelow(vec3 place, int deepest) {
  const float top = place.y;
  for (; place.y > top - float(deepest); --place.y) {
    const Matter matter = At(place);
    if (matter == Matter::Ground && place.y < top)
      return vec3(place.x, FloorOf(CellOf(place.y) + 1), place.z);
    if (matter != Matter::Air && matter != Matter::Tree) return std::nullopt;
  }
  return std::nullopt;
}

std::optional<float> FloorAhead(vec3 place, const Body& body) {
  constexpr float Step = 1 + Touch;
  Walker walker(body);
  float lowest = place.y - Step;
  for (;;) {  // from each thing below it to the next higher one
    float floor = INFINITY;
    walker.Any(place, [&](int x, int z) {
      for (int y = CellOf(place.y - Step); y <= CellOf(place.y + Step); ++y)
        if (const float top = walker.TopOf({x, y, z}, place); top > FloorOf(y) && top >= lowest)
          floor = std::min(floor, top);
      return false;
    });
    if (floor > place.y + Step) return std::nullopt;
    const vec3 feet(place.x, floor, place.z);
    if (walker.HasRoom(feet)) {
      const bool isWet = walker.BlockAt(feet + engine::Up * 0.2f) == Engine::usefulIDs.waterBlockID;
      return isWet && body.element == Element::Land ? std::nullopt : std::optional(floor);
    }
    lowest = floor + Touch;
  }
}

Moved Move(vec3 feet, vec3 way, const Body& body) {
  constexpr float ClimbsAtOnce = 0.08f;
  Walker walker(body);
  Moved moved{feet};
  const bool stuck = walker.Sticks(feet), climbed = walker.IsOverFence(feet);  // it may leave that
  bool climbs = false;
  for (int axis : {0, 2}) {
    if (way[axis] == 0) continue;
    vec3 next = moved.feet;
    next[axis] += way[axis];
    if ((stuck || !walker.Sticks(next)) && (climbed || !walker.IsOverFence(next)))
      moved.feet = next;
    else if (way.y < Touch && walker.HasRoom(next + engine::Up * LowStep))
      climbs = true;
    else
      moved.atWall = true;
  }
  if (stuck) way.y = Touch;  // somebody built there: up it comes
  if (climbs) way.y = ClimbsAtOnce;
  moved.grounded = climbs;
  float& height = moved.feet.y;
  const float from = height;
  height += way.y;
  walker.Any(moved.feet, [&](int x, int z) {
    if (way.y > 0) {
      const int head = CellOf(from + way.y + body.height);
      if (walker.TopOf({x, head, z}, moved.feet) > FloorOf(head) &&
          FloorOf(head) >= from + body.height - Touch)
        height = std::min(height, FloorOf(head) - body.height);
      return false;
    }
    for (int y = CellOf(from + Touch); y >= CellOf(from + way.y - Touch); --y) {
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
