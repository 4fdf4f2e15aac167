// Assets: the files in content/, named by their path without extension.
//
//   auto picture = Load<Texture>("widgets/heart");      // null if there is no such file
//   auto text = LoadText("cn");
//
// A resource stays in memory while a pointer to it is held, and then until the next ReleaseUnused.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/values.h"

namespace engine {

/// Base of all resources. A class says which files it reads, and how:
///
///   class Sound : public Resource {
///    public:
///     static constexpr std::string_view Extensions = ".ogg .wav";
///     static std::shared_ptr<Sound> FromFile(const std::string& file);   // null if unreadable
///   };
struct Resource {
  using ResourceTag = void;
  virtual ~Resource() = default;
  std::string path;
};

/// A resource that is one described record in a text file: its fields are read by the same rules
/// as a component's. The loaded record is shared, and may be changed for the run.
struct DataRecord : Resource {
  static constexpr std::string_view Extensions = ".xml";
};

template <class T>
std::shared_ptr<T> Load(std::string_view path);
/// Loads all resources of a folder and its subfolders, in the order of their paths.
template <class T>
std::vector<std::shared_ptr<T>> LoadAll(std::string_view folder);

/// The unchanged contents of a text resource (.txt, .json, .xml, .csv or .glsl), by its path
/// without extension; nullopt if there is no such file.
std::optional<std::string> LoadText(std::string_view path);
std::optional<std::string> LoadBytes(std::string_view path);

namespace Resources {
/// Adds a folder to those that resources are loaded from. Its files hide those of the same path in
/// folders that were mounted earlier.
void Mount(const std::string& folder);
/// Mounts the game's own content/, which is beside the program or above it, and built-content/,
/// where the build puts what it makes. (An installed game has all of it in content/.)
void MountContent();
/// Forgets all mounted folders and all cached resources. Tests call it between two cases.
void UnmountAll();
/// A resource path and the full name of its file. List returns those below a folder.
struct Found {
  std::string path, file;
};
std::vector<Found> List(std::string_view folder, std::string_view extensions);
/// The full name of the file that has this resource path and one of the `extensions`, such as ".png
/// .jpg"; empty if there is none.
std::string FileOf(std::string_view path, std::string_view extensions);
/// Frees the cached resources that nobody holds, and returns whether there were any. Prototypes of
/// templates, and what they hold, are freed at the end of the frame.
bool ReleaseUnused();

/// Returns the resource from the cache, or null.
std::shared_ptr<Resource> Cached(const std::type_info& type, std::string_view path);
void AddToCache(const std::type_info& type, std::string_view path,
                std::shared_ptr<Resource> resource);
std::string ReadFile(const std::string& file);
}  // namespace Resources

template <class T>
std::shared_ptr<T> ReadDataRecord(const std::string& file) {
  auto record = std::make_shared<T>();
  std::string source = Resources::ReadFile(file);
  ReadContext context(file, source);
  pugi::xml_document document;
  pugi::xml_node node = context.Parse(document);
  if (!node) return nullptr;
  ReadRecord(node, *record, context);
  return record;
}

template <class T>
std::shared_ptr<T> Load(std::string_view path) {
  if (auto cached = Resources::Cached(typeid(T), path)) return std::static_pointer_cast<T>(cached);
  std::string file = Resources::FileOf(path, T::Extensions);
  std::shared_ptr<T> loaded;
  if (file.empty()) {
    if constexpr (requires { T::FromFolder(path); }) loaded = T::FromFolder(path);
  } else if constexpr (std::is_base_of_v<DataRecord, T>) {
    loaded = ReadDataRecord<T>(file);
  } else {
    loaded = T::FromFile(file);
  }
  if (!loaded) return nullptr;
  loaded->path = path;
  Resources::AddToCache(typeid(T), path, loaded);
  return loaded;
}

template <class T>
std::vector<std::shared_ptr<T>> LoadAll(std::string_view folder) {
  std::vector<std::shared_ptr<T>> all;
  for (const auto& found : Resources::List(folder, T::Extensions))
    if (auto resource = Load<T>(found.path)) all.push_back(std::move(resource));
  return all;
}

template <ResourceClass T>
bool Value<std::shared_ptr<T>>::Read(std::string_view text, std::shared_ptr<T>& out,
                                     ReadContext& from) {
  out = text.empty() ? nullptr : Load<T>(text);
  if (!out && !text.empty()) from.Problem("no resource \"" + std::string(text) + "\"");
  return true;
}

}  // namespace engine
