#include "voxel/core/water_flow.h"

#include <algorithm>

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

}  // namespace Dunmarl
