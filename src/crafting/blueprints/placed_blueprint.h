// A plan in the land: which block belongs into which cell, and how far its building has come.
#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "voxel/core/voxel_info.h"
#include "voxel/store/blueprint_data.h"

/// What is stored of it, with its world.
struct PlacedBlueprintData {
  engine::vec3 position{0};  // of its middle cell
  int rotation = 0;          // quarter turns, clockwise seen from above
  std::string dataName;      // under content/Blueprints/
  int craftableId = -1;      // the thing that the player placed
  engine::vec3 meaningfulSize{0};
  bool buildsItself = false;            // it was paid for
  std::vector<Dunmarl::Index> givenUp;  // cells that belong to plans which were placed over it
  DESCRIBE(PlacedBlueprintData, void, position, rotation, dataName, craftableId, meaningfulSize,
           buildsItself, givenUp)
};

/// None where no land is loaded.
Dunmarl::VoxelInfo CellAt(Dunmarl::Index place);

/// The outermost cells of a blueprint whose middle cell is there.
struct BlueprintBox {
  BlueprintBox() = default;
  BlueprintBox(const Dunmarl::BlueprintData& blueprint, Dunmarl::Index middle, int rotation);
  Dunmarl::Index low, high;
};

class PlacedBlueprint {
 public:
  /// Never asked for: the land keeps what it has there.
  static constexpr std::uint16_t neutralIDs[] = {0, 12};
  static constexpr bool IsNeutral(std::uint16_t block) {
    return std::ranges::find(neutralIDs, block) != std::end(neutralIDs);
  }
  /// So many steps around each block that is right, the next ones are shown.
  static constexpr int REACHABLE_VOXELS_DISTANCE = 2;

  PlacedBlueprint(PlacedBlueprintData data,
                  std::shared_ptr<const Dunmarl::BlueprintData> blueprint);

  const PlacedBlueprintData& placedBlueprintData() const { return data_; }
  /// All its cells, and where the player is offered to build them.
  engine::Bounds bounds, triggerBounds;
  Dunmarl::Index low, high;

  /// A cell that needs a block.
  struct Cell {
    Dunmarl::Index place;
    std::uint16_t block;
    std::uint8_t rotation;
    enum State : std::uint8_t { NotLoaded, Missing, Shown, Built } state = NotLoaded;

    /// Whether that is the needed block, or what it became after it was placed: a fence that joined
    /// its neighbours, a lamp that was switched on, grass that turned to dirt below a wall.
    bool IsFilledBy(std::uint16_t there) const;
  };
  /// From the ground up.
  const std::vector<Cell>& Cells() const { return cells_; }
  /// None where no block is needed.
  const Cell* Find(Dunmarl::Index place) const;
  bool IsFloor(Dunmarl::Index place) const { return place.y == low.y && Find(place); }
  /// The missing block that is shown nearest to a place, of the lowest ones. None if none is shown.
  const Cell* FindNext(engine::vec3 place) const { return FindNext(place, place, INFINITY); }
  /// The same among those that somebody reaches.
  const Cell* FindNext(engine::vec3 place, engine::vec3 eyes, float reach) const;

  int blocksToFillInBlueprint() const { return int(cells_.size()); }
  int placedVoxels() const { return built_; }
  float progress() const { return cells_.empty() ? 1 : float(built_) / float(cells_.size()); }
  bool IsWhole() const { return built_ == int(cells_.size()); }

  /// Looks at all cells anew.
  void Recount();
  /// Some of its land came or went since.
  bool landChanged = true;
  /// Shows what can be built next: the lowest layer, and whatever is near to what stands already.
  void ShowNext();
  /// Puts the block into a cell that lacks it. False if that can't be now: no land is loaded there,
  /// or the player stands in the way.
  bool Build(const Cell& cell);
  /// The cells belong to somebody else from now on, or to this one again.
  void GiveUp(const PlacedBlueprint& to);
  void TakeBack(const PlacedBlueprint& from);
  void BuildItself() { data_.buildsItself = true; }
  // While it builds itself
  float due = 0;  // blocks that it may build now
  int layer = 0;  // that it is at

 private:
  void Arrange();
  std::size_t PlaceInBox(Dunmarl::Index place) const;
  bool IsNearBuilt(const Cell& cell) const;
  void Show(Cell& cell) const;

  PlacedBlueprintData data_;
  std::shared_ptr<const Dunmarl::BlueprintData> blueprint_;
  std::vector<Cell> cells_;
  std::vector<int> numbers_;  // of the cells, by PlaceInBox; -1 for none
  int built_ = 0;
};
