/*
 * Maps chunks to regions and slots, and converts a region to and from its text.
 */
#include "voxel/store/region.h"

#include "common/core/conversions.h"

namespace Dunmarl {

namespace {
// The character U+FFFF, which separates the chunks in the text of a region.
constexpr std::string_view Separator = "\xEF\xBF\xBF";
}  // namespace

Index Region::GetParentRegion(Index chunk) {
  // Rounds down, where plain division rounds towards zero: -1 and -10 give -1, and -11 gives -2.
  auto region = [](int v) { return v >= 0 ? v / Side : (v - (Side - 1)) / Side; };
  return {region(chunk.x), region(chunk.y), region(chunk.z)};
}

int Region::GetChunkRegionIndex(Index chunk) {
  // Mirrors negative numbers, so -1 gives 0 and -10 gives 9.
  auto fromZero = [](std::int64_t v) { return v >= 0 ? v : -v - 1; };
  return int((fromZero(chunk.x) + Side * fromZero(chunk.y) + Side * Side * fromZero(chunk.z)) %
             SlotCount);
}

std::string Region::ToText() const {
  std::string joined;
  for (const auto& slot : slots) {
    if (&slot != &slots[0]) joined += Separator;
    joined += slot;
  }
  return ToBase64(joined);
}

std::optional<Region> Region::FromText(std::string_view text) {
  auto bytes = FromBase64(text);
  if (!bytes) return std::nullopt;
  Region region;
  std::string_view rest = *bytes;
  for (auto& slot : region.slots) {
    slot = rest.substr(0, rest.find(Separator));
    // No separator was left, so this was the last slot in the text.
    if (slot.size() == rest.size()) break;
    rest.remove_prefix(slot.size() + Separator.size());
  }
  return region;
}

}  // namespace Dunmarl
