#include "worlds/storage/world_package.h"

#include <zlib.h>

#include <algorithm>
#include <map>
#include <stdexcept>

#include "common/core/conversions.h"
#include "common/core/json.h"
#include "engine/store/store.h"
#include "worlds/storage/files_loader.h"
#include "worlds/vfs/inner_core.h"

namespace {

[[noreturn]] void Refuse(const std::string& why) {
  throw std::runtime_error("The world's package can't be unpacked: " + why);
}

std::string Inflate(std::string_view packed) {
  z_stream stream{};
  if (inflateInit2(&stream, 15 + 16) != Z_OK) Refuse("there is no memory");  // 16: gzip
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
  stream.avail_in = static_cast<uInt>(packed.size());
  std::string text;
  int state = Z_OK;
  while (state == Z_OK && text.size() <= WorldPackage::MostBytes) {
    char piece[1 << 16];
    stream.next_out = reinterpret_cast<Bytef*>(piece);
    stream.avail_out = sizeof piece;
    state = inflate(&stream, Z_NO_FLUSH);
    text.append(piece, sizeof piece - stream.avail_out);
  }
  inflateEnd(&stream);
  if (text.size() > WorldPackage::MostBytes) Refuse("it is too large");
  if (state != Z_STREAM_END) Refuse("it is damaged");
  return text;
}

bool StaysInFolder(std::string_view name) {
  return !name.empty() && name[0] != '/' && name[0] != '\\' &&
         std::ranges::count(Harrowfs::InnerCore::SplitPath(name), "..") == 0;
}

}  // namespace

void WorldPackage::Unzip(std::string_view package, const std::string& folder) {
  using namespace Common::Utils;
  auto packed = FromBase64(package);
  if (!packed) Refuse("it is no Base64");
  auto files = JSONHelper::Parse(Inflate(*packed));
  if (!files.IsObject()) Refuse("it holds no files");
  std::map<std::string, std::string> bytesOf;
  for (const auto& [key, value] : files.GetObject()) {
    std::string name(JSONReader::View(key));
    if (name == "worldName") continue;
    auto bytes = value.IsString() ? FromBase64(JSONReader::View(value)) : std::nullopt;
    if (!bytes) Refuse("\"" + name + "\" is damaged");
    if (!StaysInFolder(name)) Refuse("\"" + name + "\" leads out of the world's folder");
    bytesOf[name] = std::move(*bytes);
  }
  engine::Store::Together([&] {
    for (auto& [name, bytes] : bytesOf) FilesLoader::AddFile(folder, name, std::move(bytes));
  });
}
