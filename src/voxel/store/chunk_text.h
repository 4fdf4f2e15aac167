// The cells of a chunk as a text, which worlds are stored with.
//
// Runs of equal cells, as pairs of characters: how many, and their block id. The same for the
// rotations follows; a text that ends before them means rotations of 0. A chunk whose layer z = 0
// is stone and the rest air has the characters 256, 5, 3840, 0 and 4096, 0.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace Dunmarl {

/// The first number that no stored text may hold: some from here on are no characters.
inline constexpr std::uint16_t FirstForbiddenId = 55296;

/// Cells with a forbidden id are written as empty ones. Never an empty text.
std::string CompressData(std::span<const std::uint16_t> ids,
                         std::span<const std::uint8_t> rotations);

/// Fills the cells, whatever the text holds: what it lacks, and what can't be, is empty.
void DecompressData(std::string_view text, std::span<std::uint16_t> ids,
                    std::span<std::uint8_t> rotations);

}  // namespace Dunmarl
