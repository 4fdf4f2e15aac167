/*
 * Keeps the game's files in two places: names in the folder tree of InnerCore, and bytes as Base64
 * text in the store, under a key that ContentKey derives from the path. Writing first adds the
 * name to the tree through CreateFile and then stores the bytes, while reading looks for the name
 * first. Open loads the whole file into an InnerStream, whose changes stay in memory until Close
 * passes them to WriteAllBytes. A shared set lists the open streams, so that ReleaseAllStream can
 * close those that remain.
 */
#include "worlds/vfs/file_webgl.h"

#include <algorithm>
#include <set>

#include "common/core/conversions.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/graphics/texture.h"
#include "engine/store/store.h"

namespace Harrowfs {

using namespace InnerCore;
namespace Store = engine::Store;

namespace {

/// Looks up a file in the tree. The entry converts to false if the file or its folder doesn't
/// exist.
struct Entry {
  // A path needs at least a root folder and a name, so "/player" alone leaves `dir` null and finds
  // nothing. `dir` and `file` point into the tree and hold only until its folders or files change.
  explicit Entry(const std::string& path) {
    if (path.empty()) throw std::invalid_argument("path");
    auto names = SplitPath(path);
    if (names.size() < 2) return;
    name = names.back();
    names.pop_back();
    dir = LocateDir(names);
    if (dir) file = std::ranges::find(dir->files, name, &FileSave::name);
  }
  explicit operator bool() const { return dir && file != dir->files.end(); }

  std::string name;
  DirSave* dir = nullptr;
  std::vector<FileSave>::iterator file;
};

/// Adds a file to the tree, unless it exists, and creates its folders.
void CreateFile(const std::string& path) {
  if (Entry(path)) return;
  auto folders = SplitPath(path);
  // The first name must be an existing root: "/player/a/b" passes and creates "a", but "/other/b"
  // throws instead of adding a third root.
  if (folders.size() < 2 || !LocateDir(std::span(folders).first(1)))
    throw FileError("路径的文件夹不存在");
  folders.pop_back();
  Mkdir(folders);
  // Looked up again, since Mkdir may just have created the folder. The push_back then makes
  // `entry.file` invalid, so only `dir` and `name` are used.
  Entry entry(path);
  entry.dir->files.push_back({entry.name});
  SaveComputer();
}

void Remove(const Entry& entry) {
  entry.dir->files.erase(entry.file);
  SaveComputer();
}

// The streams that aren't closed yet. The set doesn't own them: the constructor adds a stream and
// Close takes it out.
std::set<InnerStream*> innerStreams;

}  // namespace

// Files

bool FileWebGL::Exists(const std::string& path) {
  // Needs both the name and the bytes. A new file that Open has put into the tree doesn't count
  // until its stream stores the bytes.
  return Entry(path) && Store::Has(ContentKey(path));
}

void FileWebGL::Delete(const std::string& path) {
  Entry entry(path);
  if (!entry) throw FileError("文件不存在");
  Store::Transaction([&] {
    Remove(entry);
    Store::Delete(ContentKey(path));
  });
}

std::string FileWebGL::ReadAllBytes(const std::string& path) {
  if (!Entry(path)) throw FileError("文件不存在");
  auto key = ContentKey(path);
  auto bytes = FromBase64(Store::GetText(key));
  // An empty file is stored as an empty text, which decodes to no bytes, so Has is what tells it
  // from lost content.
  if (!bytes || !Store::Has(key)) throw FileError("文件损坏");
  return std::move(*bytes);
}

void FileWebGL::WriteAllBytes(const std::string& path, std::string_view bytes) {
  Store::Transaction([&] {
    CreateFile(path);
    Store::Set(ContentKey(path), ToBase64(bytes));
    Store::WriteSoon();
  });
}

void FileWebGL::AppendAllText(const std::string& path, std::string_view text) {
  WriteAllText(path, ReadAllText(path).append(text));
}

void FileWebGL::Copy(const std::string& source, const std::string& target, bool overwrite) {
  if (!Entry(source)) throw FileError("文件" + source);
  if (!overwrite && Entry(target)) throw FileError("文件已存在");
  Store::Transaction([&] {
    CreateFile(target);
    // Copies the Base64 text as it is, without decoding it.
    Store::Set(ContentKey(target), Store::GetText(ContentKey(source)));
  });
}

void FileWebGL::Move(const std::string& source, const std::string& target) {
  Copy(source, target, true);
  // Compares keys, not texts, because "/player/a" and "player//a" are the same file, which would
  // otherwise be deleted after being copied onto itself.
  if (ContentKey(source) != ContentKey(target)) Delete(source);
}

void FileWebGL::Replace(const std::string& source, const std::string& target,
                        const std::string& backup) {
  if (!backup.empty()) Move(target, backup);
  Copy(source, target, true);
}

std::unique_ptr<InnerStream> FileWebGL::Open(const std::string& path, FileMode mode,
                                             FileAccess access) {
  const bool exists = Exists(path);
  if (mode == FileMode::CreateNew && exists) throw FileError("文件已存在");
  if (mode == FileMode::Open || mode == FileMode::Truncate || mode == FileMode::Append) {
    if (!exists) throw FileError("文件不存在");
  } else {
    CreateFile(path);
  }
  bool keep = mode == FileMode::Open || mode == FileMode::OpenOrCreate || mode == FileMode::Append;
  // Create and Truncate start with an empty buffer, but the old bytes stay in the store until the
  // stream closes.
  std::string bytes = keep && exists ? ReadAllBytes(path) : "";
  std::size_t position = mode == FileMode::Append ? bytes.size() : 0;
  return std::make_unique<InnerStream>(path, std::move(bytes), position, access);
}

std::unique_ptr<InnerStream> FileWebGL::OpenRead(const std::string& path) {
  return Open(path, FileMode::Open, FileAccess::Read);
}
std::unique_ptr<InnerStream> FileWebGL::OpenWrite(const std::string& path) {
  return Open(path, FileMode::OpenOrCreate, FileAccess::Write);
}

// Streams

InnerStream::InnerStream(std::string path, std::string bytes, std::size_t position,
                         FileAccess access)
    : path_(std::move(path)), bytes_(std::move(bytes)), position_(position), access_(access) {
  innerStreams.insert(this);
}

InnerStream::~InnerStream() {
  // Close throws if storing fails, and an exception that left a destructor would end the program.
  engine::Guarded([&] { Close(); });
}

void InnerStream::CheckOpen() const {
  if (disposed_) throw FileError("流已关闭");
}

void InnerStream::SetLength(std::size_t length) {
  CheckOpen();
  bytes_.resize(length);
}

void InnerStream::Seek(std::size_t position) {
  CheckOpen();
  position_ = position;
}

std::string InnerStream::Read(std::size_t count) {
  CheckOpen();
  if (!CanRead()) throw FileError("流不可读");
  // Seek may set a position past the end, where substr would throw, so the start is capped and the
  // result is empty.
  auto read = bytes_.substr(std::min(position_, bytes_.size()), count);
  position_ += read.size();
  return read;
}

void InnerStream::Write(std::string_view bytes) {
  CheckOpen();
  if (!CanWrite()) throw FileError("流不可写");
  // Grows the buffer before replacing. With 3 bytes, position 5 and 2 new bytes it becomes 7 long,
  // and the gap at 3 and 4 is filled with zeros.
  bytes_.resize(std::max(bytes_.size(), position_ + bytes.size()));
  bytes_.replace(position_, bytes.size(), bytes);
  position_ += bytes.size();
}

void InnerStream::Close() {
  if (disposed_) return;
  // Asked before `disposed_` is set, because CanWrite is false for a closed stream. Setting the
  // flag before storing means that a failed Close isn't tried again by the destructor.
  const bool stores = CanWrite();
  disposed_ = true;
  innerStreams.erase(this);
  try {
    if (stores) FileWebGL::WriteAllBytes(path_, bytes_);
  } catch (const std::exception& error) {
    throw FileError("保存" + path_ + " 失败: " + error.what());
  }
}

void InnerStream::ReleaseAllStream() {
  // Loops over a copy, since each Close erases its stream from the set.
  for (InnerStream* stream : std::set(innerStreams)) engine::Guarded([&] { stream->Close(); });
}

}  // namespace Harrowfs

std::shared_ptr<engine::Texture> Common::Utils::Misc::LoadPNG(const std::string& filePath) {
  if (Harrowfs::FileWebGL::Exists(filePath))
    return engine::Texture::FromBytes(Harrowfs::FileWebGL::ReadAllBytes(filePath));
  engine::Log::Warning("File don't exist : ", filePath);
  return nullptr;
}
