// Files that the game writes for itself: pictures of worlds, their landscapes, their cities.
//
//   FileWebGL::WriteAllText("/player/notes/first", "hello");     // makes the folder, too
//   if (FileWebGL::Exists(path)) show(FileWebGL::ReadAllText(path));
//
// What is read but isn't there, and all other trouble, throws a FileError.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "worlds/vfs/inner_core.h"

namespace engine {
class Texture;
}

namespace Harrowfs {

enum class FileMode {
  CreateNew = 1,  // fails if there is one
  Create,         // begins with an empty file
  Open,           // fails unless there is one
  OpenOrCreate,
  Truncate,  // empties one that is there
  Append,    // goes on at its end
};
enum class FileAccess { Read = 1, Write, ReadWrite };

/// A file's bytes in memory. They are stored when the stream is closed, which its end does too.
class InnerStream {
 public:
  InnerStream(std::string path, std::string bytes, std::size_t position, FileAccess access);
  InnerStream(const InnerStream&) = delete;
  ~InnerStream();

  bool CanRead() const { return !disposed_ && access_ != FileAccess::Write; }
  bool CanWrite() const { return !disposed_ && access_ != FileAccess::Read; }
  bool Disposed() const { return disposed_; }
  std::size_t Length() const { return bytes_.size(); }
  void SetLength(std::size_t length);
  std::size_t Position() const { return position_; }
  void Seek(std::size_t position);

  /// From the present position on; all that is left if there is less.
  std::string Read(std::size_t count = std::string::npos);
  /// Over what is there, and on beyond its end.
  void Write(std::string_view bytes);

  /// Stores the whole file if the stream can write, even when nothing was written.
  void Close();
  /// Closes all that are open: the game ends.
  static void ReleaseAllStream();

 private:
  void CheckOpen() const;

  std::string path_, bytes_;
  std::size_t position_;
  FileAccess access_;
  bool disposed_ = false;
};

namespace FileWebGL {

bool Exists(const std::string& path);
void Delete(const std::string& path);

std::string ReadAllBytes(const std::string& path);
/// On disk when the call returns.
void WriteAllBytes(const std::string& path, std::string_view bytes);
inline std::string ReadAllText(const std::string& path) { return ReadAllBytes(path); }
inline void WriteAllText(const std::string& path, std::string_view text) {
  WriteAllBytes(path, text);
}
void AppendAllText(const std::string& path, std::string_view text);

void Copy(const std::string& source, const std::string& target, bool overwrite = false);
/// Takes the place of a file that is there.
void Move(const std::string& source, const std::string& target);
/// Copies the source over the target, which is kept as `backup` if that isn't empty.
void Replace(const std::string& source, const std::string& target, const std::string& backup);

std::unique_ptr<InnerStream> Open(const std::string& path, FileMode mode,
                                  FileAccess access = FileAccess::ReadWrite);
std::unique_ptr<InnerStream> OpenRead(const std::string& path);
/// At the start of the old bytes, if there are any.
std::unique_ptr<InnerStream> OpenWrite(const std::string& path);

}  // namespace FileWebGL
}  // namespace Harrowfs

namespace Common::Utils::Misc {
/// A PNG or JPEG picture from those files. None, with a message, if there is no such file or it is
/// no picture.
std::shared_ptr<engine::Texture> LoadPNG(const std::string& filePath);
}  // namespace Common::Utils::Misc
