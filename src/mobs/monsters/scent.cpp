#include "mobs/monsters/scent.h"

#include <array>
#include <cmath>
#include <vector>

#include "engine/core/clock.h"
#include "mobs/horizontal.h"
#include "player/player.h"
#include "voxel/core/engine.h"

using Dunmarl::Index;
using engine::vec3;

namespace Scent {

namespace {
constexpr int HalfHeight = 24, Width = 2 * Reach + 1, Height = 2 * HalfHeight + 1;
// A path crosses at most MaxWalls layers of wall, and a mob drops down by at most MaxDrop cells.
constexpr int MaxWalls = 6, MaxDrop = 3;
constexpr std::array<Index, 4> Sides{{{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}}};

Index CellOf(vec3 feet) {
  constexpr float Tolerance = 0.1f;  // units by which feet may be below the ground
  return {engine::RoundToInt(feet.x), int(std::floor(feet.y + 0.5f + Tolerance)),
          engine::RoundToInt(feet.z)};
}

/// The paths from all cells around the player to him, found by a breadth-first search from his
/// feet. A mob stands in the cell above a full block, or in the cell of a slab.
class Field {
 public:
  /// Starts a new search from the player's cell.
  void Restart(Index from) {
    corner_ = from - Index(Reach, HalfHeight, Reach);
    cells_.assign(Width * Height * Width, {});
    frontier_.clear();
    nextFrontier_.clear();
    walls_ = 0;
    head_ = 0;
    from = Surface(from);
    for (int drop = 0; drop < MaxDrop && !CanStand(from); ++drop) from = Below(from);
    Add(from, from);
  }

  std::optional<Path> Follow(Index from, vec3 feet) {
    from = Surface(from);
    // `from` can be too low for a mob on stairs, and too high for one that jumps, floats or stands
    // on an edge. The nearest cell where a mob can stand is used instead.
    if (!CanStand(from) && CanStand(Above(from))) from = Above(from);
    for (int drop = 0; drop < HalfHeight && !CanStand(from); ++drop) from = Below(from);
    if (!IsInside(from)) return std::nullopt;
    constexpr int CellsPerStep = 800;  // the maximum per physics step, for all monsters together
    if (const double now = engine::Clock::Time(); now != budgetTime_) {
      budgetTime_ = now;
      budget_ = CellsPerStep;
    }
    while (!At(from).known && budget_-- > 0 && Expand()) {
    }
    if (!At(from).known) return std::nullopt;
    Path path{.next = GroundOf(At(from).next), .walls = At(from).walls};
    constexpr int MaxShortcut = 8;  // cells that are skipped where the path is straight
    Index next = from;
    for (int i = 0; i < MaxShortcut; ++i) {
      next = At(next).next;
      if (next.y != from.y || !IsStraight(feet, GroundOf(next))) break;
      path.next = GroundOf(next);
    }
    return path;
  }

 private:
  struct Cell {
    bool known = false;
    std::uint8_t walls = 0;
    signed char solid = -1;  // a value of Solid; -1 until the block has been read
    Index next;              // one step nearer to the player
  };

  static Index Below(Index cell) { return cell + Index(0, -1, 0); }
  static Index Above(Index cell) { return cell + Index(0, 1, 0); }
  bool IsInside(Index cell) const {
    const Index at = cell - corner_;
    return at.x >= 0 && at.x < Width && at.y >= 0 && at.y < Height && at.z >= 0 && at.z < Width;
  }
  Cell& At(Index cell) {
    const Index at = cell - corner_;
    return cells_[(at.y * Width + at.z) * Width + at.x];
  }

  enum Solid : signed char { Open, Water, Slab, Full, Fence };
  static Solid ReadSolid(Index cell) {
    using Dunmarl::Engine;
    const Dunmarl::VoxelInfo info = Engine::PositionToVoxelInfo(cell.ToVector3());
    const std::uint16_t block = info.GetVoxel();
    if (block == 0) return Open;
    if (block == Dunmarl::NotLoaded) return Full;
    if (block == Engine::usefulIDs.waterBlockID) return Water;
    const auto& traits = Engine::Traits[block];
    if (traits.solidHeight > 0.5f) return Full;
    if (traits.solidHeight > 0) return Slab;
    const bool isOpen =
        traits.collider == Dunmarl::ColliderType::none || info.chunk->IsOpenDoor(info.rawIndex());
    return isOpen ? Open : Fence;
  }
  Solid SolidAt(Index cell) {
    if (!IsInside(cell)) return Full;
    auto& solid = At(cell).solid;
    if (solid < 0) solid = ReadSolid(cell);
    return Solid(solid);
  }
  bool IsFree(Index cell) { return SolidAt(cell) <= Water; }
  /// Returns the topmost water cell above `cell`, or `cell` itself on land. Paths begin and end at
  /// the surface, because searching a whole lake would take too long.
  Index Surface(Index cell) {
    while (SolidAt(cell) == Water && SolidAt(Above(cell)) == Water) cell = Above(cell);
    return cell;
  }
  bool CanStand(Index feet) {
    const Solid here = SolidAt(feet);
    if (here == Water) return SolidAt(Above(feet)) == Open;
    return here <= Slab && IsFree(Above(feet)) &&
           (here != Open || SolidAt(Below(feet)) == Full || SolidAt(Below(feet)) == Water);
  }
  vec3 GroundOf(Index cell) {
    return cell.ToVector3() - engine::Up * (SolidAt(cell) == Slab ? 0.0f : 0.5f);
  }
  /// Whether a mob can walk straight there, without a step, a hole or a corner in its way.
  bool IsStraight(vec3 from, vec3 to) {
    // The ground is checked every Step units, on both sides of the line, HalfWidth units from it.
    constexpr float Step = 0.4f, HalfWidth = 0.4f;
    const vec3 line = Horizontal(to - from);
    const vec3 forward = engine::Normalized(line);
    const vec3 side = HalfWidth * vec3(forward.z, 0, -forward.x);
    for (float distance = 0; distance < glm::length(line); distance += Step)
      for (const vec3 offset : {side, -side})
        if (!CanStand(CellOf(to - line + forward * distance + offset))) return false;
    return true;
  }

  void Add(Index cell, Index next) {
    if (!IsInside(cell) || At(cell).known) return;
    At(cell).known = true;
    At(cell).walls = std::uint8_t(walls_);
    At(cell).next = next;
    frontier_.push_back(cell);
  }

  /// Searches the neighbours of the next known cell. Once all cells that can be reached on foot are
  /// known, it goes on behind walls. Returns false when nothing is left.
  bool Expand() {
    if (head_ == frontier_.size()) {
      if (++walls_ > MaxWalls) return walls_ == MaxWalls + 1 && SearchFromAbove();
      if (frontier_.empty()) return false;
      head_ = 0;
      nextFrontier_.swap(frontier_);
      frontier_.clear();
      for (const Index cell : nextFrontier_)
        for (const Index side :
             {Sides[0], Sides[1], Sides[2], Sides[3], Index(0, 1, 0), Index(0, -1, 0)})
          Add(cell + side, cell);
      return !frontier_.empty();
    }
    const Index here = frontier_[head_++];
    for (const Index side : Sides) {
      const Index beside = here + side;
      if (CanStand(beside)) Add(beside, here);
      // A mob that is one cell lower can climb up to `here`.
      if (CanStand(Below(beside)) && IsFree(Above(beside))) Add(Below(beside), here);
      // A mob that is higher can drop down to `here`.
      Index above = beside;
      for (int drop = 1; drop <= MaxDrop; ++drop) {
        above = Above(above);
        if (!IsFree(here + Index(0, drop + 1, 0))) break;
        if (CanStand(above)) Add(above, here);
      }
    }
    return true;
  }

  /// Lets the paths from all places that are still unknown end on the ground above or below the
  /// player or at the edge of his shaft, because he is too deep to be reached. Returns false if
  /// there is no such ground.
  bool SearchFromAbove() {
    head_ = 0;
    frontier_.clear();
    for (int aside = 0; aside <= 1 && frontier_.empty(); ++aside)
      for (int x = -aside; x <= aside; ++x)
        for (int z = -aside; z <= aside; ++z)
          for (int y = 0; y < Height; ++y)
            if (const Index cell = corner_ + Index(Reach + x, y, Reach + z); CanStand(cell))
              Add(cell, cell);
    return !frontier_.empty();
  }

  Index corner_;
  std::vector<Cell> cells_;
  std::vector<Index> frontier_, nextFrontier_;  // known cells whose neighbours aren't searched yet
  std::size_t head_ = 0;                        // the index in frontier_ of the next one
  double budgetTime_ = -1;                      // the physics step in which the budget_ was set
  int budget_ = 0;  // cells that may still be searched in this physics step
  int walls_ = 0;   // layers of wall that paths cross at this stage of the search
};
}  // namespace

std::optional<Path> Follow(vec3 feet) {
  // The search restarts after MinAge seconds if the player has moved, and after MaxAge seconds in
  // any case, because blocks may have changed.
  constexpr double MinAge = 0.25, MaxAge = 1;
  static Field field;
  static Index source;
  static double startTime = -MaxAge;
  const Player* player = Player::get();
  if (!player) return std::nullopt;
  const double age = engine::Clock::Time() - startTime;
  const Index cell = CellOf(player->Feet());
  if (age < 0 || age > MaxAge || (age > MinAge && cell != source)) {
    field.Restart(source = cell);
    startTime = engine::Clock::Time();
  }
  return field.Follow(CellOf(feet), feet);
}

}  // namespace Scent
