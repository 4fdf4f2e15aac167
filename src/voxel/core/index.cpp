/*
 * Converts an Index to text and back, hashes it and finds its neighbours.
 */
#include "voxel/core/index.h"

#include <charconv>

#include "common/core/conversions.h"
#include "engine/core/log.h"

namespace Dunmarl {

std::string Index::ToString() const { return engine::Join(x, ",", y, ",", z); }

std::optional<Index> Index::FromString(std::string_view text) {
  // Cuts one number off the front of `text`. After the last number no comma is left, so both
  // minimums stop at the end of the text.
  auto next = [&]() -> std::optional<int> {
    auto comma = std::min(text.find(','), text.size());
    auto number = ToNumber<int>(text.substr(0, comma));
    text.remove_prefix(std::min(comma + 1, text.size()));
    return number;
  };
  // The calls run from left to right, so the order matters. Text after a third comma is ignored:
  // "1,2,3,4" gives (1, 2, 3).
  auto x = next(), y = next(), z = next();
  if (x && y && z) return Index(*x, *y, *z);
  engine::Log::Error(
      "Dunmarl: Index.FromString: Invalid format. String must be in \"x,y,z\" format.");
  return std::nullopt;
}

// Hashes "1 2 3", with spaces, and not the "1,2,3" of ToString.
std::int32_t Index::GetHashCode() const { return StableHash(engine::Join(x, " ", y, " ", z)); }

Index Index::GetAdjacentIndex(Direction direction) const {
  // Rows follow the order of Direction: backright is 8, so it gives {1, 0, -1}.
  static constexpr std::array<Index, 10> steps{{{0, 1, 0},
                                                {0, -1, 0},
                                                {1, 0, 0},
                                                {-1, 0, 0},
                                                {0, 0, 1},
                                                {0, 0, -1},
                                                {1, 0, 1},
                                                {-1, 0, 1},
                                                {1, 0, -1},
                                                {-1, 0, -1}}};
  return *this + steps.at(static_cast<std::size_t>(direction));
}

}  // namespace Dunmarl
