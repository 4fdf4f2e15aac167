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
constexpr int High = 12, Width = 2 * Reach + 1, Height = 2 * High + 1;
constexpr int MostWalls = 6, DeepestDrop = 3;
constexpr std::array<Index, 4> Sides{{{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}}};

Index CellOf(vec3 feet) {
  constexpr float Touch = 0.1f;
  return {engine::RoundToInt(feet.x), int(std::floor(feet.y + 0.5f + Touch)),
          engine::RoundToInt(feet.z)};
}

/// A cell is a place for feet. They stand in the cell above the ground, or on a slab in it.
class Trail {
 public:
  void Spread(Index from) {
    corner_ = from - Index(Reach, High, Reach);
    places_.assign(Width * Height * Width, {});
    frontier_.clear();
    behindWalls_.clear();
    walls_ = 0;
    head_ = 0;
    from = Surface(from);
    for (int drop = 0; drop < DeepestDrop && !CanStand(from); ++drop) from = Below(from);
    Reached(from, from);
  }

  std::optional<Way> Follow(Index from, vec3 feet) {
    from = Surface(from);
    // Whoever hops, floats or stands on an edge is above his cell; on stairs he may be in it.
    if (!CanStand(from) && CanStand(Above(from))) from = Above(from);
    for (int drop = 0; drop < High && !CanStand(from); ++drop) from = Below(from);
    if (!IsInside(from)) return std::nullopt;
    constexpr int AtOnce = 800;  // places in a physics step, for all who ask
    if (const double now = engine::Clock::Time(); now != spreadAt_) {
      spreadAt_ = now;
      left_ = AtOnce;
    }
    while (!At(from).known && left_-- > 0 && SpreadOn()) {
    }
    if (!At(from).known) return std::nullopt;
    Way way{.next = GroundOf(At(from).next), .walls = At(from).walls};
    constexpr int LooksAhead = 8;
    Index next = from;
    for (int i = 0; i < LooksAhead; ++i) {
      next = At(next).next;
      if (next.y != from.y || !IsStraight(feet, GroundOf(next))) break;
      way.next = GroundOf(next);
    }
    return way;
  }

 private:
  struct Place {
    bool known = false;
    std::uint8_t walls = 0;
    signed char solid = -1;  // not looked at yet
    Index next;              // one step nearer to the player
  };

  static Index Below(Index cell) { return cell + Index(0, -1, 0); }
  static Index Above(Index cell) { return cell + Index(0, 1, 0); }
  bool IsInside(Index cell) const {
    const Index at = cell - corner_;
    return at.x >= 0 && at.x < Width && at.y >= 0 && at.y < Height && at.z >= 0 && at.z < Width;
  }
  Place& At(Index cell) {
    const Index at = cell - corner_;
    return places_[(at.y * Width + at.z) * Width + at.x];
  }

  enum Solid : signed char { Open, Water, Slab, Full, Fence };
  static Solid Look(Index cell) {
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
    if (solid < 0) solid = Look(cell);
    return Solid(solid);
  }
  bool IsFree(Index cell) { return SolidAt(cell) <= Water; }
  /// Of the water that it is in. The scent doesn't fill the depth, or it would never leave a lake.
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
  /// One walks there without a step, a hole or a corner.
  bool IsStraight(vec3 from, vec3 to) {
    constexpr float Step = 0.4f, Aside = 0.4f;
    const vec3 way = Horizontal(to - from);
    const vec3 ahead = engine::Normalized(way), side = Aside * vec3(ahead.z, 0, -ahead.x);
    for (float far = 0; far < glm::length(way); far += Step)
      for (const vec3 place : {to - way + ahead * far + side, to - way + ahead * far - side})
        if (!CanStand(CellOf(place))) return false;
    return true;
  }

  void Reached(Index cell, Index next) {
    if (!IsInside(cell) || At(cell).known) return;
    At(cell).known = true;
    At(cell).walls = std::uint8_t(walls_);
    At(cell).next = next;
    frontier_.push_back(cell);
  }

  /// From where one gets to the next known place. False once there is nothing left.
  bool SpreadOn() {
    if (head_ == frontier_.size()) {
      if (++walls_ > MostWalls || frontier_.empty()) return false;
      head_ = 0;
      behindWalls_.swap(frontier_);
      frontier_.clear();
      for (const Index cell : behindWalls_)
        for (const Index side :
             {Sides[0], Sides[1], Sides[2], Sides[3], Index(0, 1, 0), Index(0, -1, 0)})
          Reached(cell + side, cell);
      return !frontier_.empty();
    }
    const Index here = frontier_[head_++];
    for (const Index side : Sides) {
      const Index beside = here + side;
      if (CanStand(beside)) Reached(beside, here);
      // Up a step, from below
      if (CanStand(Below(beside)) && IsFree(Above(beside))) Reached(Below(beside), here);
      // Down from above
      Index above = beside;
      for (int drop = 1; drop <= DeepestDrop; ++drop) {
        above = Above(above);
        if (!IsFree(here + Index(0, drop + 1, 0))) break;
        if (CanStand(above)) Reached(above, here);
      }
    }
    return true;
  }

  Index corner_;
  std::vector<Place> places_;
  std::vector<Index> frontier_, behindWalls_;
  std::size_t head_ = 0;
  double spreadAt_ = -1;
  int left_ = 0;
  int walls_ = 0;
};
}  // namespace

std::optional<Way> Follow(vec3 feet) {
  constexpr double Stays = 0.25, Fades = 1;  // seconds: then the land may be another one
  static Trail trail;
  static Index source;
  static double spreadAt = -Fades;
  const Player* player = Player::get();
  if (!player) return std::nullopt;
  const double age = engine::Clock::Time() - spreadAt;
  const Index cell = CellOf(player->Feet());
  if (age < 0 || age > Fades || (age > Stays && cell != source)) {
    trail.Spread(source = cell);
    spreadAt = engine::Clock::Time();
  }
  return trail.Follow(CellOf(feet), feet);
}

}  // namespace Scent
