/*
 * Turns the path lists of DirectoryWebGL into path objects, and gives the copying calls of
 * FileWebGL an object for the target as their result.
 */
#include "worlds/vfs/info_webgl.h"

namespace Harrowfs {

std::vector<FileInfoWebGL> DirectoryInfoWebGL::GetFiles(std::string_view pattern,
                                                        SearchOption option) const {
  const auto paths = DirectoryWebGL::GetFiles(FullPath, pattern, option);
  // The range constructor builds each element in place from its path, so the explicit constructor
  // of FileInfoWebGL is allowed here.
  return std::vector<FileInfoWebGL>(paths.begin(), paths.end());
}

std::vector<DirectoryInfoWebGL> DirectoryInfoWebGL::GetDirectories(std::string_view pattern,
                                                                   SearchOption option) const {
  const auto paths = DirectoryWebGL::GetDirectories(FullPath, pattern, option);
  return std::vector<DirectoryInfoWebGL>(paths.begin(), paths.end());
}

FileInfoWebGL FileInfoWebGL::CopyTo(const std::string& target, bool overwrite) const {
  // Checked before Copy looks for the source, so an empty target is reported first.
  if (target.empty()) throw std::invalid_argument("Argument_EmptyFileName");
  FileWebGL::Copy(FullPath, target, overwrite);
  return FileInfoWebGL(target);
}

FileInfoWebGL FileInfoWebGL::Replace(const std::string& target, const std::string& backup) const {
  FileWebGL::Replace(FullPath, target, backup);
  return FileInfoWebGL(target);
}

}  // namespace Harrowfs
