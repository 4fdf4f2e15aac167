/*
 * Decides who may be hurt, what is in sight and where a mob may appear, and passes hits on to a
 * Health. The target tests climb from an object to its parents, so a limb or a wheel answers for
 * the whole mob or vehicle. FindTargets and IsSeen both rest on IsLandBetween, while Strike
 * consults IsPlayer, IsPlayerProtected and IsEnemy before it deals damage. No state is kept here
 * between calls.
 */
#include "combat/strike.h"

#include "common/scene/camera_handle.h"
#include "engine/bodies/physics.h"
#include "engine/graphics/camera.h"
#include "framework/states/state.h"
#include "player/player.h"
#include "ports/quest_creature.h"
#include "ports/quests.h"
#include "screens/play/play.h"
#include "voxel/core/engine.h"

using engine::vec3;
namespace Physics = engine::Physics;

namespace Combat {

bool IsEnemy(const engine::Object& object) {
  const auto* fighter = object.GetInParents<IFighting>();
  return fighter && fighter->IsEnemy();
}

bool IsNotFriendly(const engine::Object& object) {
  const auto* creature = object.GetInParents<QuestCreature>();
  const bool friendly =
      IsPlayer(object) || (creature && (creature->IsHuman() || creature->IsTamed()));
  // Hostility outweighs friendliness, so a human who fights the player is a valid target. An
  // object without a QuestCreature, such as a crate, also passes unless it belongs to the player.
  return !friendly || IsEnemy(object);
}

bool IsPlayer(const engine::Object& object) {
  const engine::Object* vehicle = PlayersVehicle();
  return object.GetInParents<Player>() ||
         (vehicle && (&object == vehicle || object.IsInside(*vehicle)));
}

const engine::Object* PlayersVehicle() {
  const Player* player = Player::get();
  const engine::Object* seat = player && player->IsInVehicle() ? player->Carrier() : nullptr;
  // The carrier may be just a seat deep inside the vehicle, so the object that holds the Health
  // counts as the root. Without a Health, the carrier itself is returned.
  const auto* health = seat ? seat->GetInParents<Health>() : nullptr;
  return health ? &health->Owner() : seat;
}

bool IsPlayerProtected() {
  using namespace Common::Managers;
  return Manager::Contains<StateMachineManager>() && !States::IsPlaying();
}

bool Strike(const engine::Object& object, float damage, vec3 direction, float knockback) {
  auto* health = object.GetInParents<Health>();
  if (!health || (IsPlayer(object) && IsPlayerProtected())) return false;
  // Both are read before the hit changes anything. A kill is the step from alive to dead, so
  // hitting a corpse again neither returns true nor counts twice for the quests.
  const bool lived = !health->IsDead(), enemy = IsEnemy(object);
  health->OnHit(std::max(damage, 0.0f), direction, knockback);
  const bool killed = lived && health->IsDead();
  if (killed && enemy) Quests::get().OnEnemyKilled();
  return killed;
}

bool IsLandBetween(vec3 from, vec3 to) {
  using namespace engine;
  constexpr LayerMask Land =
      Layer::Mask(Layer::Terrain) | Layer::Mask(Layer::ChunkExtensions) | Layer::Mask(Layer::Doors);
  const float distance = glm::distance(from, to);
  // Points closer than 0.001 units count as unobstructed, because a ray between them would have no
  // usable direction.
  return distance > 1e-3f && Physics::Ray(from, to - from, distance, {Land, Triggers::Ignored});
}

bool IsSeen(vec3 feet) {
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera) return false;
  const vec3 middle = feet + engine::Up;
  const vec3 pixel = camera->ToScreen(middle);
  const engine::vec4 screen = camera->PixelArea();
  const float margin = 0.1f * screen.z;  // a mob is visible before its middle is on the screen
  // A positive z excludes points behind the camera. On a screen 1000 pixels wide that starts at 0,
  // x may run from -100 to 1100. The raycast comes last, so it is spared for points outside that
  // area.
  return pixel.z > 0 && pixel.x > screen.x - margin && pixel.x < screen.x + screen.z + margin &&
         pixel.y > screen.y - margin && pixel.y < screen.y + screen.w + margin &&
         !IsLandBetween(camera->Owner().Position(), middle);
}

std::optional<vec3> FindUnseenPosition(vec3 around, float yaw, float distance,
                                       const Dunmarl::Standing::Body& room) {
  constexpr float SearchFrom = 24;  // units above `around` at which the search for ground begins
  constexpr int SearchDepth = 60;   // cells that the search goes down from there
  const vec3 there = around + distance * (engine::FromEuler({0, yaw, 0}) * engine::Forward);
  const auto ground = Dunmarl::Standing::GroundBelow(there + engine::Up * SearchFrom, SearchDepth);
  // The order matters: `ground` must hold a value before the other two tests dereference it.
  const bool isSuitable = ground && Dunmarl::Standing::Fits(*ground, room) && !IsSeen(*ground);
  return isSuitable ? ground : std::nullopt;
}

std::vector<Health*> FindTargets(vec3 center, float radius, const Victims& victims) {
  namespace Layer = engine::Layer;
  constexpr engine::LayerMask Land = Layer::Mask(Layer::Terrain);  // terrain has no hit points
  std::vector<Health*> found;
  for (const engine::Collider* collider :
       Physics::Overlap(Physics::Sphere{center, radius},
                        {Layer::Everything & ~Land, engine::Triggers::Ignored})) {
    auto* health = collider->Owner().GetInParents<Health>();
    // A Health is skipped as a duplicate only once it has been accepted. If one collider of a mob
    // is hidden, another can still qualify it.
    if (!health || std::ranges::find(found, health) != found.end() || !victims(health->Owner()))
      continue;
    // A low wall gives no cover if the target's head is above it.
    const engine::Bounds body = collider->WorldBounds();
    // For a body 2 units high, this is 0.8 above the centre and 0.2 below the top.
    const vec3 head = body.center + engine::Up * (body.size.y * 0.4f);
    if (!IsLandBetween(center, body.center) || !IsLandBetween(center, head))
      found.push_back(health);
  }
  return found;
}

engine::Object& Spawn(const engine::Object& original, vec3 position, engine::quat rotation) {
  engine::Object& copy = engine::Instantiate(original, position, rotation);
  if (const auto* world = Dunmarl::Engine::EngineInstance.Get())
    copy.MoveToScene(world->Owner().GetScene());
  return copy;
}

}  // namespace Combat
