/*
 * Finds, reads and caches assets by path. Mount fills the table `files`; FileOf picks from it the
 * first file of a path that has a suitable extension, and List does so for each path below a
 * folder. LoadText and LoadBytes read their file anew on each call, while typed resources are
 * shared through `cache`. Mounting has to come before loading, and a later Mount doesn't replace a
 * resource that is cached already.
 */
#include "engine/core/resources.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <typeindex>

#include "engine/core/log.h"
#include "engine/device.h"

namespace fs = std::filesystem;

namespace engine {

namespace {
/// Maps each resource path to its files, which differ in their extensions or folders. Those that
/// were mounted last come first.
std::map<std::string, std::vector<std::string>, std::less<>> files;
// The type is part of the key, so one path can be cached once for each resource class.
std::map<std::pair<std::type_index, std::string>, std::shared_ptr<Resource>> cache;

constexpr std::string_view TextExtensions = ".txt .json .xml .csv .glsl",
                           DataExtensions = ".bytes .txt .json .xml .png .jpg .ogg .wav";

// The character after the match must end the entry: in ".txt .json", ".js" is found at 5 but
// followed by "o", so it is refused.
bool IsOneOf(std::string_view extension, std::string_view extensions) {
  auto at = extensions.find(extension);
  auto end = at + extension.size();
  return !extension.empty() && at != extensions.npos &&
         (end == extensions.size() || extensions[end] == ' ');
}

// A dot counts only after the last slash: "a.b/heart" has no extension, and "a/heart.png" has
// ".png".
std::string_view ExtensionOf(std::string_view file) {
  auto dot = file.rfind('.'), slash = file.rfind('/');
  return dot == file.npos || (slash != file.npos && dot < slash) ? "" : file.substr(dot);
}

std::optional<std::string> ReadResource(std::string_view path, std::string_view extensions) {
  std::string file = Resources::FileOf(path, extensions);
  if (file.empty()) return std::nullopt;
  return Resources::ReadFile(file);
}
}  // namespace

std::optional<std::string> LoadText(std::string_view path) {
  return ReadResource(path, TextExtensions);
}
std::optional<std::string> LoadBytes(std::string_view path) {
  return ReadResource(path, DataExtensions);
}

void Resources::Mount(const std::string& folder) {
  std::error_code error;
  std::vector<std::string> found;
  for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end;
       entry.increment(error))
    if (entry->is_regular_file(error)) found.push_back(entry->path().string());
  // Files that were found before the error are still mounted below.
  if (error) Log::Error("The folder ", folder, " can't be read: ", error.message());
  // Descending order, because each file is then inserted at the front: "heart.png" and then
  // "heart.ogg" end up as ogg, png, ahead of the files of earlier mounts.
  std::sort(found.rbegin(), found.rend());
  for (const auto& file : found) {
    auto relative = std::string_view(file).substr(folder.size() + (folder.back() != '/'));
    auto path = relative.substr(0, relative.size() - ExtensionOf(relative).size());
    auto& candidates = files[std::string(path)];
    candidates.insert(candidates.begin(), file);
  }
}

void Resources::MountContent() {
  const std::string game = Device::GameFolder(), build = Device::FolderWith("built-content");
  if (game.empty())
    return Log::Error("The folder content/ is missing: it belongs beside the program or above it");
  // The order matters: built-content/ is mounted second, so its files win over those of content/.
  Mount(game + "/content");
  if (!build.empty()) Mount(build + "/built-content");
}

void Resources::UnmountAll() {
  files.clear();
  cache.clear();
}

std::string Resources::FileOf(std::string_view path, std::string_view extensions) {
  auto found = files.find(path);
  if (found == files.end()) return {};
  for (const auto& file : found->second)
    if (IsOneOf(ExtensionOf(file), extensions)) return file;
  return {};
}

std::vector<Resources::Found> Resources::List(std::string_view folder,
                                              std::string_view extensions) {
  // The final slash keeps "ui" from matching "uikit/icon". An empty folder gives an empty prefix,
  // which lists everything.
  std::string start =
      folder.empty() || folder.back() == '/' ? std::string(folder) : std::string(folder) + '/';
  std::vector<Found> all;
  for (auto at = files.lower_bound(start); at != files.end() && at->first.starts_with(start); ++at)
    if (auto file = FileOf(at->first, extensions); !file.empty()) all.push_back({at->first, file});
  return all;
}

std::string Resources::ReadFile(const std::string& file) {
  std::ifstream in(file, std::ios::binary);
  // These iterators bypass the stream's state, so reaching the end isn't an error; the test below
  // catches a failed open, after which the content is empty.
  std::string content((std::istreambuf_iterator<char>(in)), {});
  if (!in) Log::Error("The file ", file, " can't be read");
  return content;
}

std::shared_ptr<Resource> Resources::Cached(const std::type_info& type, std::string_view path) {
  auto found = cache.find({type, std::string(path)});
  return found == cache.end() ? nullptr : found->second;
}

void Resources::AddToCache(const std::type_info& type, std::string_view path,
                           std::shared_ptr<Resource> resource) {
  cache[{type, std::string(path)}] = std::move(resource);
}

// A use count of 1 means that only the cache holds the resource. The rounds end when one erases
// nothing.
bool Resources::ReleaseUnused() {
  bool any = false;
  // A freed resource may have held others, which can be freed in the next round.
  while (std::erase_if(cache, [](const auto& entry) { return entry.second.use_count() == 1; }))
    any = true;
  return any;
}

}  // namespace engine
