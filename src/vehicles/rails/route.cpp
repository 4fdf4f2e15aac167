#include "vehicles/rails/route.h"

#include <numbers>

namespace Rails {

using engine::vec3;

namespace {
constexpr vec3 ToGround{0, -0.5f, 0};
constexpr float QuarterTurn = std::numbers::pi_v<float> / 2;

/// Returns the point on the ground where the rails leave a cell through the exit `end`.
vec3 EdgeOf(Index cell, Index end) {
  return cell.ToVector3() + vec3(end.x * 0.5f, end.y, end.z * 0.5f) + ToGround;
}
/// Returns the centre of the quarter circle that a bend describes.
vec3 CornerOf(const Route::Piece& bend) {
  return EdgeOf(bend.cell, bend.ends[0]) + EdgeOf(bend.cell, bend.ends[1]) -
         (bend.cell.ToVector3() + ToGround);
}

Route::Piece MakePiece(Index cell, const Ends& ends, double begin) {
  Route::Piece piece{cell, ends, begin, begin};
  const bool slope = ends[0].y != ends[1].y;
  piece.end += piece.IsBend() ? QuarterTurn / 2 : slope ? std::numbers::sqrt2 : 1;
  return piece;
}

/// Finds the rails that continue the track at the exit `end` of a cell. Their exits are ordered so
/// that the first one touches that cell.
std::optional<std::pair<Index, Ends>> NextTo(const Track& track, Index cell, Index end) {
  const Index level = cell + end;
  for (const Index next : {level, level - Index(0, 1, 0)})
    for (const Ends& ends : track(next))
      for (const Ends& turned : {ends, Ends{ends[1], ends[0]}})
        if (next + turned[0] == level - Index(end.x, 0, end.z)) return std::pair(next, turned);
  return {};
}
}  // namespace

vec3 Route::Piece::At(double distance) const {
  const vec3 from = EdgeOf(cell, ends[0]), to = EdgeOf(cell, ends[1]);
  const auto fraction = float((distance - begin) / (end - begin));
  if (!IsBend()) return from + (to - from) * fraction;
  const vec3 corner = CornerOf(*this);
  const float angle = engine::Clamp01(fraction) * QuarterTurn;
  const auto beyond = float(std::max(distance - end, 0.0) + std::min(distance - begin, 0.0));
  const Index out = fraction > 1 ? ends[1] : ends[0] * -1;
  return corner + (from - corner) * std::cos(angle) + (to - corner) * std::sin(angle) +
         vec3(out.x, 0, out.z) * beyond;
}

double Route::Piece::Nearest(vec3 point) const {
  const vec3 from = EdgeOf(cell, ends[0]), to = EdgeOf(cell, ends[1]);
  float fraction = 0;
  if (IsBend()) {
    const vec3 corner = CornerOf(*this);
    fraction = std::atan2(dot(point - corner, to - corner), dot(point - corner, from - corner)) /
               QuarterTurn;
  } else {
    fraction = dot(point - from, to - from) / dot(to - from, to - from);
  }
  return begin + (end - begin) * fraction;
}

Route Route::Through(const Track& track, vec3 point, vec3 forward) {
  Route route;
  const vec3 middle = point - ToGround;  // the middle of the cell above the ground
  const Index cell(engine::RoundToInt(middle.x), engine::RoundToInt(middle.y),
                   engine::RoundToInt(middle.z));
  float best = -2;
  for (const Index at :
       {cell,
        cell - Index(0, 1, 0)}) {  // on the upper half of a slope, the rails are one cell lower
    for (const Ends& ends : track(at))
      for (const Ends& turned : {ends, Ends{ends[1], ends[0]}}) {
        const vec3 direction = engine::Normalized(EdgeOf(at, turned[1]) - EdgeOf(at, turned[0]));
        if (const float match = dot(direction, forward); match > best) {
          best = match;
          route.pieces_ = {MakePiece(at, turned, 0)};
        }
      }
    if (!route.Empty()) break;
  }
  return route;
}

vec3 Route::At(double distance) const {
  for (const Piece& piece : pieces_)
    if (distance <= piece.end) return piece.At(distance);
  return Empty() ? vec3(0) : pieces_.back().At(distance);
}

std::optional<double> Route::Find(vec3 point) const {
  std::optional<double> found;
  float nearest = 0.4f;  // a point farther from the rails isn't on them
  for (const Piece& piece : pieces_) {
    const double distance = std::clamp(piece.Nearest(point), piece.begin, piece.end);
    if (const float offset = glm::distance(piece.At(distance), point); offset < nearest) {
      nearest = offset;
      found = distance;
    }
  }
  return found;
}

bool Route::Grow(const Track& track, Side side) {
  if (Empty()) return false;
  const Piece last = side == Front ? pieces_.back() : pieces_.front();
  const auto next = NextTo(track, last.cell, last.ends[side]);
  if (!next) return false;
  const auto& [cell, ends] = *next;
  if (side == Front) {
    pieces_.push_back(MakePiece(cell, ends, last.end));
  } else {
    Piece piece = MakePiece(cell, {ends[1], ends[0]}, 0);
    piece.begin = last.begin - piece.end;
    piece.end = last.begin;
    pieces_.push_front(piece);
  }
  return true;
}

void Route::Cut(double from, double to) {
  while (pieces_.size() > 1 && pieces_.front().end <= from) pieces_.pop_front();
  while (pieces_.size() > 1 && pieces_.back().begin >= to) pieces_.pop_back();
}

}  // namespace Rails
