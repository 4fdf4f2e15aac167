// Regions: chunk texts that are stored together, those of 10 x 10 x 10 chunks.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "voxel/core/index.h"

namespace Dunmarl {

/// The stored chunks of a region. An empty text is a chunk that was never stored.
class Region {
 public:
  static constexpr int Side = 10, SlotCount = Side * Side * Side;

  std::array<std::u16string, SlotCount> slots;

  /// The region that a chunk belongs to.
  static Index Of(Index chunk);
  /// The chunk's place among its region's slots.
  static int SlotOf(Index chunk);

  /// As it is stored: the slots with U+FFFF between them, in UTF-8, in Base64.
  std::string ToText() const;
  /// None if the text is no Base64. Missing slots are empty.
  static std::optional<Region> FromText(std::string_view text);
};

}  // namespace Dunmarl
