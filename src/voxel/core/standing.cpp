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

 private:
  const Chunk* chunk_ = nullptr;
  Index corner_;
};

/// How much of a cell is taken, from its floor up.
float Taken(std::uint16_t block) {
  const BlockTraits& traits = Engine::Traits[block];
  if (traits.solidHeight > 0) return traits.solidHeight;
  // What is planned will be there.
  return traits.collider != ColliderType::none || block == Engine::usefulIDs.blueprintID;
}

bool Fits(Cells& cells, vec3 feet, const Body& body) {
  const float half = body.width / 2 - Touch;
  const int low = CellOf(feet.y + Touch), high = CellOf(feet.y + body.height - Touch);
  const std::uint16_t water = Engine::usefulIDs.waterBlockID;
  for (int x = CellOf(feet.x - half); x <= CellOf(feet.x + half); ++x)
    for (int z = CellOf(feet.z - half); z <= CellOf(feet.z + half); ++z) {
      for (int y = low; y <= high; ++y) {
        const std::uint16_t block = cells({x, y, z});
        if (block == NotLoaded || FloorOf(y) + Taken(block) > feet.y + Touch) {
          if (block == NotLoaded || Taken(block) > 0) return false;
        }
        if ((block == water) != (body.element == Element::Water)) return false;
      }
      if (body.element != Element::Land) continue;
      // At the same height below its middle, and no more than a step lower elsewhere
      const bool isMiddle = x == CellOf(feet.x) && z == CellOf(feet.z);
      float top = -INFINITY;
      for (int y = low; y >= low - 2 && top == -INFINITY; --y) {
        const std::uint16_t block = cells({x, y, z});
        if (block != NotLoaded && Taken(block) > 0) top = FloorOf(y) + Taken(block);
      }
      if (top < feet.y - (isMiddle ? Touch : 1 + Touch)) return false;
    }
  return true;
}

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

Moved Move(vec3 feet, vec3 way, const Body& body) {
  Cells cells;
  const float half = body.width / 2 - Touch;
  auto topOf = [&](int x, int y, int z) {
    const std::uint16_t block = cells({x, y, z});
    return FloorOf(y) + (block == NotLoaded ? 1 : Taken(block));
  };
  auto isAnywhere = [&](vec3 at, const auto& matches) {
    for (int x = CellOf(at.x - half); x <= CellOf(at.x + half); ++x)
      for (int z = CellOf(at.z - half); z <= CellOf(at.z + half); ++z)
        if (matches(x, z)) return true;
    return false;
  };
  auto sticks = [&](vec3 at) {
    return isAnywhere(at, [&](int x, int z) {
      for (int y = CellOf(at.y + Touch); y <= CellOf(at.y + body.height - Touch); ++y)
        if (const float top = topOf(x, y, z); top > FloorOf(y) && top > at.y + Touch) return true;
      return false;
    });
  };
  auto isOverFence = [&](vec3 at) {
    return isAnywhere(at, [&](int x, int z) {
      const std::uint16_t below = cells({x, CellOf(at.y + Touch) - 1, z});
      return below != NotLoaded && Engine::Traits[below].collider == ColliderType::mesh;
    });
  };

  Moved moved{feet};
  const bool stuck = sticks(feet), climbed = isOverFence(feet);  // it may leave that
  for (int axis : {0, 2}) {
    if (way[axis] == 0) continue;
    vec3 next = moved.feet;
    next[axis] += way[axis];
    if ((stuck || !sticks(next)) && (climbed || !isOverFence(next)))
      moved.feet = next;
    else
      moved.atWall = true;
  }
  if (stuck) way.y = Touch;  // somebody built there: up it comes
  float& height = moved.feet.y;
  const float from = height;
  height += way.y;
  for (int x = CellOf(moved.feet.x - half); x <= CellOf(moved.feet.x + half); ++x)
    for (int z = CellOf(moved.feet.z - half); z <= CellOf(moved.feet.z + half); ++z) {
      if (way.y > 0) {
        const int head = CellOf(from + way.y + body.height);
        if (topOf(x, head, z) > FloorOf(head) && FloorOf(head) >= from + body.height - Touch)
          height = std::min(height, FloorOf(head) - body.height);
        continue;
      }
      for (int y = CellOf(from + Touch); y >= CellOf(from + way.y - Touch); --y) {
        const float top = topOf(x, y, z);
        if (top == FloorOf(y) || top > from + Touch || top < height) continue;
        height = top;
        moved.grounded = true;
      }
    }
  return moved;
}

}  // namespace Dunmarl::Standing
