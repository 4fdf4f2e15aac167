// The coordinates of cells and chunks, and the directions between them.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/describe.h"
#include "engine/core/math.h"

namespace Dunmarl {

/// Up is +y, right +x, forward +z. The first six are the faces of a cell.
enum class Direction {
  up,
  down,
  right,
  left,
  forward,
  back,
  forwardright,
  forwardleft,
  backright,
  backleft
};
/// The faces of a cell. Each has the number of the Direction that it faces.
enum class Facing { up, down, right, left, forward, back };
DESCRIBE_ENUM(Facing, up, down, right, left, forward, back)

inline constexpr std::array Faces{Direction::up,   Direction::down,    Direction::right,
                                  Direction::left, Direction::forward, Direction::back};
constexpr Direction Opposite(Direction face) { return static_cast<Direction>(int(face) ^ 1); }

/// Integer coordinates of a cell in its chunk, a cell in the world, a chunk or a region.
struct Index {
  int x = 0, y = 0, z = 0;
  DESCRIBE(Index, void, x, y, z)

  constexpr Index() = default;
  constexpr Index(int x, int y, int z) : x(x), y(y), z(z) {}
  /// Truncates each coordinate towards zero.
  explicit Index(engine::vec3 v) : x(int(v.x)), y(int(v.y)), z(int(v.z)) {}

  constexpr auto operator<=>(const Index&) const = default;
  constexpr Index operator+(Index o) const { return {x + o.x, y + o.y, z + o.z}; }
  constexpr Index operator-(Index o) const { return {x - o.x, y - o.y, z - o.z}; }
  constexpr Index operator*(int n) const { return {x * n, y * n, z * n}; }

  engine::vec3 ToVector3() const { return {float(x), float(y), float(z)}; }
  /// Returns a text such as "-3,0,12". Stored worlds name their chunks and regions this way.
  std::string ToString() const;
  /// Parses the form of ToString. Logs an error and returns none if the text doesn't begin with
  /// three numbers separated by commas.
  static std::optional<Index> FromString(std::string_view text);
  /// A hash that stored records use as a key, so its formula must never change.
  std::int32_t GetHashCode() const;
  /// Returns the index one step further in that direction.
  Index GetAdjacentIndex(Direction direction) const;
};

}  // namespace Dunmarl

/// A fast hash for containers in memory. It is never stored.
template <>
struct std::hash<Dunmarl::Index> {
  std::size_t operator()(Dunmarl::Index i) const {
    auto mix = (std::uint64_t(std::uint32_t(i.x)) << 32 | std::uint32_t(i.z)) ^
               std::uint64_t(std::uint32_t(i.y)) * 0x9E3779B97F4A7C15;
    return mix * 0xD6E8FEB86659FD93 >> 16;
  }
};
