#include "voxel/core/water_flow.h"

#include <algorithm>
#include <unordered_set>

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
  struct Place {
    Index cell;
    int way;   // steps from the first cell
    int from;  // the place before it
  };
  std::vector<Place> places;
  bool isWhole = true;  // there are no others

  /// Looks no farther than a cell where `stop` is true.
  template <class Joins, class Stop>
  Level(Index first, std::size_t most, Joins joins, Stop stop) : places{{first, 0, -1}} {
    std::unordered_set<Index> seen{first};
    for (int i = 0; i < int(places.size()); ++i)
      for (Index step : {Index(-1, 0, 0), Index(0, 0, 1), Index(1, 0, 0), Index(0, 0, -1)}) {
        const Index next = places[i].cell + step;
        if (!joins(next) || !seen.insert(next).second) continue;
        isWhole = places.size() < most;
        if (!isWhole) return;
        places.push_back({next, places[i].way + 1, i});
        if (stop(next)) return;
      }
  }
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
    auto isLake = [&](Index place) { return IsWideWater(chunk, place, water); };
    if (isLake(cell + Down)) return false;
    while (true) {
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

bool IsWideWater(const ChunkCells& chunk, Index cell, std::uint16_t water) {
  constexpr std::size_t Wide = 200;  // cells of one level
  auto isWater = [&](Index place) { return chunk.GetVoxel(place) == water; };
  return isWater(cell) && !Level(cell, Wide, isWater, [](Index) { return false; }).isWhole;
}

}  // namespace Dunmarl
