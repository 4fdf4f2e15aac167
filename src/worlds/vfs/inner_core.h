// The directory tree of the game's virtual file system (file_webgl.h). It lives in the store and no
// path leads to a real file, so names may be whatever a player types.
#pragma once

#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/describe.h"

namespace Harrowfs {

/// Thrown when a file or folder is missing, damaged or in the way.
struct FileError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct FileSave {
  std::string name;
  DESCRIBE(FileSave, void, name)
};
struct DirSave {
  std::string name;
  std::vector<DirSave> dirs;
  std::vector<FileSave> files;
  mutable bool IsEmpty = true;  // whether the folder has no contents; serialised, but never read
  DESCRIBE(DirSave, void, name, dirs, files, IsEmpty)
  void OnBeforeSerialize() const { IsEmpty = dirs.empty() && files.empty(); }
};
/// The root of the virtual file system's folder tree. It holds only folders.
struct ComputerSave {
  std::vector<DirSave> dirs;
  DESCRIBE(ComputerSave, void, dirs)
  /// Returns the virtual file tree as indented text, one line for each name.
  std::string ToString() const;
};

/// The two root folders, for the player's data and for what comes with the game. They are virtual,
/// so they don't change when the saved game moves to another machine.
inline const std::string PersistentDataPath = "/player", DataPath = "/game";

namespace InnerCore {

/// The key under which the store keeps the virtual file tree.
inline constexpr const char* Key = "files.tree";

/// Returns the virtual file tree, which is read from the store at the first call.
ComputerSave& Computer();
void SaveComputer();

/// Splits a path into its names. Both slash and backslash separate, and repeated separators are
/// ignored.
std::vector<std::string> SplitPath(std::string_view path);
/// Returns the folder at this path, or null if it doesn't exist.
DirSave* LocateDir(std::span<const std::string> names);
/// Creates the missing folders of a path. Returns whether it created any.
bool Mkdir(std::span<const std::string> names);

/// Returns the store's key of a file's bytes, after normalising the path.
std::string ContentKey(std::string_view path);
/// Hashes the exact text of a path into a key of the store.
std::string ReformatKey(std::string_view path);
/// Whether a name matches a pattern, in which * stands for any characters and ? for one.
bool IsMatch(std::string_view name, std::string_view pattern);

}  // namespace InnerCore
}  // namespace Harrowfs
