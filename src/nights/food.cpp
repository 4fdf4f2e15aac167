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
    for (engine::Collider* near :
         engine::Physics::Overlap(engine::Physics::Sphere{Owner().Position(), reach},
                                  {Mask(Collectible), engine::Triggers::Included}))
      if (auto* thing = near->Owner().Get<CollectibleVoxel>(); thing && CollectLoot(*thing)) {
        Gameplay::Audio::MixersManager::Play(thing->type == CollectibleVoxel::Type::INVENTORY_ITEM
                                                 ? GameSound::ARROW_COLLECT
                                                 : GameSound::HP_COLLECT);
        thing->OnCollected();
      }
  }

 private:
  bool CollectLoot(const CollectibleVoxel& thing) const {
    using enum CollectibleVoxel::Type;
    if (thing.type == HEALTH) {
      auto* health = Owner().Get<Health>();
      if (!health || health->hp() >= health->maxHp) return false;
      health->SetHp(health->hp() + float(thing.quantity));
    } else if (thing.type == FOOD) {
      auto* hunger = Owner().Get<Hunger>();
      if (!hunger || hunger->feedLevel() > Hunger::maxFeed - 1) return false;
      hunger->Feed(thing.quantity);
    } else {
      auto* bag = Owner().Get<Inventory>();
      if (!bag || bag->GetQuantity(thing.id) >= Inventory::ITEM_CAP) return false;
      bag->AddItem(thing.id, thing.quantity);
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

  void OnStart() override { StartRoutine(Fall()); }

 private:
  static constexpr int Tries = 60;

  engine::Routine Fall() {
    for (;; co_await engine::Seconds(pause)) {
      std::erase(lying_, nullptr);
      if (!Player::get() || Survival::get().nightActivated() || std::ssize(lying_) >= most)
        continue;
      if (const auto place = BelowLeaves())
        lying_.push_back(Loot::SpawnLoot(id, *place));
      else if (const auto ground = berriesId ? OnOpenGround() : std::nullopt)
        lying_.push_back(Loot::SpawnLoot(berriesId, *ground + engine::Up * 0.5f));
    }
  }

  static vec3 RandomPlaceNearPlayer() {
    constexpr float Near = 3, Far = 18;
    const vec3 way = engine::FromEuler({0, Range(0.0f, 360.0f), 0}) * engine::Forward;
    return Player::get()->Feet() + engine::Up * 0.5f + Range(Near, Far) * way;
  }

  static std::optional<vec3> BelowLeaves() {
    using namespace Dunmarl::Standing;
    constexpr int Lowest = 1, Highest = 12;
    for (int i = 0; i < Tries; ++i) {
      const vec3 column = RandomPlaceNearPlayer();
      for (int height = Lowest; height < Highest; ++height) {
        const vec3 cell = column + engine::Up * float(height);
        if (At(cell) == Matter::Air && At(cell + engine::Up) == Matter::Tree) return cell;
      }
    }
    return std::nullopt;
  }

  static std::optional<vec3> OnOpenGround() {
    constexpr float Above = 12;
    for (int i = 0; i < Tries; ++i)
      if (auto ground =
              Dunmarl::Standing::GroundBelow(RandomPlaceNearPlayer() + Above * engine::Up))
        return ground;
    return std::nullopt;
  }

  std::vector<engine::Ref<engine::Object>> lying_;
};
REGISTER_COMPONENT(FallingApples)

}  // namespace
