#include "voxel/store/region.h"

#include "common/core/conversions.h"
#include "engine/core/utf.h"

namespace Dunmarl {

namespace {
constexpr char16_t Separator = 0xFFFF;
}

Index Region::Of(Index chunk) {
  auto region = [](int v) { return v >= 0 ? v / Side : (v - (Side - 1)) / Side; };
  return {region(chunk.x), region(chunk.y), region(chunk.z)};
}

int Region::SlotOf(Index chunk) {
  auto fromZero = [](std::int64_t v) { return v >= 0 ? v : -v - 1; };
  return int((fromZero(chunk.x) + Side * fromZero(chunk.y) + Side * Side * fromZero(chunk.z)) %
             SlotCount);
}

std::string Region::ToText() const {
  std::u16string joined;
  for (const auto& slot : slots) {
    if (&slot != slots.data()) joined += Separator;
    joined += slot;
  }
  return ToBase64(engine::Utf::To8(joined));
}

std::optional<Region> Region::FromText(std::string_view text) {
  auto bytes = FromBase64(text);
  if (!bytes) return std::nullopt;
  std::u16string joined = engine::Utf::To16(*bytes);
  Region region;
  std::size_t start = 0;
  for (auto& slot : region.slots) {
    std::size_t end = std::min(joined.find(Separator, start), joined.size());
    slot = joined.substr(start, end - start);
    if (end == joined.size()) break;
    start = end + 1;
  }
  return region;
}

}  // namespace Dunmarl
