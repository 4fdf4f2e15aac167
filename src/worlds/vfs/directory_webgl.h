// Folders of the game's own files (file_webgl.h).
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Harrowfs {

enum class SearchOption { TopDirectoryOnly, AllDirectories };

namespace DirectoryWebGL {

bool Exists(const std::string& path);
/// Creates the folder and any missing parent folders.
void CreateDirectory(const std::string& path);
/// Deletes a folder. One that isn't empty needs `recursive`, which deletes its contents too. The
/// root folders can't be deleted.
void Delete(const std::string& path, bool recursive = false);
/// Moves a folder with its contents. If the target exists, the two are merged, and files of the
/// same name are overwritten.
void Move(const std::string& source, const std::string& target);

/// Lists the folder's files whose names match `pattern`, as full paths without a leading separator.
/// The default pattern matches only names that contain a full stop. A missing folder or a root
/// folder gives an empty list.
std::vector<std::string> GetFiles(const std::string& path, std::string_view pattern = "*.*",
                                  SearchOption option = SearchOption::TopDirectoryOnly);
std::vector<std::string> GetDirectories(const std::string& path, std::string_view pattern = "*.*",
                                        SearchOption option = SearchOption::TopDirectoryOnly);

/// The path without its last name.
std::string GetParent(const std::string& path);

}  // namespace DirectoryWebGL
}  // namespace Harrowfs
