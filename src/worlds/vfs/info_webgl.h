// A path as an object: the operations of FileWebGL and DirectoryWebGL, bound to one path. The
// object holds only the path, which need not exist, and doesn't follow a move.
#pragma once

#include "worlds/vfs/directory_webgl.h"
#include "worlds/vfs/file_webgl.h"

namespace Harrowfs {

class InfoWebGL {
 public:
  explicit InfoWebGL(std::string path) : FullPath(std::move(path)) {}
  virtual ~InfoWebGL() = default;

  std::string FullPath;

  /// The last name in the path.
  std::string Name() const { return FullPath.substr(FullPath.find_last_of("/\\") + 1); }
  virtual bool Exists() const = 0;
  virtual void Delete() const = 0;
};

class FileInfoWebGL;

class DirectoryInfoWebGL : public InfoWebGL {
 public:
  using InfoWebGL::InfoWebGL;

  bool Exists() const override { return DirectoryWebGL::Exists(FullPath); }
  void Delete() const override { Delete(false); }
  void Delete(bool recursive) const { DirectoryWebGL::Delete(FullPath, recursive); }
  void Create() const { DirectoryWebGL::CreateDirectory(FullPath); }
  void MoveTo(const std::string& target) const { DirectoryWebGL::Move(FullPath, target); }

  DirectoryInfoWebGL Parent() const {
    return DirectoryInfoWebGL(DirectoryWebGL::GetParent(FullPath));
  }
  std::vector<FileInfoWebGL> GetFiles(std::string_view pattern = "*.*",
                                      SearchOption option = SearchOption::TopDirectoryOnly) const;
  std::vector<DirectoryInfoWebGL> GetDirectories(
      std::string_view pattern = "*.*", SearchOption option = SearchOption::TopDirectoryOnly) const;
};

class FileInfoWebGL : public InfoWebGL {
 public:
  using InfoWebGL::InfoWebGL;

  bool Exists() const override { return FileWebGL::Exists(FullPath); }
  void Delete() const override { FileWebGL::Delete(FullPath); }
  /// The file's size in bytes.
  std::size_t Length() const { return FileWebGL::ReadAllBytes(FullPath).size(); }
  DirectoryInfoWebGL Directory() const {
    return DirectoryInfoWebGL(DirectoryWebGL::GetParent(FullPath));
  }

  std::unique_ptr<InnerStream> Open(FileMode mode,
                                    FileAccess access = FileAccess::ReadWrite) const {
    return FileWebGL::Open(FullPath, mode, access);
  }
  std::unique_ptr<InnerStream> OpenRead() const { return FileWebGL::OpenRead(FullPath); }
  std::unique_ptr<InnerStream> OpenWrite() const { return FileWebGL::OpenWrite(FullPath); }

  void MoveTo(const std::string& target) const { FileWebGL::Move(FullPath, target); }
  /// Copies the file to `target`, and returns the copy. Throws if the target exists, unless
  /// `overwrite` is set.
  FileInfoWebGL CopyTo(const std::string& target, bool overwrite = false) const;
  /// Copies this file over the target, as FileWebGL::Replace does, and returns the target.
  FileInfoWebGL Replace(const std::string& target, const std::string& backup) const;
};

}  // namespace Harrowfs
