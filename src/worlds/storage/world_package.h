// Worlds that travel as one text: Base64 of a gzip stream of a JSON object, whose members are files
// of the world's folder, with their bytes in Base64.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace WorldPackage {

/// What a package may unpack to, in bytes.
inline constexpr std::size_t MostBytes = 64 << 20;

/// Puts the files into a world's folder. Throws, and leaves everything as it was, if the text is
/// damaged or too large, or if a file's name leads out of the folder.
void Unzip(std::string_view package, const std::string& folder);

}  // namespace WorldPackage
