// The tree of names behind the game's own files (file_webgl.h). It lives in the store: no path ever
// leads to a real file, so names may be whatever a player types.
#pragma once

#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/describe.h"

namespace Harrowfs {

/// A file or folder isn't what a call needs it to be.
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
  mutable bool IsEmpty = true;  // only in the stored text
  DESCRIBE(DirSave, void, name, dirs, files, IsEmpty)
  void OnBeforeSerialize() const { IsEmpty = dirs.empty() && files.empty(); }
};
/// All there is. Files can't stand beside the topmost folders.
struct ComputerSave {
  std::vector<DirSave> dirs;
  DESCRIBE(ComputerSave, void, dirs)
  /// A line for each name, indented.
  std::string ToString() const;
};

/// Topmost folders that always exist, for what the player makes and for what comes with the game.
/// They stay the same when the game's data moves to another folder or machine.
inline const std::string PersistentDataPath = "/player", DataPath = "/game";

namespace InnerCore {

/// The store's key of the tree.
inline constexpr const char* Key = "files.tree";

/// Read when it is first asked for.
ComputerSave& Computer();
void SaveComputer();

/// The names in a path; separators are / and \, and superfluous ones don't matter.
std::vector<std::string> SplitPath(std::string_view path);
/// None unless every name is there.
DirSave* LocateDir(std::span<const std::string> names);
/// Makes the folders that are missing. Says whether there were any.
bool Mkdir(std::span<const std::string> names);

/// The store's key of a file's bytes.
std::string ContentKey(std::string_view path);
/// The same for the exact text of a path.
std::string ReformatKey(std::string_view path);
/// In the pattern, * stands for any characters and ? for one.
bool IsMatch(std::string_view name, std::string_view pattern);

}  // namespace InnerCore
}  // namespace Harrowfs
