// The buttons for worlds in the developers' panel.
#include "engine/store/store.h"
#include "framework/devtools/dev_fragment.h"
#include "worlds/screens/worlds_screen.h"
#include "worlds/storage/saved_world_manager.h"

namespace {
using Common::Managers::Manager;

bool HasWorlds() { return Manager::Contains<SavedWorldManager>(); }

/// Enters a new test world, which shows every block type.
const States::DevButton testWorld{10, [] { return "Test World"; },
                                  [] {
                                    auto& worlds = Manager::Get<SavedWorldManager>();
                                    worlds.TryToSelectWorldById(worlds.AddNewUserWorld("test"));
                                    engine::Store::Set("generateTestWorld", 1);
                                    worlds.ResetCurrentWorld(false);
                                  },
                                  HasWorlds};
const States::DevButton switchLevel{110, [] { return "Switch level"; },
                                    [] { States::OpenWorlds(); }, HasWorlds};
}  // namespace
