/*
 * Offers folder operations on a file system whose tree of names is held in DirSave nodes, while
 * the contents of files lie in the store under ContentKey. Listing walks the tree only. Delete and
 * Move must change both sides, so they do it in one transaction and finish with SaveComputer,
 * which records the changed tree.
 */
#include "worlds/vfs/directory_webgl.h"

#include <algorithm>

#include "engine/store/store.h"
#include "worlds/vfs/inner_core.h"

namespace Harrowfs {

using namespace InnerCore;
namespace Store = engine::Store;

namespace {

void AllFiles(const DirSave& dir, const std::string& path, std::string_view pattern, bool deep,
              std::vector<std::string>& found) {
  // The pattern is tested on file names only, so files are also found in folders whose own names
  // don't match. With an empty `path` the results look like "/sub/a.txt", a form that Move relies
  // on.
  for (const auto& file : dir.files)
    if (IsMatch(file.name, pattern)) found.push_back(path + "/" + file.name);
  if (deep)
    for (const auto& inner : dir.dirs)
      AllFiles(inner, path + "/" + inner.name, pattern, true, found);
}

void AllDirectories(const DirSave& dir, const std::string& path, std::string_view pattern,
                    bool deep, std::vector<std::string>& found) {
  for (const auto& inner : dir.dirs) {
    auto innerPath = path + "/" + inner.name;
    // A folder is listed before those inside it, and one that doesn't match is still searched.
    if (IsMatch(inner.name, pattern)) found.push_back(innerPath);
    if (deep) AllDirectories(inner, innerPath, pattern, true, found);
  }
}

template <class Collect>
std::vector<std::string> List(const std::string& path, std::string_view pattern,
                              SearchOption option, const Collect& collect) {
  std::vector<std::string> found;
  auto names = SplitPath(path);
  // Root folders aren't listed. For them, as for a missing folder, the result is empty rather than
  // an error.
  if (names.size() < 2) return found;
  if (const DirSave* dir = LocateDir(names)) {
    // The path is put together again from its parts, so the results have no leading "/": "/p/a"
    // gives "p/a/start".
    std::string fullPath;
    for (const auto& name : names) fullPath += (fullPath.empty() ? "" : "/") + name;
    collect(*dir, fullPath, pattern, option == SearchOption::AllDirectories, found);
  }
  return found;
}

/// Removes a folder from the tree and returns it.
DirSave Detach(std::vector<std::string> names) {
  // The folder must exist and have a parent, which SplitFolderPath has checked for both callers;
  // the results of the searches below aren't tested.
  auto name = names.back();
  names.pop_back();
  auto& siblings = LocateDir(names)->dirs;
  auto folder = std::ranges::find(siblings, name, &DirSave::name);
  // Moved out before the erase, which shifts the later siblings and invalidates references to
  // them.
  DirSave detached = std::move(*folder);
  siblings.erase(folder);
  return detached;
}

// Merges `source` into `target`. Where both have a file of the same name, the entry in `target`
// stays; Move then stores the moved contents under its key, so the moved file replaces the old
// one.
void CoverDir(DirSave& source, DirSave& target) {
  for (auto& file : source.files)
    if (std::ranges::find(target.files, file.name, &FileSave::name) == target.files.end())
      target.files.push_back(std::move(file));
  for (auto& dir : source.dirs) {
    auto same = std::ranges::find(target.dirs, dir.name, &DirSave::name);
    if (same == target.dirs.end())
      target.dirs.push_back(std::move(dir));
    else
      CoverDir(dir, *same);
  }
}

/// Splits the path of an existing folder. Throws a FileError with the text `failure` if the folder
/// doesn't exist or is a root folder.
std::vector<std::string> SplitFolderPath(const std::string& path, const std::string& failure) {
  auto names = SplitPath(path);
  if (names.size() < 2 || !LocateDir(names)) throw FileError(failure);
  return names;
}

}  // namespace

bool DirectoryWebGL::Exists(const std::string& path) { return LocateDir(SplitPath(path)); }

void DirectoryWebGL::CreateDirectory(const std::string& path) {
  if (Mkdir(SplitPath(path))) SaveComputer();
}

void DirectoryWebGL::Delete(const std::string& path, bool recursive) {
  auto names = SplitFolderPath(path, "文件夹不存在");
  // This reference is valid only until Detach removes the folder from its parent.
  const DirSave& dir = *LocateDir(names);
  if (!recursive && !(dir.dirs.empty() && dir.files.empty())) throw FileError("文件夹不为空");
  Store::Transaction([&] {
    // The files are listed from the tree, so their contents must be deleted before the folder is
    // detached.
    for (const auto& file : GetFiles(path, "*", SearchOption::AllDirectories))
      Store::Delete(ContentKey(file));
    Detach(names);
    SaveComputer();
  });
}

void DirectoryWebGL::Move(const std::string& source, const std::string& target) {
  auto names = SplitFolderPath(source, "文件夹 " + source + " 不存在"),
       newNames = SplitPath(target);
  if (newNames.empty()) throw std::invalid_argument("path");
  Store::Transaction([&] {
    // These paths are relative to the folder, so they can be appended to both `source` and
    // `target`: "/sub/a.txt" moves from "/p/a/sub/a.txt" to "/p/b/sub/a.txt".
    std::vector<std::string> files;
    AllFiles(*LocateDir(names), "", "*", true, files);
    std::vector<std::string> contents;
    for (const auto& file : files) {
      // All contents are read and deleted before any is written. If `target` is the same folder as
      // `source`, deleting later would remove what had just been stored.
      contents.push_back(Store::GetText(ContentKey(source + file)));
      Store::Delete(ContentKey(source + file));
    }
    DirSave moved = Detach(names);
    // Creates the target after the source is detached, so that LocateDir finds a folder to merge
    // into. An existing target keeps its other files.
    Mkdir(newNames);
    CoverDir(moved, *LocateDir(newNames));
    for (std::size_t i = 0; i < files.size(); ++i)
      Store::Set(ContentKey(target + files[i]), std::move(contents[i]));
    SaveComputer();
  });
}

std::vector<std::string> DirectoryWebGL::GetFiles(const std::string& path, std::string_view pattern,
                                                  SearchOption option) {
  return List(path, pattern, option, AllFiles);
}
std::vector<std::string> DirectoryWebGL::GetDirectories(const std::string& path,
                                                        std::string_view pattern,
                                                        SearchOption option) {
  return List(path, pattern, option, AllDirectories);
}

std::string DirectoryWebGL::GetParent(const std::string& path) {
  // "a/b/c" gives "a/b" and "/a" gives an empty string. Without a separator the search returns
  // npos, which is cut to the length, so "a" gives "a" itself.
  return path.substr(0, std::min(path.find_last_of("/\\"), path.size()));
}

}  // namespace Harrowfs
