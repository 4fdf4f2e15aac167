// The pickups of the survival mode: collecting them, and the food that appears by day.
#include "combat/loot.h"
#include "combat/strike.h"
#include "combat/weapons/inventory.h"
#include "engine/bodies/physics.h"
#include "framework/audio/mixers_manager.h"
#include "nights/hunger.h"
#include "player/player.h"
#include "ports/survival.h"
#include "screens/play/play.h"
#include "voxel/core/standing.h"
#include "voxel/types/collectible_voxel.h"

namespace {
using Dunmarl::CollectibleVoxel;
using engine::vec3, engine::Random::Range;
using Gameplay::Audio::GameSound;

/// Collects the pickups that the player touches. One that he can't use now stays where it is.
class Looting : public engine::Component {
 public:
  float reach = 1.4f;
  DESCRIBE(Looting, engine::Component, reach)

  void OnFrame() override {
    using engine::Layer::Collectible, engine::Layer::Mask;
    for (engine::Collider* collider :
         engine::Physics::Overlap(engine::Physics::Sphere{Owner().Position(), reach},
                                  {Mask(Collectible), engine::Triggers::Included}))
      if (auto* pickup = collider->Owner().Get<CollectibleVoxel>();
          pickup && CollectLoot(*pickup)) {
        Gameplay::Audio::MixersManager::Play(pickup->type == CollectibleVoxel::Type::INVENTORY_ITEM
                                                 ? GameSound::ARROW_COLLECT
                                                 : GameSound::HP_COLLECT);
        pickup->OnCollected();
      }
  }

 private:
  bool CollectLoot(const CollectibleVoxel& pickup) const {
    using enum CollectibleVoxel::Type;
    if (pickup.type == HEALTH) {
      auto* health = Owner().Get<Health>();
      if (!health || health->hp() >= health->maxHp) return false;
      health->SetHp(health->hp() + float(pickup.quantity));
    } else if (pickup.type == FOOD) {
      auto* hunger = Owner().Get<Hunger>();
      if (!hunger || hunger->feedLevel() > Hunger::maxFeed - 1) return false;
      hunger->Feed(pickup.quantity);
    } else {
      auto* bag = Owner().Get<Inventory>();
      if (!bag || bag->GetQuantity(pickup.id) >= Inventory::ITEM_CAP) return false;
      bag->AddItem(pickup.id, pickup.quantity);
    }
    return true;
  }
};
REGISTER_COMPONENT(Looting)

/// By day, drops apples from the trees around the player. Where no tree is near, berries appear on
/// the ground instead.
class FallingApples : public engine::Component {
 public:
  std::uint16_t id = 0, berriesId = 0;  // the pickups' blocks
  float pause = 12;                     // seconds from one pickup to the next
  int most = 12;                        // the number of pickups that may lie around
  DESCRIBE(FallingApples, engine::Component, id, berriesId, pause, most)

  void OnStart() override { StartRoutine(DropPickups()); }

 private:
  // How many random positions are tested in each search for a place.
  static constexpr int Tries = 60;

  engine::Routine DropPickups() {
    for (;; co_await engine::Seconds(pause)) {
      std::erase(lying_, nullptr);
      if (!Player::get() || Survival::get().nightActivated() || std::ssize(lying_) >= most)
        continue;
      if (const auto position = BelowLeaves())
        lying_.push_back(Loot::SpawnLoot(id, *position));
      else if (const auto ground = berriesId ? OnOpenGround() : std::nullopt)
        lying_.push_back(Loot::SpawnLoot(berriesId, *ground + engine::Up * 0.5f));
    }
  }

  static vec3 RandomPositionNearPlayer() {
    // Pickups appear between `Near` and `Far` units away from the player.
    constexpr float Near = 3, Far = 18;
    const vec3 direction = engine::FromEuler({0, Range(0.0f, 360.0f), 0}) * engine::Forward;
    return Player::get()->Feet() + engine::Up * 0.5f + Range(Near, Far) * direction;
  }

  static std::optional<vec3> BelowLeaves() {
    using namespace Dunmarl::Standing;
    // The heights at which apples can appear, in cells above the player's feet.
    constexpr int MinHeight = 1, MaxHeight = 12;
    for (int i = 0; i < Tries; ++i) {
      const vec3 column = RandomPositionNearPlayer();
      for (int height = MinHeight; height < MaxHeight; ++height) {
        const vec3 cell = column + engine::Up * float(height);
        if (At(cell) == Matter::Air && At(cell + engine::Up) == Matter::Tree) return cell;
      }
    }
    return std::nullopt;
  }

  static std::optional<vec3> OnOpenGround() {
    // The ground is searched downwards from this many units above the player.
    constexpr float Above = 12;
    for (int i = 0; i < Tries; ++i)
      if (auto ground =
              Dunmarl::Standing::GroundBelow(RandomPositionNearPlayer() + Above * engine::Up))
        return ground;
    return std::nullopt;
  }

  std::vector<engine::Ref<engine::Object>> lying_;
};
REGISTER_COMPONENT(FallingApples)

}  // namespace
