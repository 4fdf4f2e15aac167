// The machine the game runs on, and what the game is called there.
#pragma once

#include <string>

namespace engine::Device {

/// Names the game, before anything else is asked. The name is that of its data folder, too.
void SetApplication(std::string name, std::string version);
const std::string& ApplicationName();
const std::string& ApplicationVersion();

/// Where content/ lies: beside the program or above it. Empty if it is missing.
std::string GameFolder();

/// Where the game keeps its files: $XDG_DATA_HOME/<name>, usually ~/.local/share/<name>.
std::string DataFolder();
/// Another folder in its place, for tests and tools; an empty one ends that.
void SetDataFolder(std::string folder);

/// 32 hexadecimal digits, drawn once and kept in the store.
std::string UniqueId();

/// That the player has chosen for the desktop: such as "en" or "zh". English if there is none.
std::string Language();

/// Shows a page in the player's browser. False, after a message, if that isn't possible, or for an
/// address that doesn't begin with http:// or https://.
bool OpenLink(const std::string& url);

std::string SystemName();  // such as "Debian GNU/Linux 12 (bookworm)"
std::string ModelName();   // of the computer, or its processor's kind
std::string HostName();
int MemoryMegabytes();

}  // namespace engine::Device
