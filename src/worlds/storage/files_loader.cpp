/*
 * Keeps the parts of a world under names that begin with its folder: the seed and the regions as
 * texts in the Store, the cities as a file in the virtual file system. AddFile sorts a file by its
 * name into the place where the matching Load method looks for it. DeleteWorld relies on the
 * shared prefix to find what belongs to the world.
 */
#include "worlds/storage/files_loader.h"

#include "common/core/conversions.h"
#include "engine/core/log.h"
#include "engine/store/store.h"
#include "worlds/vfs/directory_webgl.h"
#include "worlds/vfs/file_webgl.h"

using namespace Harrowfs;
namespace Store = engine::Store;

namespace {
constexpr std::string_view RegionEnding = ",.region";

std::string SeedKey(const std::string& folder) { return folder + "/seed.txt"; }
// Region "2,3" in folder "w" has the key "w/2,3,.region.txt".
std::string RegionKey(const std::string& folder, std::string_view region) {
  return engine::Join(folder, "/", region, RegionEnding, ".txt");
}
std::string CitiesFile(const std::string& folder) { return folder + "/cities.dat"; }
}  // namespace

void FilesLoader::CreateFolder(const std::string& folder) {
  DirectoryWebGL::CreateDirectory(folder);
}

std::optional<int> FilesLoader::LoadSeed(const std::string& folder) {
  return ToNumber<int>(Store::GetText(SeedKey(folder)));
}
void FilesLoader::SaveSeed(const std::string& folder, int seed) {
  Store::Set(SeedKey(folder), std::to_string(seed));
}

std::optional<std::string> FilesLoader::LoadRegion(const std::string& folder,
                                                   const std::string& region) {
  auto key = RegionKey(folder, region);
  // Asking Has first tells a region stored as empty text from one that was never stored.
  return Store::Has(key) ? std::optional(Store::GetText(key)) : std::nullopt;
}
void FilesLoader::SaveRegions(const std::string& folder,
                              std::map<std::string, std::string> regions) {
  // Regions missing from the map keep their stored text.
  for (auto& [region, text] : regions) Store::Set(RegionKey(folder, region), std::move(text));
}

std::optional<std::string> FilesLoader::LoadCities(const std::string& folder) {
  if (!FileWebGL::Exists(CitiesFile(folder))) return std::nullopt;
  return FileWebGL::ReadAllText(CitiesFile(folder));
}
void FilesLoader::SaveCities(const std::string& folder, const std::string& cities) {
  // The folder may not exist yet, since seeds and regions go into the Store and don't need one.
  CreateFolder(folder);
  FileWebGL::WriteAllText(CitiesFile(folder), cities);
}

void FilesLoader::AddFile(const std::string& folder, std::string_view name, std::string bytes) {
  std::string_view stem = name;
  // The ending is optional for the names recognized below; any other file keeps its full name.
  if (stem.ends_with(".txt")) stem.remove_suffix(4);
  if (stem == "seed") {
    Store::Set(SeedKey(folder), std::move(bytes));
  } else if (stem == "worldprefs") {
    Store::Set(SettingsKey(folder), std::move(bytes));
  } else if (stem.ends_with(RegionEnding)) {
    // Regions are stored in Base64. Only a file that isn't encoded yet contains the separator
    // U+FFFF.
    const bool plain = bytes.find("\xEF\xBF\xBF") != bytes.npos;
    // RegionKey adds the ending again, so "2,3,.region" must be cut to "2,3" here.
    stem.remove_suffix(RegionEnding.size());
    Store::Set(RegionKey(folder, stem), plain ? ToBase64(bytes) : std::move(bytes));
  } else {
    FileWebGL::WriteAllBytes(engine::Join(folder, "/", name), bytes);
  }
}

void FilesLoader::DeleteWorld(const std::string& folder, const std::string& id) {
  Store::Transaction([&] {
    // The slash keeps the deletion of "World1" from reaching the keys of "World10".
    Store::DeleteAll(folder + "/");
    Store::DeleteAll("oneTimeSpawn." + folder + ".");
    // These keys end with the id instead of starting with the folder, so every key is checked. For
    // id "7", "score.7" and "score.7_max" go, but "score.17" stays because of the dot.
    for (const auto& key : Store::Keys(""))
      if (key.ends_with("." + id) || key.ends_with("." + id + "_max")) Store::Delete(key);
    if (DirectoryWebGL::Exists(folder)) DirectoryWebGL::Delete(folder, true);
  });
}
