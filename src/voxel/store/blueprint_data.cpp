#include "voxel/store/blueprint_data.h"

#include "engine/core/log.h"
#include "engine/core/utf.h"

namespace Dunmarl {

namespace {
/// The largest number of cells that a stored blueprint can have. Larger ones are refused, so that
/// damaged data can't make the game allocate too much memory.
constexpr std::uint64_t MaxCells = 1 << 24;
// The largest number of equal values that are stored as one run. This number is written as a UTF-16
// character, and the next larger ones would be surrogates.
constexpr int MaxRun = 0xD7FF;

template <class T>
void WriteRuns(const std::vector<T>& values, std::u16string& out) {
  for (std::size_t i = 0, end; i < values.size(); i = end) {
    for (end = i + 1; end < values.size() && values[end] == values[i] && end - i < MaxRun;) ++end;
    out += static_cast<char16_t>(end - i);
    out += values[i];
  }
}

/// Reads run-length encoded values from the front of `text`. Returns false if it ends too early.
template <class T>
bool ReadRuns(std::u16string_view& text, std::vector<T>& values) {
  for (std::size_t i = 0; i < values.size();) {
    if (text.size() < 2) return false;
    std::size_t count = text[0];
    if (count == 0 && i > 0) count = 0x10000;
    count = std::min(count, values.size() - i);
    std::fill_n(values.begin() + i, count, static_cast<T>(text[1]));
    i += count;
    text.remove_prefix(2);
  }
  return true;
}
}  // namespace

BlueprintData::BlueprintData(int width, int height, int depth)
    : width(width),
      height(height),
      depth(depth),
      voxelsArray(std::size_t(width) * height * depth),
      rotationsArray(voxelsArray.size()) {}

std::shared_ptr<BlueprintData> BlueprintData::FromFile(const std::string& file) {
  return Deserialize(engine::Resources::ReadFile(file));
}

std::shared_ptr<BlueprintData> BlueprintData::Deserialize(std::string_view text) {
  std::u16string units = engine::Utf::To16(text);
  std::u16string_view rest = units;
  if (rest.size() >= 3 && std::uint64_t(rest[0]) * rest[1] * rest[2] <= MaxCells) {
    auto data = std::make_shared<BlueprintData>(rest[0], rest[1], rest[2]);
    rest.remove_prefix(3);
    if (ReadRuns(rest, data->voxelsArray) && ReadRuns(rest, data->rotationsArray)) return data;
  }
  engine::Log::Error("A blueprint can't be read: its text is damaged");
  return nullptr;
}

std::uint16_t BlueprintData::GetVoxel(engine::vec3 localPosition, std::uint8_t* rotation) const {
  const engine::vec3 cell =
      glm::floor(localPosition) + engine::vec3(width / 2, height / 2, depth / 2);
  const bool inside = glm::all(glm::greaterThanEqual(cell, engine::vec3(0))) &&
                      glm::all(glm::lessThan(cell, engine::vec3(width, height, depth)));
  const std::size_t at = inside ? At(int(cell.x), int(cell.y), int(cell.z)) : 0;
  if (rotation) *rotation = inside ? rotationsArray[at] : 0;
  return inside ? voxelsArray[at] : 0;
}

int BlueprintData::GetBlockCount() const {
  return int(std::ranges::count_if(voxelsArray, [](auto id) { return id != 0; }));
}

std::string BlueprintData::Serialize() const {
  std::u16string out;
  for (int size : {width, height, depth}) out += static_cast<char16_t>(size);
  WriteRuns(voxelsArray, out);
  WriteRuns(rotationsArray, out);
  return engine::Utf::To8(out);
}

}  // namespace Dunmarl
