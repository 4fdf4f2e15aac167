#include "player/movement/player_position.h"

#include <algorithm>
#include <span>

#include "engine/core/clock.h"
#include "engine/store/store.h"
#include "engine/walkthrough/command.h"
#include "player/input/mouse_look_controller.h"
#include "player/movement/mountable.h"
#include "player/movement/places.h"
#include "player/movement/player_controller.h"
#include "player/movement/player_movement.h"
#include "player/movement/wait_for_world_load.h"
#include "player/player.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"
#include "voxel/store/chunk_data_files.h"
#include "worlds/storage/chunk_records.h"
#include "worlds/storage/saved_world_manager.h"

using Common::Managers::Manager;
using engine::vec3;
namespace Store = engine::Store;

REGISTER_COMPONENT(PlayerPosition)

namespace {
std::string Key(const std::string& worldId) { return "player.position." + worldId; }
/// Returns the store key of the position that is noted between saves. The player returns to it if
/// the game was killed.
std::string UnsavedKey() {
  using Dunmarl::ChunkDataFiles;
  return ChunkDataFiles::UnsavedKey(ChunkDataFiles::WorldFolder, "player.position");
}
/// Returns false for the numbers of a damaged record: not finite, below all land, or so large that
/// floats are too coarse for walking.
bool IsPossible(std::span<const float> stored) {
  constexpr float MaxDistance = 1e6f, MinHeight = -100;
  return stored[1] > MinHeight &&
         std::ranges::all_of(stored, [](float number) { return std::abs(number) < MaxDistance; });
}
constexpr vec3 MiddleOfBody{0, 0.76f, 0};  // above the feet

/// Returns `position`, or the nearest free position if a block fills it. A crafted block may do so,
/// because it stays in the world even if the player leaves without saving.
vec3 FreePositionNear(vec3 position) {
  using namespace Dunmarl;
  const vec3 above = PlaceWithRoom(position);
  const BlockTraits& block = Engine::Traits[Engine::PositionToVoxelInfo(position).GetVoxel()];
  const bool isInBlock =
      block.collider != ColliderType::none && block.form != BlockTraits::Form::low;
  if (above == position && !isInBlock) return position;
  // The ground may be in the chunk below.
  ChunkManager::SpawnChunkFromServer(Engine::PositionToChunkIndex(position - 2.0f * engine::Up));
  const auto feet = Standing::Nearest(position - MiddleOfBody, {});
  return feet ? *feet + MiddleOfBody : above;
}
/// Keeps the player where he is until the boat returns on whose deck he stood: it comes a moment
/// later than its chunk.
engine::Routine HoldUntilBoatReturns(engine::Ref<engine::Object> player) {
  constexpr float MaxTime = 5;  // seconds; a damaged record never returns
  using namespace Dunmarl;
  const vec3 position = player->Position();
  if (Standing::Fits(position - MiddleOfBody, {})) co_return;
  const Common::Claim held(player->Get<CapsuleMotor>()->carried);
  const Index chunk = Engine::PositionToChunkIndex(position);
  const double end = engine::Clock::Time() + MaxTime;
  while (engine::Clock::Time() < end && Manager::Get<STManager>().IsAnythingAwayNear(chunk))
    co_await engine::NextFrame();
}
SavedWorldManager& Worlds() { return Manager::Get<SavedWorldManager>(); }

const engine::Command go("go", "X Y Z: teleports the player", [](const engine::Words& words) {
  Player* player = Player::get();
  if (!player) throw std::runtime_error("there is no player");
  player->SetDown(words.Point(0));
  return "";
});
}  // namespace

void PlayerPosition::Forget(const std::string& worldId) { Store::Delete(Key(worldId)); }
void PlayerPosition::ClearPositionFromThisWorld() {
  Forget(Worlds().GetCurrentWorld().uniqueId);
  Store::Delete(UnsavedKey());
}

void PlayerPosition::OnCreated() {
  using Common::Managers::GameCallbacksManager;
  if (Manager::Contains<GameCallbacksManager>())
    Manager::Get<GameCallbacksManager>().RegisterListener(*this);
}

engine::Object* PlayerPosition::Eyes() const {
  auto* look = Owner().GetInChildren<GameUI::MouseLookController>();
  return look ? &look->Owner() : nullptr;
}

void PlayerPosition::OnGameplayStarted() {
  float stored[5] = {};  // position, yaw and pitch
  const std::string text =
      Store::GetText(UnsavedKey(), Store::GetText(Key(Worlds().GetCurrentWorld().uniqueId)));
  // Older versions saved only the position.
  const bool isStored =
      engine::ReadNumbers(text, stored, 5) || engine::ReadNumbers(text, stored, 3);
  if (!isStored || !IsPossible(stored)) return GoToStart();
  auto [x, y, z, yaw, pitch] = stored;
  Owner().SetPosition(FreePositionNear({x, y, z}));
  Owner().SetAngles({0, yaw, 0});
  if (auto* eyes = Eyes()) eyes->SetLocalAngles({pitch, 0, 0});
  StartRoutine(HoldUntilBoatReturns(Owner()));
}

void PlayerPosition::GoToStart() {
  auto* world = Dunmarl::Engine::EngineInstance.Get();
  if (!world) return;
  Dunmarl::Standpoint start{world->startPlayerPosition, world->startPlayerYRotation};
  if (!Worlds().GetCurrentWorld().startPosition) start = Dunmarl::FindStart();
  world->startPlayerPosition = start.position;
  Owner().SetPosition(start.position);
  Owner().SetAngles({0, start.yaw, 0});
  // The player looks down at ground within reach, so that the first click digs a block.
  constexpr float StartPitch = 23;
  if (auto* eyes = Eyes()) eyes->SetLocalAngles({StartPitch, 0, 0});
  for (const auto& ride : {world->startPlayerVehicleTemplate, world->startPlayerMountableTemplate})
    if (ride) StartRoutine(GetOn(ride));
}

engine::Routine PlayerPosition::GetOn(std::shared_ptr<engine::Template> ride) {
  while (!WaitForWorldLoad::IsOverAt(Owner().Position())) co_await engine::NextFrame();
  const vec3 position = Owner().Position();
  engine::Object& object = engine::Instantiate(*ride);
  object.SetPosition(position);
  if (auto* vehicle = object.GetInChildren<DrivenVehicle>())
    vehicle->BeginAt(position, Owner().Angles().y);
  else if (auto* animal = object.GetInChildren<Mountable>())
    Owner().Get<Dunmarl::PlayerMovement>()->Mount(*animal);
}

void PlayerPosition::OnGameSavedFrequent() {
  auto world = Worlds().GetLoadedWorld();
  if (!world || !Owner().Get<Dunmarl::PlayerMovement>()) return;
  Store::Set(Key(world->uniqueId), Text());
  Store::Delete(UnsavedKey());
}
void PlayerPosition::OnMomentKept() {
  if (Worlds().GetLoadedWorld() && Owner().Get<Dunmarl::PlayerMovement>())
    Store::Set(UnsavedKey(), Text());
}

std::string PlayerPosition::Text() const {
  const auto [position, yaw] = Owner().Get<Dunmarl::PlayerMovement>()->PlaceOnFoot();
  const auto* eyes = Eyes();
  const float pitch = eyes ? engine::ToEuler(eyes->LocalRotation()).x : 0;
  return engine::Value<vec3>::Print(position) + " " + engine::PrintNumber(yaw) + " " +
         engine::PrintNumber(pitch);
}
