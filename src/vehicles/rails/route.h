// Track geometry for trains. Nothing here needs a scene.
#pragma once

#include <array>
#include <deque>
#include <functional>
#include <optional>
#include <vector>

#include "voxel/core/index.h"

namespace Rails {

using Dunmarl::Index;

/// The two exits of a rail piece, each as the offset to the next cell. One exit of a slope leads a
/// level up.
using Ends = std::array<Index, 2>;
/// Looks up the routes through the rails in a cell. A crossing has several; a cell without rails,
/// or in an unloaded chunk, has none.
using Track = std::function<std::vector<Ends>(Index cell)>;

/// A directed stretch of rail track. Positions on it are distances along it, in units, which keep
/// their values when the Route grows or is cut. It also keeps the way that each switch was set when
/// its piece was added.
class Route {
 public:
  enum Side { Back, Front };

  /// Makes a Route of the rail piece at `point`, directed as close to `forward` as the rails allow.
  /// It is empty if there are no rails.
  static Route Through(const Track& track, engine::vec3 point, engine::vec3 forward);

  bool Empty() const { return pieces_.empty(); }
  double Begin() const { return Empty() ? 0 : pieces_.front().begin; }
  double End() const { return Empty() ? 0 : pieces_.back().end; }
  /// Returns the world position at that distance along the Route, on the ground between the
  /// rails. Beyond either end the track is extended straight on.
  engine::vec3 At(double distance) const;
  /// Returns the distance along the Route of a world position on or close to the rails, or none if
  /// the Route doesn't pass there.
  std::optional<double> Find(engine::vec3 point) const;

  /// Adds one rail piece at the Route's end `side`. Returns false if the track ends there.
  bool Grow(const Track& track, Side side);
  /// Drops the rail pieces that lie wholly outside the distances `from` to `to` along the Route.
  void Cut(double from, double to);

  /// The rails in one cell.
  struct Piece {
    Index cell;
    Ends ends;          // the rail piece's two exits, indexed by Side
    double begin, end;  // the distances along the Route at which the rail piece begins and ends
    bool IsBend() const { return ends[0].x * ends[1].x + ends[0].z * ends[1].z == 0; }
    engine::vec3 At(double distance) const;
    /// Returns the distance along the Route that is nearest to `point`; it may lie beyond this
    /// piece's ends.
    double Nearest(engine::vec3 point) const;
  };
  const std::deque<Piece>& Pieces() const { return pieces_; }

 private:
  std::deque<Piece> pieces_;
};

}  // namespace Rails
