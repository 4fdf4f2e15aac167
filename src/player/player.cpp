/*
 * Gives other features one access point to the player: where the body is, what carries it, and
 * ways to move it. OnCreated publishes the component through currentPlayer, which the static
 * getters and PortToPlayer read, so both must cope with its being null. The other methods look up
 * sibling components on the same object when called.
 */
#include "player/player.h"

#include "engine/bodies/capsule_mover.h"
#include "player/looks/player_graphic.h"
#include "player/movement/mountable.h"
#include "player/movement/places.h"
#include "player/movement/player_controller.h"
#include "player/movement/player_movement.h"
#include "player/movement/player_position.h"
#include "player/progress/progress_counter.h"
#include "ports/player_port.h"

REGISTER_COMPONENT(Player)

using engine::vec3;

namespace {
engine::Ref<Player> currentPlayer;

// Answers the port's questions for code that doesn't know Player. Without a player, the objects
// are null and StandsIn is false.
struct PortToPlayer : Dunmarl::PlayerPort {
  const engine::Object* Body() override {
    return currentPlayer ? &currentPlayer->Owner() : nullptr;
  }
  const engine::Object* Eyes() override { return currentPlayer ? &currentPlayer->Eyes() : nullptr; }
  bool StandsIn(const engine::Bounds& space) override {
    return currentPlayer && currentPlayer->StandsIn(space);
  }
  void BlockPlaced() override {
    if (auto* counter = ProgressCounter::get()) counter->Increment(Countables::BLOCK_PLACED);
  }
  void OnWorldReset(bool forget) override {
    // The saved position is cleared even if no player exists at the moment.
    if (forget) PlayerPosition::ClearPositionFromThisWorld();
    if (currentPlayer) currentPlayer->Owner().Get<PlayerController>()->OnWorldReset();
  }
} port;
}  // namespace

Player* Player::get() { return currentPlayer; }

void Player::OnCreated() {
  currentPlayer = this;
  eyes_ = Owner().Find("Main Camera");
}

PlayerGraphic* Player::Figure() {
  if (!currentPlayer) return nullptr;
  // The figure is searched for only while the cached reference is null, so a destroyed figure is
  // replaced by its successor at the next call.
  if (!currentPlayer->figure_)
    currentPlayer->figure_ =
        currentPlayer->Owner().GetInChildren<PlayerGraphic>(engine::Search::All);
  return currentPlayer->figure_;
}

Dunmarl::PlayerMovement& Player::Movement() const {
  return *Owner().Get<Dunmarl::PlayerMovement>();
}

// Without a "Main Camera" object, the body itself serves as the eyes.
const engine::Object& Player::Eyes() const { return eyes_ ? *eyes_ : Owner(); }

vec3 Player::Feet() const {
  const auto* body = Owner().Get<engine::CapsuleMover>();
  return body ? Owner().ToWorld(body->center - engine::Up * (body->height / 2))
              : Owner().Position();
}

engine::Object* Player::Carrier() const {
  const auto* carried = Owner().Get<Carried>();
  if (!carried) return nullptr;
  // A mount takes precedence over whatever Carried reports.
  const Mountable* mount = Movement().currentlyMounted();
  return mount ? &mount->Owner() : carried->Carrier();
}

bool Player::IsInVehicle() const {
  const auto* controller = Owner().Get<PlayerController>();
  return controller && controller->isInVehicle();
}

bool Player::StandsIn(const engine::Bounds& space) const {
  const auto* body = Owner().Get<engine::CapsuleMover>();
  // A collider that is missing or not running overlaps nothing, and neither does a space without
  // size.
  if (!body || !body->Running() || space.size == vec3(0)) return false;
  // The player is in the space if it touches his capsule. The lowest part of the capsule doesn't
  // count, because he stands on top of such low things.
  const float half = std::max(body->height / 2 - body->radius, 0.0f);
  const vec3 middle = Owner().ToWorld(body->center);
  // `low` and `high` are the ends of the capsule's axis. With height 1.5, radius 0.3 and
  // stepOffset 0.4, `half` is 0.45 and `low` is 0.05 below the middle. The round end there reaches
  // down to 0.35 below it, which is 0.4 above the soles. The cap at `half` keeps `low` from rising
  // above `high`.
  const vec3 low = middle + engine::Up * std::min(body->stepOffset - half, half);
  const vec3 high = middle + engine::Up * half;
  // For each coordinate, this is the distance between the axis and the box, or 0 where they
  // overlap. Its length is the shortest distance between them.
  const vec3 gap = glm::max(glm::max(space.Min() - high, low - space.Max()), 0.0f);
  // Subtracting the skin lets a block merely touch the player without counting as overlap.
  return glm::length(gap) < body->radius - body->skin;
}

void Player::Push(vec3 velocity) { Owner().Get<Dunmarl::CapsuleMotor>()->Push(velocity); }

void Player::SetDown(vec3 position, std::optional<float> yaw) {
  // Getting off comes before placing, because it may move the player too, as PlayerRiding::End
  // does.
  if (auto* carried = Owner().Get<Carried>()) carried->Free();
  Movement().Unmount();
  Owner().SetPosition(Dunmarl::PlaceWithRoom(position));
  // A knockback from before must not move the player away from here.
  Owner().Get<Dunmarl::CapsuleMotor>()->velocity = vec3(0);
  if (yaw) Owner().SetAngles({0, *yaw, 0});
}
