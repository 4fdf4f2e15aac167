// Files that the game writes for itself: pictures of worlds, their landscapes, their cities.
//
//   FileWebGL::WriteAllText("/player/notes/first", "hello");     // also creates the folder
//   if (FileWebGL::Exists(path)) show(FileWebGL::ReadAllText(path));
//
// Reading a missing file, like every other failure, throws a FileError.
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
  CreateNew = 1,  // fails if the file exists
  Create,         // creates the file, or empties it
  Open,           // fails unless the file exists
  OpenOrCreate,
  Truncate,  // empties a file that must exist
  Append,    // starts at the end of a file that must exist
};
enum class FileAccess { Read = 1, Write, ReadWrite };

/// An open file, held in memory. Its bytes are stored when the stream is closed or destroyed.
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

  /// Reads up to `count` bytes from the current position.
  std::string Read(std::size_t count = std::string::npos);
  /// Writes at the current position, overwriting bytes and growing the file as needed.
  void Write(std::string_view bytes);

  /// Closes the stream. If it can write, the whole file is stored, even when nothing was written.
  void Close();
  /// Closes all open streams. Called when the game quits.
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
/// Writes the file to the store, creating its folders. It reaches the disk in the background, after
/// this frame.
void WriteAllBytes(const std::string& path, std::string_view bytes);
inline std::string ReadAllText(const std::string& path) { return ReadAllBytes(path); }
inline void WriteAllText(const std::string& path, std::string_view text) {
  WriteAllBytes(path, text);
}
void AppendAllText(const std::string& path, std::string_view text);

void Copy(const std::string& source, const std::string& target, bool overwrite = false);
/// Moves a file, overwriting the target if it exists.
void Move(const std::string& source, const std::string& target);
/// Copies `source` over `target`. Unless `backup` is an empty text, the old target is first moved
/// to that path.
void Replace(const std::string& source, const std::string& target, const std::string& backup);

std::unique_ptr<InnerStream> Open(const std::string& path, FileMode mode,
                                  FileAccess access = FileAccess::ReadWrite);
std::unique_ptr<InnerStream> OpenRead(const std::string& path);
/// Opens or creates a file for writing from its start. The old bytes aren't truncated.
std::unique_ptr<InnerStream> OpenWrite(const std::string& path);

}  // namespace FileWebGL
}  // namespace Harrowfs

namespace Common::Utils::Misc {
/// Loads a PNG or JPEG file of this file system. Logs a message and returns null if the file is
/// missing or isn't a picture.
std::shared_ptr<engine::Texture> LoadPNG(const std::string& filePath);
}  // namespace Common::Utils::Misc
