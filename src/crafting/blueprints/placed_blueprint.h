// A plan, which is a blueprint placed in the world: the block that each cell needs, and how much is
// built.
#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "voxel/core/voxel_info.h"
#include "voxel/store/blueprint_data.h"

/// The part of a plan that is saved with its world.
struct PlacedBlueprintData {
  engine::vec3 position{0};  // the world position of the blueprint's centre cell
  int rotation = 0;          // the blueprint's quarter turns, clockwise seen from above
  std::string dataName;      // the blueprint's name in content/Blueprints/
  int craftableId = -1;      // the item refunded when the placed blueprint is deleted; -1 for none
  engine::vec3 meaningfulSize{0};
  bool buildsItself = false;  // the blueprint is being built automatically (the instant fill)
  std::vector<Dunmarl::Index> givenUp;  // cells taken over by newer, overlapping blueprints
  DESCRIBE(PlacedBlueprintData, void, position, rotation, dataName, craftableId, meaningfulSize,
           buildsItself, givenUp)
};

/// Returns the cell at this world position; it is empty (false) if its chunk isn't loaded.
Dunmarl::VoxelInfo CellAt(Dunmarl::Index position);

/// The lowest and highest corner cells of a blueprint that is centred on `middle` and rotated by
/// quarter turns.
struct BlueprintBox {
  BlueprintBox() = default;
  BlueprintBox(const Dunmarl::BlueprintData& blueprint, Dunmarl::Index middle, int rotation);
  Dunmarl::Index low, high;
};

class PlacedBlueprint {
 public:
  /// The block ids of air and water. A blueprint's cells with these need no building.
  static constexpr std::uint16_t neutralIDs[] = {0, 12};
  static constexpr bool IsNeutral(std::uint16_t block) {
    return std::ranges::find(neutralIDs, block) != std::end(neutralIDs);
  }
  /// Ghost blocks are shown within this Manhattan distance of each built block.
  static constexpr int REACHABLE_VOXELS_DISTANCE = 2;

  PlacedBlueprint(PlacedBlueprintData data,
                  std::shared_ptr<const Dunmarl::BlueprintData> blueprint);

  const PlacedBlueprintData& placedBlueprintData() const { return data_; }
  /// `bounds` is the box around the plan; `triggerBounds` the larger one in which the player can
  /// build it.
  engine::Bounds bounds, triggerBounds;
  Dunmarl::Index low, high;

  /// A cell that needs a block.
  struct Cell {
    Dunmarl::Index position;
    std::uint16_t block;
    std::uint8_t rotation;
    enum State : std::uint8_t { NotLoaded, Missing, Shown, Built } state = NotLoaded;

    /// Whether `there` is the needed block, or what that became after it was placed: a fence that
    /// joined its neighbours, a lamp that was switched on, grass that turned to dirt below a wall.
    bool IsFilledBy(std::uint16_t there) const;
  };
  /// Returns the cells, sorted from the lowest layer up.
  const std::vector<Cell>& Cells() const { return cells_; }
  /// Returns the plan's cell at this world position, built or not; null if the plan has no block
  /// for it.
  const Cell* Find(Dunmarl::Index position) const;
  bool IsFloor(Dunmarl::Index position) const { return position.y == low.y && Find(position); }
  /// Returns the ghost block nearest to `position` in the lowest layer that has one, or null.
  const Cell* FindNext(engine::vec3 position) const {
    return FindNext(position, position, INFINITY);
  }
  /// Returns the ghost block to build next: in the lowest layer that has any within `reach` of
  /// `eyes`, the one nearest to `position`. Null if there is none. A block that the player stands
  /// in comes last, because it can't be built before he has left.
  const Cell* FindNext(engine::vec3 position, engine::vec3 eyes, float reach) const;

  int blocksToFillInBlueprint() const { return int(cells_.size()); }
  int placedVoxels() const { return built_; }
  float progress() const { return cells_.empty() ? 1 : float(built_) / float(cells_.size()); }
  bool IsWhole() const { return built_ == int(cells_.size()); }
  /// Whether the player has built any block of the plan. `placedVoxels` also counts those of its
  /// floor that were in the land before.
  bool IsBegun() const { return isBegun_; }

  /// Reads the state of each of the blueprint's cells from the world again, and counts the built
  /// ones.
  void Recount();
  /// Set when a chunk that the blueprint reaches into is loaded or unloaded, so that the manager
  /// calls Recount.
  bool landChanged = true;
  /// Puts ghost blocks where the player can build next: in the lowest layer and near built blocks.
  void ShowNext();
  /// Puts the needed block into the cell. Returns false if its chunk isn't loaded or the player
  /// stands in the way.
  bool Build(const Cell& cell);
  /// Removes from this blueprint the cells that the overlapping blueprint `to` needs, too.
  void GiveUp(const PlacedBlueprint& to);
  /// Reclaims the cells that were given up to the overlapping blueprint `from`, which is being
  /// deleted.
  void TakeBack(const PlacedBlueprint& from);
  void BuildItself() { data_.buildsItself = true; }
  // The state of the instant fill
  float due = 0;  // blocks that automatic building may place now; grows with time
  int layer = 0;  // the y of the last block that automatic building placed

 private:
  void Arrange();
  std::size_t IndexInBox(Dunmarl::Index position) const;
  bool IsNearBuilt(const Cell& cell) const;
  /// Whether the player stands where the cell's block would be solid.
  static bool IsPlayerIn(const Cell& cell);
  void Show(Cell& cell) const;

  PlacedBlueprintData data_;
  std::shared_ptr<const Dunmarl::BlueprintData> blueprint_;
  std::vector<Cell> cells_;
  /// For each position in the blueprint's box (see IndexInBox), the index into `cells_`; -1 where
  /// no block is needed.
  std::vector<int> numbers_;
  int built_ = 0;
  bool isBegun_ = false;
};
