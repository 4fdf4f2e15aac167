#include "voxel/core/water_flow.h"

#include <algorithm>
#include <array>

namespace Dunmarl {

void WaterFlow::Run(std::uint16_t water, int cells) {
  while (cells > 0 && !edge_.empty()) {
    Cell from = edge_.back();
    edge_.pop_back();
    for (Index step :
         {Index(-1, 0, 0), Index(1, 0, 0), Index(0, 0, -1), Index(0, 0, 1), Index(0, -1, 0)}) {
      Index to = from.index + step;
      ChunkCells* chunk =
          from.chunk->Inside(to.x, to.y, to.z) ? from.chunk : from.chunk->Walk(to.x, to.y, to.z);
      if (!chunk || chunk->GetVoxelSimple(to.x, to.y, to.z) != 0) continue;
      chunk->SetVoxel(to, water, true, 0);
      edge_.push_back({chunk, to});
      --cells;
    }
  }
}

void WaterFlow::Forget(const ChunkCells& chunk) {
  std::erase_if(edge_, [&](const Cell& cell) { return cell.chunk == &chunk; });
}

namespace {

constexpr Index Down{0, -1, 0};

/// A flood fill within one horizontal level, the nearest cells first.
struct Level {
  static constexpr std::size_t MaxCells = 200;
  struct Reached {
    Index cell;
    int distance;  // steps from the first cell
    int from;      // the index in `reachedCells` of the cell that led here; -1 for the first cell
  };
  std::vector<Reached> reachedCells;
  bool isWhole = true;  // false if `maxCells` cells were found and there are more

  /// Collects up to `maxCells` cells that are connected to `first` and for which `joins` is true.
  /// It ends early after a cell for which `stop` is true.
  template <class Joins, class Stop>
  Level(Index first, std::size_t maxCells, Joins joins, Stop stop) {
    slots_.fill(None);
    reachedCells.reserve(maxCells);
    Add({first, 0, -1});
    for (int i = 0; i < int(reachedCells.size()); ++i)
      for (Index step : {Index(-1, 0, 0), Index(0, 0, 1), Index(1, 0, 0), Index(0, 0, -1)}) {
        const Index next = reachedCells[i].cell + step;
        if (Has(next) || !joins(next)) continue;
        isWhole = reachedCells.size() < maxCells;
        if (!isWhole) return;
        Add({next, reachedCells[i].distance + 1, i});
        if (stop(next)) return;
      }
  }
  bool Has(Index cell) const { return slots_[Find(cell)] != None; }

 private:
  static constexpr std::uint8_t None = 255;
  static_assert(MaxCells < None);

  void Add(Reached found) {
    slots_[Find(found.cell)] = std::uint8_t(reachedCells.size());
    reachedCells.push_back(found);
  }
  /// Returns the slot of the hash table that holds the cell, or the free slot where it belongs.
  std::size_t Find(Index cell) const {
    std::size_t at = std::size_t(cell.x * 31 + cell.z) % slots_.size();
    while (slots_[at] != None && reachedCells[slots_[at]].cell != cell)
      at = (at + 1) % slots_.size();
    return at;
  }
  /// A hash table of indices in `reachedCells`. Its fixed size avoids allocations, as an explosion
  /// searches many levels.
  std::array<std::uint8_t, 512> slots_;
};

/// Finds out which water cells belong to a lake or sea. It caches the levels that it has searched,
/// so it must not be used after any water changed.
class LakeFinder {
 public:
  LakeFinder(const ChunkCells& chunk, std::uint16_t water) : chunk_(chunk), water_(water) {}

  bool IsWide(Index cell) {
    auto isWater = [this](Index at) { return chunk_.GetVoxel(at) == water_; };
    if (!isWater(cell)) return false;
    auto known = std::ranges::find_if(known_, [&](const Level& level) { return level.Has(cell); });
    if (known != known_.end()) return !known->isWhole;
    return !known_.emplace_back(cell, Level::MaxCells, isWater, [](Index) { return false; })
                .isWhole;
  }

 private:
  const ChunkCells& chunk_;
  std::uint16_t water_;
  std::vector<Level> known_;
};

/// Lets poured-out water run down.
struct Brook {
  ChunkCells& chunk;
  std::uint16_t water;
  const std::function<bool(std::uint16_t)>& giveWay;
  int left = 250;  // how many more cells of hollows the water can fill

  bool IsFree(Index cell) const {
    std::uint16_t id = chunk.GetVoxel(cell);
    return id != NotLoaded && giveWay(id);
  }
  void Fill(Index cell) const {
    if (IsFree(cell)) chunk.SetVoxel(cell, water, true, 0);
  }

  /// Lets the water flow on from a cell. Returns true if it fills its level without running off, so
  /// that the water above it rises.
  bool Run(Index cell) {
    // Water runs to a drop that is up to MaxDropDistance cells away. Where it can neither run off
    // nor fill its level, it forms a puddle of this radius.
    constexpr int MaxDropDistance = 7, PuddleRadius = 2;
    // The largest hollow that the water can fill, in cells of one level.
    constexpr std::size_t MaxHollow = 120;
    if (IsFree(cell + Down)) {
      Fill(cell + Down);
      if (!Run(cell + Down)) return false;
    }
    if (IsWideWater(chunk, cell + Down, water)) return false;
    while (true) {
      LakeFinder lakes(chunk, water);
      auto isLake = [&](Index next) { return lakes.IsWide(next); };
      const Level level(
          cell, MaxHollow,
          [&](Index next) { return IsFree(next) || chunk.GetVoxel(next) == water; },
          [&](Index next) { return IsFree(next + Down) || isLake(next + Down); });
      const auto& last = level.reachedCells.back();
      const bool falls = IsFree(last.cell + Down), joins = isLake(last.cell + Down);
      if ((falls || joins) && last.distance <= MaxDropDistance) {
        for (int i = last.from; i > 0; i = level.reachedCells[i].from)
          Fill(level.reachedCells[i].cell);
        if (joins) return false;
        Fill(last.cell + Down);
        if (!Run(last.cell + Down)) return false;
        continue;  // the hollow below the drop is full now: search this level again
      }
      const bool stays = level.isWhole && !falls && !joins;
      if (stays && (left -= int(level.reachedCells.size())) < 0) return false;
      for (const auto& reached : level.reachedCells)
        if (stays || reached.distance <= PuddleRadius) Fill(reached.cell);
      return stays;
    }
  }
};

}  // namespace

void RunDown(ChunkCells& chunk, Index cell, std::uint16_t water,
             const std::function<bool(std::uint16_t)>& giveWay) {
  Brook{chunk, water, giveWay}.Run(cell);
}

bool IsInWater(const ChunkCells& chunk, Index cell, std::uint16_t water) {
  return std::ranges::any_of(Faces, [&](Direction side) {
    return side != Direction::down && chunk.GetVoxel(cell.GetAdjacentIndex(side)) == water;
  });
}

bool IsWideWater(const ChunkCells& chunk, Index cell, std::uint16_t water) {
  return LakeFinder(chunk, water).IsWide(cell);
}

}  // namespace Dunmarl
