// The machine the game runs on, and what the game is called there.
#pragma once

#include <string>
#include <string_view>

namespace engine::Device {

/// Sets the game's version and its name, which also names its data folder. Call it before
/// DataFolder.
void SetApplication(std::string name, std::string version);
const std::string& ApplicationName();
const std::string& ApplicationVersion();

/// The program's folder, or the nearest one above it, that holds a folder of this name. Empty if
/// there is none.
std::string FolderWith(std::string_view name);
/// The folder that holds content/.
std::string GameFolder();

/// Where the game keeps its files: $XDG_DATA_HOME/<name>, usually ~/.local/share/<name>.
std::string DataFolder();
/// Overrides DataFolder, for tests and tools. An empty text removes the override.
void SetDataFolder(std::string folder);

/// An id for this installation: 32 hexadecimal digits, drawn once and kept in the store.
std::string UniqueId();

/// The desktop's language, such as "en" or "zh". It is "en" if none is set.
std::string Language();

/// Opens a page in the player's browser. Logs the reason and returns false if that fails, or if the
/// address doesn't begin with http:// or https://.
bool OpenLink(const std::string& url);

std::string SystemName();  // the operating system, such as "Debian GNU/Linux 12 (bookworm)"
std::string ModelName();   // the computer's model, or else its processor type
std::string HostName();
int MemoryMegabytes();

}  // namespace engine::Device
