// Pickups: coins, resources and crafted items that lie in the world until the player walks over
// them.
//
//   Pickups::Drop(CoinPickup(5), chest);                     springs out
//   Pickups::Drop(ResourcePickup(8), position, vec3(0));     falls straight down
//   Pickups::Drop({.picture = egg, .gather = [] { ... }}, position);
//
// There may be hundreds, so they are neither objects nor rigid bodies, and are drawn in batches.
// Coins, resources and crafted items are stored with their world (lying_things.cpp).
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/graphics/renderer.h"
#include "engine/graphics/sprite.h"

/// What a pickup gives.
enum class PickupKind { Other, Coin, Resource, Craftable };
DESCRIBE_ENUM(PickupKind, Other, Coin, Resource, Craftable)

struct Pickup {
  std::shared_ptr<engine::Sprite> picture;
  std::function<void()> gather;  // called when the player collects the pickup
  bool spins = false;            // if true, the pickup rotates like a coin
  bool ignoreGravity = false;    // if true, the pickup stays where it is put, even in mid-air
  /// If true, the pickup floats on water and is collected from further away, as from a boat.
  bool floats = false;
  /// What the pickup gives. A pickup of the kind Other isn't saved: the code that dropped it must
  /// drop it again after loading.
  PickupKind kind = PickupKind::Other;
  int id = 0;  // the resource's or craftable's id, or a coin's value
};

/// Returns a pickup that adds `value` coins to the purse.
Pickup CoinPickup(int value);
/// Returns a pickup that adds one of a resource to the inventory.
Pickup ResourcePickup(int resourceId);
/// Returns a pickup that adds one crafted item to the inventory.
Pickup CraftablePickup(int craftableId);

/// Recreates a pickup from its `kind` and `id`. The kind Other gives an empty pickup.
Pickup PickupOf(PickupKind kind, int id);

/// Moves and draws all pickups. The world's scene has one.
class Pickups : public engine::Renderer {
 public:
  DESCRIBE(Pickups, Renderer)

  /// Returns a velocity upwards and in a random sideways direction.
  static engine::vec3 RandomPush();
  /// Spawns a pickup with the velocity `push`, in units a second. Does nothing if no world is
  /// loaded.
  static void Drop(Pickup pickup, engine::vec3 position, engine::vec3 push = RandomPush());
  /// Removes the resources that rest within `reach` units of a position, when a creature takes
  /// them.
  static void Snatch(engine::vec3 position, float reach);
  std::size_t Count() const { return lying_.size(); }
  /// Calls `visit` with each pickup and its position.
  void ForEach(const std::function<void(const Pickup&, engine::vec3)>& visit) const {
    for (const Lying& thing : lying_) visit(thing.pickup, thing.position);
  }

  void OnFrame() override;
  engine::Bounds WorldBounds() const override { return bounds_; }
  void Draw(const engine::Camera& camera, engine::DrawList& list) override;

 private:
  struct Lying {
    Pickup pickup;
    engine::vec3 position, velocity;  // of the pickup's centre
    float age = 0;                    // seconds since the pickup was dropped
    bool rests = false;
  };
  /// One draw batch: the pickups whose sprites share a texture.
  struct Sheet {
    engine::Mesh mesh;
    engine::Material material;
    std::size_t count = 0;
  };

  /// Pulls the pickup towards the player if he is in reach. Returns true when he has collected it.
  bool FlyTo(engine::vec3 player, Lying& thing, float seconds) const;
  static void Fall(Lying& thing, float seconds);

  std::vector<Lying> lying_;
  /// Cycles each frame, so that resting pickups take turns to check their ground.
  std::size_t turn_ = 0;
  engine::Bounds bounds_;
  std::map<const engine::Texture*, Sheet> sheets_;
};
