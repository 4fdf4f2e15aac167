/*
 * Writes the ids and then the rotations as runs of two characters, a count and a value, and reads
 * them back. Nothing marks where the rotations begin: the reader gets there when the ids' counts
 * add up to the size of its span, so its spans must be as long as the writer's.
 */
#include "voxel/store/chunk_text.h"

#include <algorithm>

#include "engine/core/utf.h"

namespace Dunmarl {

namespace {

template <class Cell>
void WriteRuns(std::span<const Cell> cells, std::string& text) {
  // Cells 5, 5, 0 become the characters 2, 5, 1, 0.
  for (std::size_t start = 0, end; start < cells.size(); start = end) {
    Cell value = cells[start];
    for (end = start + 1; end < cells.size() && cells[end] == value;) ++end;
    engine::Utf::Append(text, static_cast<char32_t>(end - start));
    engine::Utf::Append(text, value < FirstForbiddenId ? value : 0);
  }
}

/// Decodes runs into `cells`. Returns false if the text ends early, or if the last run is too long.
template <class Cell>
bool ReadRuns(std::string_view text, std::size_t& at, std::span<Cell> cells) {
  std::size_t cell = 0;
  while (cell < cells.size() && at < text.size()) {
    std::size_t count = engine::Utf::Next(text, at);
    char32_t value = at < text.size() ? engine::Utf::Next(text, at) : 0;
    std::size_t room = cells.size() - cell;
    // A count beyond the remaining cells is cut, so that it can't write past the span.
    std::fill_n(&cells[cell], std::min(count, room),
                static_cast<Cell>(value < FirstForbiddenId ? value : 0));
    if (count > room) return false;
    cell += count;
  }
  std::fill(cells.begin() + cell, cells.end(), Cell(0));
  return cell == cells.size();
}

}  // namespace

std::string CompressData(std::span<const std::uint16_t> ids,
                         std::span<const std::uint8_t> rotations) {
  std::string text;
  WriteRuns(ids, text);
  WriteRuns(rotations, text);
  return text;
}

void DecompressData(std::string_view text, std::span<std::uint16_t> ids,
                    std::span<std::uint8_t> rotations) {
  std::size_t at = 0;
  // After faulty ids the start of the rotations is unknown, so they are all read as 0.
  if (!ReadRuns(text, at, ids)) at = text.size();
  ReadRuns(text, at, rotations);
}

}  // namespace Dunmarl
