/*
 * Stores where the player stands as text, under a key made from the world's id, and puts the
 * player back there when play starts. Saving goes by the loaded world, restoring by the chosen
 * one.
 */
#include "worlds/storage/player_position.h"

#include "engine/store/store.h"
#include "engine/walkthrough/command.h"
#include "worlds/storage/saved_world_manager.h"

using Common::Managers::Manager;
namespace Store = engine::Store;

REGISTER_COMPONENT(PlayerPosition)

namespace {
// The id comes last, after a dot, so FilesLoader::DeleteWorld removes this entry along with the
// others that end in ".<id>".
std::string Key(const std::string& worldId) { return "player.position." + worldId; }

const engine::Command go("go", "X Y Z: puts the player there", [](const engine::Words& words) {
  engine::Object* player = engine::FindTagged("Player");
  if (!player) throw std::runtime_error("there is no player");
  player->SetPosition(words.Point(0));
  return "";
});
}  // namespace

void PlayerPosition::Forget(const std::string& worldId) { Store::Delete(Key(worldId)); }

void PlayerPosition::OnCreated() {
  using Common::Managers::GameCallbacksManager;
  if (Manager::Contains<GameCallbacksManager>())
    Manager::Get<GameCallbacksManager>().RegisterListener(*this);
}

void PlayerPosition::OnGameplayStarted() {
  engine::vec3 position;
  auto key = Key(Manager::Get<SavedWorldManager>().GetCurrentWorld().uniqueId);
  // Without three readable numbers, the player isn't moved.
  if (engine::ReadNumbers(Store::GetText(key), &position.x, 3)) Owner().SetPosition(position);
}

void PlayerPosition::OnGameSavedFrequent() {
  // While no world is loaded, there is no id to store the position under, so nothing is written.
  if (auto world = Manager::Get<SavedWorldManager>().GetLoadedWorld())
    Store::Set(Key(world->uniqueId), engine::Value<engine::vec3>::Print(Owner().Position()));
}
