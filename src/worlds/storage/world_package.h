// A world packed into one text: Base64 of a gzip stream of a JSON object. The object maps the names
// of the world's files to their bytes in Base64.
#pragma once

#include <cstddef>
#include <map>
#include <string>
#include <string_view>

namespace WorldPackage {

/// The largest size, in bytes, that a package may unpack to.
inline constexpr std::size_t MaxBytes = 64 << 20;
/// The most files in a package, and the longest name of one, folders included. Worlds have a few
/// dozen files.
inline constexpr std::size_t MaxFiles = 1000, MaxNameLength = 200;

/// Maps file names, in any form that FilesLoader::AddFile accepts, to their bytes.
using Files = std::map<std::string, std::string>;
/// Collects a stored world's seed, regions and files. The player's progress there isn't included.
Files FilesOf(const std::string& folder);

std::string Zip(const Files& bytesOf);
/// Puts the files into a world's folder. Throws, and leaves everything as it was, if the text is
/// damaged or beyond these limits, or if a file's name leads out of the folder.
void Unzip(std::string_view package, const std::string& folder);

}  // namespace WorldPackage
