// The tree shapes of CommonTerrainGenerator. Trees stay inside their chunk, except for PALM_BLOCK,
// which is a blueprint.
#include <numeric>

#include "voxel/store/blueprint_data.h"
#include "voxel/terrain/common_terrain_generator.h"

namespace Dunmarl {

using engine::RoundToInt;
using engine::Random::Range, engine::Random::Value;

namespace {
/// A tree that is being written into a chunk. `base` is its lowest cell.
struct GrowingTree {
  ChunkCells& chunk;
  Index base;
  const TreesConfig::Tree& tree;
  // `height` is the number of trunk layers. `width` is the reach of the leaves from the trunk, and
  // `start` is the layer where the leaves or a cactus's arms begin.
  int height, width, start;

  // Takes a position relative to `base`. Cells outside the chunk are dropped, so a tree that is
  // too big is cut off at the border.
  void Set(int x, int y, int z, std::uint16_t id) const {
    Index cell = base + Index(x, y, z);
    if (chunk.Inside(cell.x, cell.y, cell.z)) chunk.SetVoxelSimple(cell.x, cell.y, cell.z, id);
  }
  // Keeps what is already in the cell, so the trunk has to be written before the leaves.
  void SetVoxelIfEmpty(int x, int y, int z, std::uint16_t id) const {
    if (chunk.GetVoxel(base + Index(x, y, z)) == 0) Set(x, y, z, id);
  }
  void AddTrunk() const {
    for (int y = 0; y < height; ++y) Set(0, y, 0, tree.trunkBlockID);
  }

  /// Builds a tree whose layers of leaves get narrower towards the top.
  void AddDefaultTree() const {
    AddTrunk();
    const bool isLarge = height >= 6;
    // With height 7, width 2 and start 3, the layers 3 to 6 have the widths 2, 2, 2 and 1. Above
    // height 8 the narrowing starts a layer earlier: height 9, width 3 and start 5 give 3, 3, 2
    // and 1. Trees lower than 6 keep their full width.
    for (int y = start, w = width; y < height; ++y) {
      for (int z = -w; z <= w; ++z)
        for (int x = -w; x <= w; ++x) {
          bool atX = std::abs(x) == w, atZ = std::abs(z) == w;
          // Rounds off wide layers: corners are always left out, other rim cells one time in ten.
          // A random number is drawn only for those other rim cells, so reordering this condition
          // changes the draws that follow.
          if (isLarge && w >= 3 && (atX || atZ) && ((atX && atZ) || Value() < 0.1f)) continue;
          if (x != 0 || z != 0) SetVoxelIfEmpty(x, y, z, tree.leavesBlockID);
        }
      if ((height > 8 && y > start) || (height >= 6 && y > start + 1)) --w;
    }
    Set(0, height, 0, tree.leavesBlockID);
  }

  /// Builds a palm with eight hanging leaves.
  void AddPalm(bool withCoconuts) const {
    AddTrunk();
    const int top = height - 1;
    constexpr int Leaves[][2] = {{1, 0},  {-1, 0}, {0, 1},  {0, -1},
                                 {1, -1}, {1, 1},  {-1, 1}, {-1, -1}};
    for (auto [x, z] : Leaves) {
      int length = x != 0 && z != 0 ? width - 1 : width;
      // The leaf sinks by one cell after every two: cells 1 and 2 are at `top`, 3 and 4 one lower.
      for (int n = 1; n <= length; ++n)
        SetVoxelIfEmpty(x * n, top - (n - 1) / 2, z * n, tree.leavesBlockID);
      // With width 4, each coconut hangs 3 cells out at top - 2, right below a leaf cell. This
      // holds for the diagonal leaves too, although they are one cell shorter.
      if (withCoconuts)
        SetVoxelIfEmpty(x * (width - 1), top - (length - 1) / 2 - 1, z * (width - 1),
                        tree.fruitsBlockID);
    }
    Set(0, height, 0, tree.leavesBlockID);
  }

  /// Builds a cactus with two arms that bend upwards.
  void AddCactus() const {
    AddTrunk();
    if (width <= 1) return;
    // One of x and z is 1 and the other 0, so both arms lie on the same axis. `up` decides which
    // arm sits one cell higher.
    const int x = Range(0, 2), z = 1 - x, up = Range(0, 2);
    for (int side : {1, -1}) {
      int y = start + (side == 1 ? up : 1 - up);
      SetVoxelIfEmpty(side * x, y, side * z, tree.leavesBlockID);
      SetVoxelIfEmpty(side * 2 * x, y, side * 2 * z, tree.leavesBlockID);
      SetVoxelIfEmpty(side * 2 * x, y + 1, side * 2 * z, tree.leavesBlockID);
    }
  }

  /// Builds a tree with two trunks that lean apart under a flat round crown.
  void AddSavannahTree() const {
    const int layers = Range(2, 4), trunk = height - layers, lean = 3;
    constexpr int Sides[][2] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
    const auto [x, z] = Sides[Range(0, 4)];
    // The sideways offset at height y of a line that reaches `lean` cells at height `total`.
    auto leanAt = [&](int y, int total) { return RoundToInt(float(lean * y) / float(total)); };
    for (int y = 0; y < trunk; ++y)
      Set(x * leanAt(y, height), y, z * leanAt(y, height), tree.trunkBlockID);
    // The second trunk leaves the first at a third of the height and leans the other way. With
    // height 12 and 2 layers, it starts at offset 1 in layer 4 and ends at -1 in layer 9, where
    // the first trunk is at 2.
    const int fork = height / 3, out = leanAt(fork, height);
    for (int y = 0; y < trunk - fork; ++y) {
      int offset = out - leanAt(y, height - fork);
      Set(x * offset, fork + y, z * offset, tree.trunkBlockID);
    }
    // The trunk's length is negative if the tree is lower than its crown; the crown must still not
    // start below the base.
    for (int y = std::max(trunk, 0); y < height; ++y) {
      // The crown shrinks towards the top: with width 4 and 2 layers, the radius is 4 and then 3.
      // Because the circle test below is strict, the leaves reach only radius - 1 cells out.
      float taper = 0.5f + 0.5f * std::min(float(height - y) / float(layers), 1.0f);
      int radius = int(taper * float(width));
      for (int b = -radius; b <= radius; ++b)
        for (int a = -radius; a <= radius; ++a)
          if (a * a + b * b < radius * radius) Set(x * out + a, y, z * out + b, tree.leavesBlockID);
    }
  }

  // Takes its shape from the blueprint alone and ignores height, width and start. `base` is the
  // blueprint's lowest corner, not its middle. Without the blueprint no tree appears.
  void AddPalmBlock() const {
    auto palm = BlueprintDataFiles::ReadDataFromResources("Palm");
    if (!palm) return;
    for (int x = 0; x < palm->width; ++x)
      for (int y = 0; y < palm->height; ++y)
        for (int z = 0; z < palm->depth; ++z)
          chunk.SetVoxel(base + Index(x, y, z), palm->voxelsArray[palm->At(x, y, z)], true,
                         palm->rotationsArray[palm->At(x, y, z)]);
  }
};
}  // namespace

int CommonTerrainGenerator::sumOfTreesProbabilityWeights() const {
  return std::accumulate(trees.treeConfigs.begin(), trees.treeConfigs.end(), 0,
                         [](int sum, const auto& tree) { return sum + tree.probabilityWeight; });
}

// Subtracts the weights from a random share of their sum until it drops below 0. With the default
// weights 8, 1 and 1, a value of 0.85 gives 8.5, then 0.5, then -0.5, which picks the second tree.
// The first tree is the fallback if nothing drops below 0, as when all weights are 0. Returns null
// if there are no trees.
const TreesConfig::Tree* CommonTerrainGenerator::PickTreeConfig() const {
  if (trees.treeConfigs.empty()) return nullptr;
  float left = Value() * float(sumOfTreesProbabilityWeights());
  for (const auto& tree : trees.treeConfigs)
    if ((left -= float(tree.probabilityWeight)) < 0) return &tree;
  return &trees.treeConfigs.front();
}

// With a side of 16 and a width of 2, x and z may be 3 to 13. The topmost leaf, at y + height,
// keeps one free cell above it.
bool CommonTerrainGenerator::TreeCanFit(const ChunkCells& chunk, int x, int y, int z, int height,
                                        int width) {
  const int side = chunk.SideLength;
  return width < x && x < side - width && width < z && z < side - width && y + height + 1 < side;
}

// Doesn't check the space; TreeCanFit is the test for that.
void CommonTerrainGenerator::AddTree(ChunkCells& chunk, Index base, const TreesConfig::Tree& tree,
                                     int height, int width, int start) {
  const GrowingTree shape{chunk, base, tree, height, width, start};
  switch (tree.type) {
    case TreeType::OAK:
    case TreeType::JUNGLE:
    case TreeType::SPRUCE:
      return shape.AddDefaultTree();
    case TreeType::PALM:
      return shape.AddPalm(false);
    case TreeType::COCONUT_PALM:
      return shape.AddPalm(true);
    case TreeType::CACTUS:
      return shape.AddCactus();
    case TreeType::SAVANNAH_TREE:
      return shape.AddSavannahTree();
    case TreeType::PALM_BLOCK:
      return shape.AddPalmBlock();
  }
}

}  // namespace Dunmarl
