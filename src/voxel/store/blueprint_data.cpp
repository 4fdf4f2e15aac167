#include "voxel/store/blueprint_data.h"

#include "engine/core/log.h"
#include "engine/core/utf.h"

namespace Dunmarl {

namespace {
/// No text makes the game ask for more memory than this many cells need.
constexpr std::uint64_t MostCells = 1 << 24;
constexpr int LongestRun = 0xD7FF;  // the numbers behind it are halves of characters

template <class T>
void WriteRuns(const std::vector<T>& values, std::u16string& out) {
  for (std::size_t i = 0, end; i < values.size(); i = end) {
    for (end = i + 1; end < values.size() && values[end] == values[i] && end - i < LongestRun;)
      ++end;
    out += static_cast<char16_t>(end - i);
    out += values[i];
  }
}

/// False if the text ends too early.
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
  if (rest.size() >= 3 && std::uint64_t(rest[0]) * rest[1] * rest[2] <= MostCells) {
    auto data = std::make_shared<BlueprintData>(rest[0], rest[1], rest[2]);
    rest.remove_prefix(3);
    if (ReadRuns(rest, data->voxelsArray) && ReadRuns(rest, data->rotationsArray)) return data;
  }
  engine::Log::Error("A blueprint can't be read: its text is damaged");
  return nullptr;
}

std::string BlueprintData::Serialize() const {
  std::u16string out;
  for (int size : {width, height, depth}) out += static_cast<char16_t>(size);
  WriteRuns(voxelsArray, out);
  WriteRuns(rotationsArray, out);
  return engine::Utf::To8(out);
}

}  // namespace Dunmarl
