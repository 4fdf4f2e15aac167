/*
 * Turns a stored world into one text and back. FilesOf gathers the files by their names relative
 * to the world's folder, and Zip encodes them as JSON, gzip and Base64. Unzip undoes these layers
 * in reverse, and checks each file before the first one is written to the store.
 */
#include "worlds/storage/world_package.h"

#include <zlib.h>

#include <algorithm>
#include <map>
#include <stdexcept>

#include "common/core/conversions.h"
#include "common/core/json.h"
#include "engine/store/store.h"
#include "worlds/storage/files_loader.h"
#include "worlds/vfs/directory_webgl.h"
#include "worlds/vfs/file_webgl.h"

namespace {

[[noreturn]] void Refuse(const std::string& reason) {
  throw std::runtime_error("The world's package can't be unpacked: " + reason);
}

std::string Deflate(const std::string& text) {
  z_stream stream{};
  if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, 15 + 16, 9, Z_DEFAULT_STRATEGY) != Z_OK)
    throw std::bad_alloc();
  // deflateBound gives the largest size that the packed text can have, so the single call with
  // Z_FINISH below has room to complete. The string is then cut to the bytes really written.
  std::string packed(deflateBound(&stream, uLong(text.size())), '\0');
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
  stream.avail_in = static_cast<uInt>(text.size());
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = static_cast<uInt>(packed.size());
  deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}

std::string Inflate(std::string_view packed) {
  z_stream stream{};
  // For zlib, 15 stands for the largest window, and adding 16 selects the gzip format.
  if (inflateInit2(&stream, 15 + 16) != Z_OK) Refuse("there is no memory");
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
  stream.avail_in = static_cast<uInt>(packed.size());
  std::string text;
  int state = Z_OK;
  // The size is checked after each piece of 65,536 bytes, so a small package that unpacks to a
  // huge text is stopped at most one piece past MaxBytes. Input that is cut short makes inflate
  // return an error instead of Z_OK, which ends the loop too.
  while (state == Z_OK && text.size() <= WorldPackage::MaxBytes) {
    char piece[1 << 16];
    stream.next_out = reinterpret_cast<Bytef*>(piece);
    stream.avail_out = sizeof piece;
    state = inflate(&stream, Z_NO_FLUSH);
    text.append(piece, sizeof piece - stream.avail_out);
  }
  inflateEnd(&stream);
  if (text.size() > WorldPackage::MaxBytes) Refuse("it is too large");
  // Only Z_STREAM_END shows that the whole stream was read and its checksum matched.
  if (state != Z_STREAM_END) Refuse("it is damaged");
  return text;
}

bool StaysInFolder(std::string_view name) {
  // Refuses an empty name, a name that starts at the root, and one with ".." as a part of its
  // path.
  return !name.empty() && name[0] != '/' && name[0] != '\\' &&
         std::ranges::count(Harrowfs::InnerCore::SplitPath(name), "..") == 0;
}

}  // namespace

WorldPackage::Files WorldPackage::FilesOf(const std::string& folder) {
  using namespace Harrowfs;
  Files bytesOf;
  // The "/" at the end keeps out worlds whose ids merely begin alike: "Worlds/1/" doesn't match
  // "Worlds/10/seed.txt".
  for (const auto& key : engine::Store::Keys(folder + "/"))
    if (key.ends_with("/seed.txt") || key.ends_with(",.region.txt"))
      bytesOf[key.substr(folder.size() + 1)] = engine::Store::GetText(key);
  // For the folder "/p/a" (4 characters) the file is listed as "p/a/start". Cutting 4 characters
  // removes "p/a/" and leaves "start", so `folder` must begin with "/" and not end with one.
  for (const auto& file : DirectoryWebGL::GetFiles(folder, "*", SearchOption::AllDirectories))
    // `file` lacks the leading "/".
    bytesOf[file.substr(folder.size())] = FileWebGL::ReadAllBytes(file);
  return bytesOf;
}

std::string WorldPackage::Zip(const Files& bytesOf) {
  Files files;
  // JSON strings can't hold arbitrary bytes, hence the inner Base64. It adds a third to the size
  // and counts towards MaxBytes, so about 48 MiB of file contents fit into the 64 MiB.
  for (const auto& [name, bytes] : bytesOf) files[name] = ToBase64(bytes);
  return ToBase64(Deflate(Common::Utils::JSONHelper::ToJSON(files)));
}

void WorldPackage::Unzip(std::string_view package, const std::string& folder) {
  using namespace Common::Utils;
  auto packed = FromBase64(package);
  if (!packed) Refuse("it is no Base64");
  auto files = JSONHelper::Parse(Inflate(*packed));
  if (!files.IsObject()) Refuse("it holds no files");
  std::map<std::string, std::string> bytesOf;
  for (const auto& [key, value] : files.GetObject()) {
    std::string name(JSONReader::View(key));
    // This entry isn't a file, so it is neither decoded nor counted.
    if (name == "worldName") continue;
    auto bytes = value.IsString() ? FromBase64(JSONReader::View(value)) : std::nullopt;
    if (!bytes) Refuse("\"" + name + "\" is damaged");
    if (!StaysInFolder(name)) Refuse("\"" + name + "\" leads out of the world's folder");
    if (name.size() > WorldPackage::MaxNameLength) Refuse("it has a file with a very long name");
    bytesOf[name] = std::move(*bytes);
  }
  if (bytesOf.size() > MaxFiles) Refuse("it has too many files");
  // Reached only when all files have passed the checks, so a refused package changes nothing.
  engine::Store::Transaction([&] {
    for (auto& [name, bytes] : bytesOf) FilesLoader::AddFile(folder, name, std::move(bytes));
  });
}
