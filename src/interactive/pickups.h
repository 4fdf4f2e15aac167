// What lies in the world and is gathered by running over it: coins, resources, crafted things.
//
//   Pickups::Drop(CoinPickup(5), chest);                     springs out
//   Pickups::Drop(ResourcePickup(8), place, vec3(0));        falls straight down
//   Pickups::Drop({.picture = egg, .gather = [] { ... }}, place);
//
// Hundreds may lie around: they are neither objects nor bodies, and are drawn together. They go
// with the world's scene; what fell out of blocks and chests lies there again when it comes back
// (lying_things.cpp).
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/graphics/renderer.h"
#include "engine/graphics/sprite.h"

/// Of what it is one.
enum class PickupKind { Other, Coin, Resource, Craftable };
DESCRIBE_ENUM(PickupKind, Other, Coin, Resource, Craftable)

struct Pickup {
  std::shared_ptr<engine::Sprite> picture;
  std::function<void()> gather;  // what the player has of it
  bool spins = false;            // as coins do
  bool ignoreGravity = false;    // stays where it is put, also in the air
  bool floats = false;           // on water, and is hauled in from a boat
  /// Others don't outlive the scene: who drops them does so again.
  PickupKind kind = PickupKind::Other;
  int id = 0;  // or the value of a coin
};

/// Coins of that value.
Pickup CoinPickup(int value);
/// One of a resource.
Pickup ResourcePickup(int resourceId);
/// One crafted thing.
Pickup CraftablePickup(int craftableId);

/// One of the three above, or an empty one.
Pickup PickupOf(PickupKind kind, int id);

/// Moves and shows them all. One is in the world's scene.
class Pickups : public engine::Renderer {
 public:
  DESCRIBE(Pickups, Renderer)

  /// Up and to some side.
  static engine::vec3 RandomPush();
  /// Does nothing outside of a world. The push is in units a second.
  static void Drop(Pickup pickup, engine::vec3 place, engine::vec3 push = RandomPush());
  /// Somebody was faster than the player: the resources that lie there are gone.
  static void Snatch(engine::vec3 place, float reach);
  std::size_t Count() const { return lying_.size(); }
  /// Calls `visit(pickup, place)` for each.
  void ForEach(const std::function<void(const Pickup&, engine::vec3)>& visit) const {
    for (const Lying& one : lying_) visit(one.pickup, one.place);
  }

  void OnFrame() override;
  engine::Bounds WorldBounds() const override { return bounds_; }
  void Draw(const engine::Camera& camera, engine::DrawList& list) override;

 private:
  struct Lying {
    Pickup pickup;
    engine::vec3 place, velocity;  // of its middle
    float age = 0;                 // seconds
    bool rests = false;
  };
  /// Those whose pictures are cut from the same texture.
  struct Sheet {
    engine::Mesh mesh;
    engine::Material material;
    std::size_t count = 0;
  };

  /// Towards the player, if he is near. True once he has it.
  bool FlyTo(engine::vec3 player, Lying& one, float seconds) const;
  static void Fall(Lying& one, float seconds);

  std::vector<Lying> lying_;
  std::size_t turn_ = 0;  // of those at rest, to look whether they still have ground
  engine::Bounds bounds_;
  std::map<const engine::Texture*, Sheet> sheets_;
};
