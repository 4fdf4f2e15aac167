// The text format in which a chunk's cells are stored.
//
// The block ids are run-length encoded as pairs of characters: count and id. The rotations follow
// in the same way; if the text ends before them, they are 0. A chunk whose layer z = 0 is stone and
// the rest air has the characters 256, 5, 3840, 0 and 4096, 0.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace Dunmarl {

/// Block ids from here on can't be stored: this is where the UTF-16 surrogates begin.
inline constexpr std::uint16_t FirstForbiddenId = 55296;

/// Encodes a chunk's cells; the text is never empty. A cell with a forbidden id is written as
/// empty.
std::string CompressData(std::span<const std::uint16_t> ids,
                         std::span<const std::uint8_t> rotations);

/// Decodes a text into the cells. It never fails: cells that are missing or invalid become empty.
void DecompressData(std::string_view text, std::span<std::uint16_t> ids,
                    std::span<std::uint8_t> rotations);

}  // namespace Dunmarl
