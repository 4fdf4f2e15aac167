// A place on the track is a number: how far along the way of the train. Nothing here needs a scene.
#pragma once

#include <array>
#include <deque>
#include <functional>
#include <optional>
#include <vector>

#include "voxel/core/index.h"

namespace Rails {

using Dunmarl::Index;

/// The two sides where a train can leave a piece of rails, each as a step to the next cell; a slope
/// has one that leads a level up.
using Ends = std::array<Index, 2>;
/// The ways through the rails in a cell: several where lines cross. None without rails, and where
/// the land isn't loaded.
using Track = std::function<std::vector<Ends>(Index cell)>;

/// A stretch of the track, with a direction. Its places keep their numbers when it grows or is cut,
/// and it remembers how the switches were when it grew over them.
class Way {
 public:
  enum Side { Back, Front };

  /// Through the rails at a point, towards `forward` as well as they go. Empty without rails.
  static Way Through(const Track& track, engine::vec3 point, engine::vec3 forward);

  bool Empty() const { return pieces_.empty(); }
  double Begin() const { return Empty() ? 0 : pieces_.front().begin; }
  double End() const { return Empty() ? 0 : pieces_.back().end; }
  /// On the ground between the rails. Beyond an end it goes straight on.
  engine::vec3 At(double place) const;
  /// The place at a point, which may lie a little beside it; none if the way doesn't lead there.
  std::optional<double> Find(engine::vec3 point) const;

  /// By one piece. False where the track ends.
  bool Grow(const Track& track, Side side);
  /// Forgets all pieces that lie wholly outside.
  void Cut(double from, double to);

  struct Piece {
    Index cell;
    Ends ends;  // back and front
    double begin, end;
    bool IsBend() const { return ends[0].x * ends[1].x + ends[0].z * ends[1].z == 0; }
    engine::vec3 At(double place) const;
    /// The place nearest to a point, as if the piece went on in the same way.
    double Nearest(engine::vec3 point) const;
  };
  const std::deque<Piece>& Pieces() const { return pieces_; }

 private:
  std::deque<Piece> pieces_;
};

}  // namespace Rails
