/*
 * Answers questions about a Linux machine from the environment, /proc, /sys, /etc/os-release and
 * uname. The game's name, version and data folder override live in variables shared by the
 * functions here, and DataFolder builds its result from them at each call, so a path taken before
 * SetApplication has the default name in it. The installation's id is kept in the store instead.
 */
#include "engine/device.h"

#include <SDL2/SDL_error.h>
#include <SDL2/SDL_misc.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <random>

#include "engine/core/log.h"
#include "engine/store/store.h"

namespace engine::Device {

namespace {
std::string name = "game", version = "1.0", dataFolder;

// Skips leading white space, blank lines included. A file that can't be opened gives an empty
// text, which ModelName takes as its cue to fall back.
std::string FirstLine(const char* file) {
  std::string line;
  std::getline(std::ifstream(file) >> std::ws, line);
  return line;
}

utsname System() {
  // Zeroed first, so the fields are empty texts if uname fails.
  utsname system{};
  uname(&system);
  return system;
}
}  // namespace

void SetApplication(std::string newName, std::string newVersion) {
  name = std::move(newName);
  version = std::move(newVersion);
}
const std::string& ApplicationName() { return name; }
const std::string& ApplicationVersion() { return version; }

std::string FolderWith(std::string_view name) {
  namespace fs = std::filesystem;
  std::error_code ignored;
  // Starts at the program file itself and climbs: for /opt/game/bin/run it tries
  // /opt/game/bin/run/content, then /opt/game/bin/content, then /opt/game/content.
  for (fs::path at = fs::read_symlink("/proc/self/exe", ignored);; at = at.parent_path()) {
    if (fs::is_directory(at / name, ignored)) return at.string();
    // The root is its own parent, which ends the loop once the root has been tried too.
    if (at == at.parent_path()) return {};
  }
}
std::string GameFolder() { return FolderWith("content"); }

std::string DataFolder() {
  // The override is used as it stands, without the game's name appended.
  if (!dataFolder.empty()) return dataFolder;
  const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
  if (data && *data == '/')
    return std::string(data) + "/" + name;  // XDG_DATA_HOME must be an absolute path
  return std::string(home ? home : "") + "/.local/share/" + name;
}
void SetDataFolder(std::string folder) { dataFolder = std::move(folder); }

std::string UniqueId() {
  constexpr auto key = "device.id";
  if (!Store::Has(key)) {
    std::random_device random;
    std::string id;
    for (int i = 0; i < 32; ++i) id += "0123456789abcdef"[random() % 16];
    Store::Set(key, id);
  }
  return Store::GetText(key);
}

std::string Language() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* locale = std::getenv(name); locale && *locale) {
      std::string language = locale;  // such as "zh_CN.UTF-8", or "C" where nothing was chosen
      // "zh_CN.UTF-8" is cut to "zh". Without a separator the search gives npos, and the minimum
      // keeps the whole text.
      language.resize(std::min(language.find_first_of("_.@"), language.size()));
      return language.size() == 1 || language == "POSIX" ? "en" : language;
    }
  return "en";
}

bool OpenLink(const std::string& url) {
  bool page = url.starts_with("https://") || url.starts_with("http://");
  if (page && SDL_OpenURL(url.c_str()) == 0) return true;
  // SDL's error is added only if SDL was asked; otherwise it could stem from an earlier, unrelated
  // call.
  Log::Error("The link ", url, " can't be opened", page ? ": " : "", page ? SDL_GetError() : "");
  return false;
}

std::string SystemName() {
  std::ifstream release("/etc/os-release");
  constexpr std::string_view start = "PRETTY_NAME=\"";
  for (std::string line; std::getline(release, line);)
    if (line.starts_with(start) && line.ends_with('"'))
      return line.substr(start.size(), line.size() - start.size() - 1);
  // Reached if the file is missing or has no PRETTY_NAME in double quotes.
  return System().sysname;
}

std::string ModelName() {
  std::string model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
  return model.empty() ? System().machine : model;
}

std::string HostName() { return System().nodename; }

int MemoryMegabytes() {
  // Dividing the page size first keeps the product small: 4194304 pages of 4 KB give 16384.
  return static_cast<int>(sysconf(_SC_PHYS_PAGES) * (sysconf(_SC_PAGESIZE) / 1024) / 1024);
}

}  // namespace engine::Device
