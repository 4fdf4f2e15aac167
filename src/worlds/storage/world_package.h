// Worlds that travel as one text: Base64 of a gzip stream of a JSON object, whose members are files
// of the world's folder, with their bytes in Base64.
#pragma once

#include <cstddef>
#include <map>
#include <string>
#include <string_view>

namespace WorldPackage {

/// What a package may unpack to, in bytes.
inline constexpr std::size_t MostBytes = 64 << 20;

/// Files by their names, which may be any that FilesLoader::AddFile knows.
using Files = std::map<std::string, std::string>;
/// Of a stored world, for a copy of it. What somebody did there as a player isn't among them.
Files FilesOf(const std::string& folder);

std::string Zip(const Files& bytesOf);
/// Puts the files into a world's folder. Throws, and leaves everything as it was, if the text is
/// damaged or too large, or if a file's name leads out of the folder.
void Unzip(std::string_view package, const std::string& folder);

}  // namespace WorldPackage
