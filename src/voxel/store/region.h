// Regions: chunk texts that are stored together, those of 10 x 10 x 10 chunks.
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
  static Index Of(Index chunk);
  /// The chunk's place among its region's slots.
  static int SlotOf(Index chunk);

  /// As it is stored: the slots with the character U+FFFF between them, in Base64.
  std::string ToText() const;
  /// None if the text is no Base64. Slots that it lacks are empty, and what it has too many is left
  /// out.
  static std::optional<Region> FromText(std::string_view text);
};

}  // namespace Dunmarl
