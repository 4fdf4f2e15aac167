/*
 * Turns rail cells into a directed line on which a place is a distance. Through starts it with one
 * piece at distance 0, Grow adds a neighbour at either end, and Cut drops pieces at the ends
 * without renumbering the rest. At turns a distance into a world position, and Find does the
 * reverse. The pieces stay in order and join end to end, which At relies on.
 */
#include "vehicles/rails/way.h"

#include <numbers>

namespace Rails {

using engine::vec3;

namespace {
constexpr vec3 ToGround{0, -0.5f, 0};
constexpr float QuarterTurn = std::numbers::pi_v<float> / 2;

/// The middle of the cell's side, on the ground.
vec3 EdgeOf(Index cell, Index end) {
  // The height takes all of end.y, so a rising exit reaches the floor one level up: cell (0, 0, 0)
  // and exit (1, 1, 0) give (0.5, 0.5, 0).
  return cell.ToVector3() + vec3(end.x * 0.5f, end.y, end.z * 0.5f) + ToGround;
}
/// What a bend turns about.
vec3 CornerOf(const Way::Piece& bend) {
  return EdgeOf(bend.cell, bend.ends[0]) + EdgeOf(bend.cell, bend.ends[1]) -
         (bend.cell.ToVector3() + ToGround);
}

Way::Piece MakePiece(Index cell, const Ends& ends, double begin) {
  Way::Piece piece{cell, ends, begin, begin};
  const bool slope = ends[0].y != ends[1].y;
  // A bend is a quarter circle of radius 0.5, about 0.785 long. A slope runs 1 across and 1 up.
  piece.end += piece.IsBend() ? QuarterTurn / 2 : slope ? std::numbers::sqrt2 : 1;
  return piece;
}

/// The rails that go on from that side of a cell, from the near to the far end.
std::optional<std::pair<Index, Ends>> NextTo(const Track& track, Index cell, Index end) {
  const Index level = cell + end;
  // The lower cell may hold a slope whose upper exit meets this one. The comparison below includes
  // the height, so rails at the wrong level don't connect.
  for (const Index next : {level, level - Index(0, 1, 0)})
    for (const Ends& ends : track(next))
      for (const Ends& turned : {ends, Ends{ends[1], ends[0]}})
        if (next + turned[0] == level - Index(end.x, 0, end.z)) return std::pair(next, turned);
  return {};
}
}  // namespace

vec3 Way::Piece::At(double place) const {
  const vec3 from = EdgeOf(cell, ends[0]), to = EdgeOf(cell, ends[1]);
  const auto part = float((place - begin) / (end - begin));
  if (!IsBend()) return from + (to - from) * part;
  const vec3 corner = CornerOf(*this);
  const float angle = engine::Clamp01(part) * QuarterTurn;
  // Negative before the piece, positive after it and 0 within. A bend is extended by a straight
  // line, since its angle is clamped.
  const auto beyond = float(std::max(place - end, 0.0) + std::min(place - begin, 0.0));
  const Index out = part > 1 ? ends[1] : ends[0] * -1;
  return corner + (from - corner) * std::cos(angle) + (to - corner) * std::sin(angle) +
         vec3(out.x, 0, out.z) * beyond;
}

double Way::Piece::Nearest(vec3 point) const {
  const vec3 from = EdgeOf(cell, ends[0]), to = EdgeOf(cell, ends[1]);
  float part = 0;
  if (IsBend()) {
    const vec3 corner = CornerOf(*this);
    // The angle is 0 at the near end and a quarter turn at the far end, so halfway round gives
    // 0.5.
    part = std::atan2(dot(point - corner, to - corner), dot(point - corner, from - corner)) /
           QuarterTurn;
  } else {
    part = dot(point - from, to - from) / dot(to - from, to - from);
  }
  return begin + (end - begin) * part;
}

Way Way::Through(const Track& track, vec3 point, vec3 forward) {
  Way way;
  // Ground level is the border between two cells; half a unit higher, rounding gives the upper
  // one.
  const vec3 inside = point - ToGround;
  const Index cell(engine::RoundToInt(inside.x), engine::RoundToInt(inside.y),
                   engine::RoundToInt(inside.z));
  // Below any dot product of unit vectors, so even rails that run against forward are taken.
  float best = -2;
  for (const Index at : {cell, cell - Index(0, 1, 0)}) {  // it may stand high on a slope
    for (const Ends& ends : track(at))
      for (const Ends& turned : {ends, Ends{ends[1], ends[0]}}) {
        const vec3 leads = engine::Normalized(EdgeOf(at, turned[1]) - EdgeOf(at, turned[0]));
        if (const float fits = dot(leads, forward); fits > best) {
          best = fits;
          way.pieces_ = {MakePiece(at, turned, 0)};
        }
      }
    if (!way.Empty()) break;
  }
  return way;
}

vec3 Way::At(double place) const {
  for (const Piece& piece : pieces_)
    if (place <= piece.end) return piece.At(place);
  return Empty() ? vec3(0) : pieces_.back().At(place);
}

std::optional<double> Way::Find(vec3 point) const {
  std::optional<double> found;
  float nearest = 0.4f;
  for (const Piece& piece : pieces_) {
    // Clamping keeps a piece from matching points on its straight extension.
    const double place = std::clamp(piece.Nearest(point), piece.begin, piece.end);
    if (const float away = distance(piece.At(place), point); away < nearest) {
      nearest = away;
      found = place;
    }
  }
  return found;
}

bool Way::Grow(const Track& track, Side side) {
  if (Empty()) return false;
  const Piece last = side == Front ? pieces_.back() : pieces_.front();
  const auto next = NextTo(track, last.cell, last.ends[side]);
  if (!next) return false;
  const auto& [cell, ends] = *next;
  if (side == Front) {
    pieces_.push_back(MakePiece(cell, ends, last.end));
  } else {
    // The near end must come last here, so the exits are swapped. Begun at 0, the piece has its
    // length in end: a bend added before distance 0 spans about -0.785 to 0.
    Piece piece = MakePiece(cell, {ends[1], ends[0]}, 0);
    piece.begin = last.begin - piece.end;
    piece.end = last.begin;
    pieces_.push_front(piece);
  }
  return true;
}

// At least one piece stays. With pieces 0 to 1, 1 to 2 and 2 to 3, Cut(1, 2) leaves the middle
// one.
void Way::Cut(double from, double to) {
  while (pieces_.size() > 1 && pieces_.front().end <= from) pieces_.pop_front();
  while (pieces_.size() > 1 && pieces_.back().begin >= to) pieces_.pop_back();
}

}  // namespace Rails
