// Bumper cars: the player lays a floor of special blocks next to a ticket booth, where he pays for
// a ride. The cars exist only during the ride.
#include <set>

#include "common/core/collections.h"
#include "engine/bodies/body.h"
#include "engine/canvas/text.h"
#include "engine/core/clock.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"
#include "interactive/interactive_object.h"
#include "interactive/pickups.h"
#include "mobs/human_mob.h"
#include "player/inventory/tickets_manager.h"
#include "player/looks/player_graphic.h"
#include "player/progress/progress_counter.h"
#include "ports/crafting.h"
#include "screens/play/hud_element.h"
#include "screens/popups/toast_manager.h"
#include "vehicles/road/hover_car.h"
#include "voxel/core/engine.h"

using Common::Managers::Manager, Common::Managers::TranslationsManager;
using engine::vec3, engine::Object;

namespace {
/// The connected floor blocks next to a ticket booth.
class Arena {
 public:
  // A ride needs a floor of at least `MinSize` blocks. Only the first `MaxSize` blocks are used.
  static constexpr std::size_t MinSize = 16, MaxSize = 600;

  /// Searches for floor blocks of type `blockId`, starting around the booth, one block below it.
  Arena(vec3 booth, int blockId) : blockId_(blockId) {
    std::vector<vec3> next;
    for (int x = -2; x <= 2; ++x)
      for (int z = -2; z <= 2; ++z) next.push_back(glm::round(booth) + vec3(x, -1, z));
    std::set<std::pair<int, int>> visited;
    while (!next.empty() && cells_.size() < MaxSize) {
      const vec3 cell = next.back();
      next.pop_back();
      if (!IsFloor(cell) || !visited.insert({int(cell.x), int(cell.z)}).second) continue;
      cells_.push_back(cell + vec3(0, 0.5f, 0));
      for (vec3 side : {vec3(1, 0, 0), vec3(-1, 0, 0), vec3(0, 0, 1), vec3(0, 0, -1)})
        next.push_back(cell + side);
    }
    for (vec3 cell : cells_) middle_ += cell / float(cells_.size());
  }

  bool IsLargeEnough() const { return cells_.size() >= MinSize; }
  vec3 middle() const { return middle_; }
  vec3 RandomPosition() const { return GetRandomItem(cells_); }
  /// True until all of the floor's blocks have been removed.
  bool HasFloor() const {
    return std::ranges::any_of(cells_, [&](vec3 cell) { return IsFloorBelow(cell); });
  }
  /// True if the floor is below the position `car`.
  bool IsFloorBelow(vec3 car) const {
    return !cells_.empty() && IsFloor({car.x, cells_[0].y - 0.5f, car.z});
  }

 private:
  bool IsFloor(vec3 cell) const {
    return Dunmarl::Engine::PositionToVoxelInfo(cell).GetVoxel() == blockId_;
  }

  int blockId_;
  std::vector<vec3> cells_;  // the centres of the blocks' upper sides
  vec3 middle_{0};
};

/// Returns the horizontal part of a direction, normalised, or zero if it points mostly up or down.
vec3 HorizontalDirection(vec3 direction) {
  if (std::abs(direction.y) > 0.8f * length(direction)) return vec3(0);
  direction.y = 0;
  return length(direction) > 0.00001f ? normalize(direction) : vec3(0);
}
void ShowToast(const char* key, const char* english, float seconds = 3) {
  Manager::Get<ToastManager>().ShowToast(TranslationsManager::GetText(key, english), seconds);
}
void DropRandomResource(vec3 position) {
  if (auto resource = CraftingCatalogue::get().RandomResource())
    Pickups::Drop(ResourcePickup(*resource), position, vec3(0));
}
}  // namespace

/// Makes a car bounce off everything that it hits, with a sound.
class Bumps : public engine::Component {
 public:
  DESCRIBE(Bumps, engine::Component)

  /// Called after a bounce, with the direction in which the car was pushed.
  std::function<void(vec3 direction)> onBump;

  void OnContactBegin(const engine::Contact& contact) override {
    const vec3 direction =
        contact.points.empty() ? vec3(0) : HorizontalDirection(contact.points[0].normal);
    auto* body = Owner().GetInParents<engine::Body>();
    if (!body || direction == vec3(0) || engine::Clock::Time() < nextBounceTime_) return;
    nextBounceTime_ = engine::Clock::Time() + 0.5;
    body->SetVelocity(direction * 5.0f);
    Gameplay::Audio::MixersManager::Play(Gameplay::Audio::GameSound::HIT_DIRT);
    if (onBump) onBump(direction);
  }
  void OnContactStay(const engine::Contact& contact) override { OnContactBegin(contact); }

 private:
  double nextBounceTime_ = 0;
};
REGISTER_COMPONENT(Bumps)

/// The player's car. It runs only on bumper floor.
class BumperCar : public HoverCar {
 public:
  // The player earns a resource each time he has driven for this many seconds.
  static constexpr float GET_REWARD_EVERY = 10;
  std::vector<int> blockId;         // the types of blocks on which the car can drive
  bool isSpawningResources = true;  // whether the player earns resources by driving
  DESCRIBE(BumperCar, HoverCar, blockId, isSpawningResources)
  REQUIRED(blockId)

 protected:
  void Drive() override {
    const vec3 position = Owner().Position();
    const auto below = Dunmarl::Engine::PositionToVoxelInfo(position - engine::Up);
    if (!below || !std::ranges::count(blockId, below.GetVoxel())) return;
    HoverCar::Drive();
    timer_ += engine::Clock::PhysicsDelta();
    if (!isSpawningResources || timer_ <= GET_REWARD_EVERY) return;
    timer_ = 0;
    DropRandomResource(position);
  }
  /// HoverCar inverts the steering while the car rolls backwards. A bumper car rolls backwards
  /// after every bounce, so here the steering is inverted only while the player drives in reverse.
  void Turn(float) override { HoverCar::Turn(steering().y < 0 ? -steering().x : steering().x); }
  bool IsStraight() const override { return false; }  // bumps may turn it

 private:
  float timer_ = 0;  // seconds driven since the last reward
};
REGISTER_COMPONENT(BumperCar)

/// A computer-driven car. It heads for each dropped resource, and turns away after a collision.
class EnemyBumperCar : public engine::Component {
 public:
  // A car that has kept its direction for this many seconds turns to a random one.
  static constexpr float NEW_RANDOM_DIRECTION_TIME = 3;
  float moveSpeed = 30;  // the force that drives the car
  float rotationSpeed = 5;
  DESCRIBE(EnemyBumperCar, engine::Component, moveSpeed, rotationSpeed)

  const Arena* arena = nullptr;

  void OnStart() override {
    if (auto* driver = Owner().GetInChildren<PlayerGraphic>()) {
      driver->SetWholeBodyl(HumanMob::FindRandomSkin(engine::Random::Value()));
      driver->animator()->SetBool("sitting", true);
    }
    if (auto* bumps = Owner().Get<Bumps>())
      bumps->onBump = [this](vec3 direction) {
        Turn(direction);
        insensitiveTimer_ = 1;
      };
  }

  void SetTarget(vec3 target) {
    if (insensitiveTimer_ <= 0) Turn(HorizontalDirection(target - Owner().Position()));
  }

  void OnPhysicsStep() override {
    auto* body = Owner().Get<engine::Body>();
    if (!arena || !body) return;
    directionTimer_ += engine::Clock::Delta();
    insensitiveTimer_ -= engine::Clock::Delta();
    const vec3 position = Owner().Position();
    Pickups::Snatch(position, 1);
    if (!arena->IsFloorBelow(position + direction_ * 1.2f)) {
      Turn(
          HorizontalDirection(arena->middle() - position));  // the car has reached the floor's edge
    } else if (directionTimer_ > NEW_RANDOM_DIRECTION_TIME) {
      using engine::Random::Range;
      Turn(HorizontalDirection({Range(-1.0f, 1.0f), 0, Range(-1.0f, 1.0f)}));
    }
    if (direction_ == vec3(0)) return;
    const float turned = std::min(1.0f, rotationSpeed * engine::Clock::Delta());
    Owner().SetRotation(slerp(Owner().Rotation(), engine::LookRotation(direction_), turned));
    body->AddForce(Owner().Forward() * moveSpeed);
  }

 private:
  void Turn(vec3 direction) {
    direction_ = direction;
    directionTimer_ = 0;
  }

  vec3 direction_{0, 0, 1};
  // The seconds since the car last turned, and the seconds for which it still ignores dropped
  // resources after a collision.
  float directionTimer_ = 0, insensitiveTimer_ = 0;
};
REGISTER_COMPONENT(EnemyBumperCar)

/// A running ride. It is no part of the booth, because a booth is respawned whenever blocks around
/// it change.
class BumperRide : public engine::Component {
 public:
  // How long a ride lasts, and how often it drops a resource on the floor, in seconds.
  static constexpr float MAX_BUMPER_TIME = 50, SPAWN_RESOURCES_TIME = 1;
  DESCRIBE(BumperRide, engine::Component)

  static bool IsRunning() { return engine::FindFirst<BumperRide>(); }
  float secondsLeft() const { return usingTimer_; }

  void Begin(Arena arena, const engine::Template& car, const engine::Template& enemy, int enemies) {
    arena_.emplace(std::move(arena));
    Object& playersCar = Instantiate(car, &Owner());
    playersCar.SetPosition(arena_->middle() + vec3(0, 0.7f, 0));
    car_ = playersCar.GetInChildren<BumperCar>();
    car_->isSpawningResources = false;  // the ride drops resources itself
    for (int i = 0; i < enemies; ++i) {
      Object& other = Instantiate(enemy, &Owner());
      vec3 position = arena_->RandomPosition();
      for (int tries = 0; tries < 20 && distance(position, arena_->middle()) < 2; ++tries)
        position = arena_->RandomPosition();
      other.SetPosition(position + vec3(0, 0.5f, 0));
      enemies_.emplace_back(*other.Get<EnemyBumperCar>())->arena = &*arena_;
    }
    car_->VehicleActivate();
    ShowToast("bumper.begin", "50 seconds! Catch what falls down!");
  }

  void OnFrame() override {
    if (!arena_) return;
    if (!car_ || !car_->isInUse() || usingTimer_ <= 0) return End();
    usingTimer_ -= engine::Clock::Delta();
    resourcesTimer_ -= engine::Clock::Delta();
    if (resourcesTimer_ > 0) return;
    if (!arena_->HasFloor()) return End();
    resourcesTimer_ = SPAWN_RESOURCES_TIME;
    const vec3 position = arena_->RandomPosition();
    DropRandomResource(position + vec3(0, 3, 0));
    for (auto& enemy : enemies_)
      if (enemy) enemy->SetTarget(position);
  }

  /// Makes the player's car bounce back at the edge of the floor, which has no fence.
  void OnPhysicsStep() override {
    if (!car_ || !arena_) return;
    const vec3 position = car_->Owner().Position();
    const vec3 velocity = car_->body().Velocity();
    if (arena_->IsFloorBelow(position + velocity * 0.12f)) return;
    const vec3 back = HorizontalDirection(arena_->middle() - position);
    if (dot(velocity, back) < 2) car_->body().SetVelocity(back * 4.0f + vec3(0, velocity.y, 0));
  }

 private:
  void End() {
    if (car_ && car_->isInUse()) car_->StopUsing();
    ProgressCounter::get()->Increment(Countables::MINIGAMES_PLAYED);
    ShowToast("bumper.end", "That was fun!");
    arena_.reset();
    engine::Destroy(&Owner());
  }

  std::optional<Arena> arena_;
  engine::Ref<BumperCar> car_;
  std::vector<engine::Ref<EnemyBumperCar>> enemies_;
  float usingTimer_ = MAX_BUMPER_TIME, resourcesTimer_ = SPAWN_RESOURCES_TIME;
};
REGISTER_COMPONENT(BumperRide)

/// Shows the remaining seconds of a bumper car ride on the HUD.
class BumperTime : public States::HudElement {
 public:
  DESCRIBE(BumperTime, HudElement)
  bool Wanted() const override { return BumperRide::IsRunning(); }
  void OnGui() override {
    if (const auto* ride = engine::FindFirst<BumperRide>())
      Owner().Get<engine::Text>()->text = std::to_string(int(std::ceil(ride->secondsLeft())));
  }
};
REGISTER_COMPONENT(BumperTime)

/// The ticket booth, which sells rides on the floor next to it.
class BumperTicketOffice : public InteractiveObject {
 public:
  int blockId = 0;  // the block that the floor consists of
  int enemies = 3;
  std::shared_ptr<engine::Template> carTemplate, enemyTemplate;
  DESCRIBE(BumperTicketOffice, InteractiveObject, blockId, enemies, carTemplate, enemyTemplate)
  REQUIRED(blockId, carTemplate, enemyTemplate)

  void OnUse() override {
    if (BumperRide::IsRunning()) return;
    if (!Arena(Owner().Position(), blockId).IsLargeEnough())
      return ShowToast(
          "bumper.floor",
          "Lay 16 pieces of bumper floor beside the booth. It is among your blocks, under "
          "“Shapes”.",
          6);
    TicketsManager::TakeEntranceFeeIfPossible([office = engine::Ref<BumperTicketOffice>(*this)] {
      if (office && !BumperRide::IsRunning()) office->Begin();
    });
  }

 private:
  void Begin() const {
    Object& ride = engine::CreateObject("Bumper ride");
    ride.MoveToScene(Owner().GetScene());
    ride.Add<BumperRide>().Begin(Arena(Owner().Position(), blockId), *carTemplate, *enemyTemplate,
                                 enemies);
  }
};
REGISTER_COMPONENT(BumperTicketOffice)
