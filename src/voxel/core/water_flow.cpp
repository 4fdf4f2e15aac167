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

/// Cells of one level that join each other, the nearest first.
struct Level {
  static constexpr std::size_t Most = 200;
  struct Place {
    Index cell;
    int way;   // steps from the first cell
    int from;  // the place before it
  };
  std::vector<Place> places;
  bool isWhole = true;  // there are no others

  /// Looks no farther than a cell where `stop` is true.
  template <class Joins, class Stop>
  Level(Index first, std::size_t most, Joins joins, Stop stop) {
    numbers_.fill(None);
    places.reserve(most);
    Add({first, 0, -1});
    for (int i = 0; i < int(places.size()); ++i)
      for (Index step : {Index(-1, 0, 0), Index(0, 0, 1), Index(1, 0, 0), Index(0, 0, -1)}) {
        const Index next = places[i].cell + step;
        if (Has(next) || !joins(next)) continue;
        isWhole = places.size() < most;
        if (!isWhole) return;
        Add({next, places[i].way + 1, i});
        if (stop(next)) return;
      }
  }
  bool Has(Index cell) const { return numbers_[Find(cell)] != None; }

 private:
  static constexpr std::uint8_t None = 255;
  static_assert(Most < None);

  void Add(Place place) {
    numbers_[Find(place.cell)] = std::uint8_t(places.size());
    places.push_back(place);
  }
  /// Where the cell's number stands, or belongs.
  std::size_t Find(Index cell) const {
    std::size_t at = std::size_t(cell.x * 31 + cell.z) % numbers_.size();
    while (numbers_[at] != None && places[numbers_[at]].cell != cell)
      at = (at + 1) % numbers_.size();
    return at;
  }
  /// Of the places. Many levels are looked at when much is dug at once: this needs no memory.
  std::array<std::uint8_t, 512> numbers_;
};

/// Tells wide waters from others. Each is looked at once, for as long as no water comes or goes.
class Waters {
 public:
  Waters(const ChunkCells& chunk, std::uint16_t water) : chunk_(chunk), water_(water) {}

  bool IsWide(Index cell) {
    auto isWater = [this](Index place) { return chunk_.GetVoxel(place) == water_; };
    if (!isWater(cell)) return false;
    auto known = std::ranges::find_if(known_, [&](const Level& one) { return one.Has(cell); });
    if (known != known_.end()) return !known->isWhole;
    return !known_.emplace_back(cell, Level::Most, isWater, [](Index) { return false; }).isWhole;
  }

 private:
  const ChunkCells& chunk_;
  std::uint16_t water_;
  std::vector<Level> known_;
};

/// Water that somebody poured out.
struct Brook {
  ChunkCells& chunk;
  std::uint16_t water;
  const std::function<bool(std::uint16_t)>& giveWay;
  int left = 250;  // cells that it can fill in hollows

  bool IsFree(Index cell) const {
    std::uint16_t id = chunk.GetVoxel(cell);
    return id != NotLoaded && giveWay(id);
  }
  void Fill(Index cell) const {
    if (IsFree(cell)) chunk.SetVoxel(cell, water, true, 0);
  }

  /// From a cell with water. True if it stays there, so that the water above it rises.
  bool Run(Index cell) {
    constexpr int Near = 7, Puddle = 2;  // steps
    constexpr std::size_t Hollow = 120;  // cells
    if (IsFree(cell + Down)) {
      Fill(cell + Down);
      if (!Run(cell + Down)) return false;
    }
    if (IsWideWater(chunk, cell + Down, water)) return false;
    while (true) {
      Waters waters(chunk, water);
      auto isLake = [&](Index place) { return waters.IsWide(place); };
      const Level level(
          cell, Hollow,
          [&](Index place) { return IsFree(place) || chunk.GetVoxel(place) == water; },
          [&](Index place) { return IsFree(place + Down) || isLake(place + Down); });
      const auto& last = level.places.back();
      const bool falls = IsFree(last.cell + Down), joins = isLake(last.cell + Down);
      if ((falls || joins) && last.way <= Near) {
        for (int i = last.from; i > 0; i = level.places[i].from) Fill(level.places[i].cell);
        if (joins) return false;
        Fill(last.cell + Down);
        if (!Run(last.cell + Down)) return false;
        continue;  // what was deeper there is full
      }
      const bool stays = level.isWhole && !falls && !joins;
      if (stays && (left -= int(level.places.size())) < 0) return false;
      for (const auto& place : level.places)
        if (stays || place.way <= Puddle) Fill(place.cell);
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
  return Waters(chunk, water).IsWide(cell);
}

}  // namespace Dunmarl
