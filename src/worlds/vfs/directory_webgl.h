// Folders of the game's own files (file_webgl.h).
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Harrowfs {

enum class SearchOption { TopDirectoryOnly, AllDirectories };

namespace DirectoryWebGL {

bool Exists(const std::string& path);
/// With all folders on the way to it.
void CreateDirectory(const std::string& path);
/// One that isn't empty needs `recursive`, which deletes the files in it as well. The topmost
/// folders stay.
void Delete(const std::string& path, bool recursive = false);
/// With all that is in it. What the target holds already stays, unless it has the same name.
void Move(const std::string& source, const std::string& target);

/// Full paths, without a separator in front. The usual pattern finds names with a full stop only.
std::vector<std::string> GetFiles(const std::string& path, std::string_view pattern = "*.*",
                                  SearchOption option = SearchOption::TopDirectoryOnly);
std::vector<std::string> GetDirectories(const std::string& path, std::string_view pattern = "*.*",
                                        SearchOption option = SearchOption::TopDirectoryOnly);

/// The path without its last name.
std::string GetParent(const std::string& path);

}  // namespace DirectoryWebGL
}  // namespace Harrowfs
