#include "player/movement/player_position.h"

#include "engine/store/store.h"
#include "engine/walkthrough/command.h"
#include "player/movement/places.h"
#include "player/movement/player_movement.h"
#include "voxel/core/engine.h"
#include "worlds/storage/saved_world_manager.h"

using Common::Managers::Manager;
using engine::vec3;
namespace Store = engine::Store;

REGISTER_COMPONENT(PlayerPosition)

namespace {
constexpr float LandingHeight = 50;

std::string Key(const std::string& worldId) { return "player.position." + worldId; }
SavedWorldManager& Worlds() { return Manager::Get<SavedWorldManager>(); }

const engine::Command go("go", "X Y Z: puts the player there", [](const engine::Words& words) {
  engine::Object* player = engine::FindTagged("Player");
  if (!player) throw std::runtime_error("there is no player");
  player->SetPosition(words.Point(0));
  return "";
});
}  // namespace

void PlayerPosition::Forget(const std::string& worldId) { Store::Delete(Key(worldId)); }
void PlayerPosition::ClearPositionFromThisWorld() { Forget(Worlds().GetCurrentWorld().uniqueId); }

void PlayerPosition::OnCreated() {
  using Common::Managers::GameCallbacksManager;
  if (Manager::Contains<GameCallbacksManager>())
    Manager::Get<GameCallbacksManager>().RegisterListener(*this);
}

void PlayerPosition::OnGameplayStarted() {
  vec3 position;
  auto key = Key(Worlds().GetCurrentWorld().uniqueId);
  if (!engine::ReadNumbers(Store::GetText(key), &position.x, 3)) return GoToStart();
  landing_ = !overwriteYOffset && GlobalSettings::mode() == GlobalSettings::MovingMode::WALKING;
  if (landing_) position.y += LandingHeight;
  Owner().SetPosition(Dunmarl::PlaceWithRoom(position));
}

void PlayerPosition::GoToStart() {
  auto* world = Dunmarl::Engine::EngineInstance.Get();
  if (!world) return;
  Dunmarl::StartPlace start{world->startPlayerPosition, world->startPlayerYRotation};
  if (!Worlds().GetCurrentWorld().startPosition) start = Dunmarl::FindStart();
  world->startPlayerPosition = start.position;
  Owner().SetPosition(start.position);
  Owner().SetAngles({0, start.yaw, 0});
}

void PlayerPosition::OnPhysicsStep() {
  if (!landing_) return;
  auto* movement = Owner().Get<Dunmarl::PlayerMovement>();
  landing_ =
      movement && !movement->IsGrounded() && !movement->Underwater() && !movement->isFlying();
}

void PlayerPosition::OnGameSavedFrequent() {
  if (landing_) return;  // or it would begin higher each time
  if (auto world = Worlds().GetLoadedWorld())
    Store::Set(Key(world->uniqueId), engine::Value<vec3>::Print(Owner().Position()));
}
