// A region is a cube of 10 x 10 x 10 chunks that are stored under one key.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "voxel/core/index.h"

namespace Dunmarl {

/// The stored chunks of a region.
class Region {
 public:
  static constexpr int Side = 10, SlotCount = Side * Side * Side;

  /// The chunks' texts (see chunk_text.h); empty for one that was never stored.
  std::vector<std::string> slots = std::vector<std::string>(SlotCount);

  /// The region that a chunk belongs to.
  static Index GetParentRegion(Index chunk);
  /// Returns the chunk's index in its region's `slots`.
  static int GetChunkRegionIndex(Index chunk);

  /// Returns the stored form: the slots joined by the character U+FFFF, in Base64.
  std::string ToText() const;
  /// Parses the form of ToText; none if the text isn't Base64. Missing slots are empty, and extra
  /// ones are ignored.
  static std::optional<Region> FromText(std::string_view text);
};

}  // namespace Dunmarl
