// The test-script commands for worlds, which they refer to by name.
#include <fstream>

#include "engine/store/store.h"
#include "engine/walkthrough/command.h"
#include "ports/player_port.h"
#include "voxel/terrain/landscape.h"
#include "worlds/storage/saved_world_manager.h"
#include "worlds/storage/world_package.h"
#include "worlds/storage/world_player_prefs.h"
#include "worlds/vfs/file_webgl.h"

namespace {
using engine::Words;

SavedWorldManager& Worlds() { return Common::Managers::Manager::Get<SavedWorldManager>(); }

// If several worlds share the name, the first one in the list is meant.
std::string IdOf(const std::string& name) {
  for (const auto& world : Worlds().worlds())
    if (world->name == name) return world->uniqueId;
  throw std::runtime_error("there is no world \"" + name + "\"");
}

void SavePicture(const std::string& file) {
  auto world = Worlds().GetLoadedWorld();
  if (!world) throw std::runtime_error("there is no world");
  // The thumbnail is taken first, so that the image file read below shows the current view. That
  // file is in the virtual file system, while the copy goes to a real path.
  Worlds().TakeThumbnail();
  std::ofstream(file, std::ios::binary) << Harrowfs::FileWebGL::ReadAllBytes(world->GetImagePath());
}

/// Writes the loaded world into a package for the shop. Its spawn point is the player's current
/// position and yaw.
void Pack(const std::string& file) {
  auto world = Worlds().GetLoadedWorld();
  // Saving comes before FilesOf, so that the package is built from the world's current state and
  // not from its last save.
  if (!world || !Worlds().SaveWorldAndData()) throw std::runtime_error("no world could be saved");
  auto files = WorldPackage::FilesOf(world->GetPath());
  const engine::Object* body = Dunmarl::PlayerPort::get().Body();
  if (!body) throw std::runtime_error("there is no player");
  const engine::vec3 start = body->Position();
  // The entry holds x, y, z and yaw separated by spaces, such as "8 20 -3 90".
  files["start"] = engine::Join(start.x, " ", start.y, " ", start.z, " ", body->Angles().y);
  std::ofstream(file) << WorldPackage::Zip(files);
}

// Each entry has a name, a help text and a function whose result is the command's answer. Failures
// are reported by throwing.
const engine::Command commands[] = {
    {"record", "KEY: the value stored under the key, in the loaded world or else in the game",
     [](const Words& words) -> std::string {
       namespace Store = engine::Store;
       const std::string& key = words[0];
       // The world's own value wins over a value of the game under the same key.
       const std::string text = WorldPlayerPrefs::get().GetString(key, Store::GetText(key));
       // Empty text under an existing key is taken to be a number. An unknown key gives an empty
       // answer.
       if (!text.empty() || !Store::Has(key)) return text;
       // The integer is the fallback for the float, so one expression covers both kinds of number.
       return engine::Join(Store::GetFloat(key, static_cast<float>(Store::GetInt(key))));
     }},
    {"worlds", "the names of all worlds, the last chosen first",
     [](const Words&) {
       std::string names;
       for (const auto& world : Worlds().GetAllWorlds())
         names += (names.empty() ? "" : ", ") + world->name;
       return names;
     }},
    {"landscapes", "the keys of the landscapes that a new world can have",
     [](const Words&) {
       std::string keys;
       for (const auto& land : Dunmarl::Landscape::All())
         keys += (keys.empty() ? "" : ", ") + land.key;
       return keys;
     }},
    {"world",
     "the loaded world; or: new NAME [LANDSCAPE], enter NAME, leave NAME (unsaved), save, delete "
     "NAME, picture FILE.png (as in the list), pack FILE.txt (as a package for the shop)",
     [](const Words& words) -> std::string {
       std::string action = words.Or(0, "");
       // Without an action the command only reports and changes nothing.
       if (action.empty()) {
         auto loaded = Worlds().GetLoadedWorld();
         return loaded ? loaded->name : "none";
       }
       // Both "enter" and "leave" switch to the world NAME. They differ in the flag: "leave" drops
       // the unsaved changes of the world that was loaded until then. A "new" world without a
       // landscape passes an empty key.
       if (action == "new")
         Worlds().AddNewUserWorld(words[1], words.Or(2, ""));
       else if (action == "enter")
         Worlds().ChangeWorld(IdOf(words[1]), true);
       else if (action == "leave")
         Worlds().ChangeWorld(IdOf(words[1]), false);
       else if (action == "save")
         return Worlds().SaveWorldAndData() ? "" : "not saved";
       else if (action == "delete")
         Worlds().DeleteWorld(IdOf(words[1]));
       else if (action == "picture")
         SavePicture(words[1]);
       else if (action == "pack")
         Pack(words[1]);
       else
         throw std::runtime_error("a world can't " + action);
       return "";
     }},
};
}  // namespace
