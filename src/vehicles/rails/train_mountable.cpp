/*
 * Runs trains of coupled cars on voxel rails. The cars of a train share one Convoy, which holds
 * the motion; the leading car advances it in the physics step and then moves the bodies of the
 * whole train. Run first splits off lost cars, then steps the Convoy, and after that either tries
 * to set a switch if the train didn't move, or couples wagons and places the cars. A car gets a
 * Convoy of its own when it starts, is cut off or loses its leader, so convoy_ can change during
 * these calls. Off the rails, each car falls by itself.
 */
#include "vehicles/rails/train_mountable.h"

#include "engine/core/clock.h"
#include "framework/audio/sound.h"
#include "player/player.h"
#include "screens/play/key_hint.h"
#include "voxel/behaviours/auto_connection_rails_voxel_events.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(TrainMountable)

using engine::vec3;
using Rails::Convoy;

namespace {
std::vector<Rails::Ends> EndsOf(const Dunmarl::AutoConnectionRailsVoxelEvents& rails,
                                std::uint8_t rotation) {
  std::vector<Rails::Ends> routes;
  const auto ends = rails.GetInOutDirections(rotation);
  // The directions are a flat list in which two neighbours make one route; a last one without a
  // partner is left out.
  for (std::size_t i = 0; i + 1 < ends.size(); i += 2)
    routes.push_back({Rails::Index(ends[i]), Rails::Index(ends[i + 1])});
  return routes;
}

/// Returns the routes through the rails in a cell. There are none below a low roof.
std::vector<Rails::Ends> RailsAt(Rails::Index cell) {
  const auto at = Dunmarl::Engine::PositionToVoxelInfo(cell.ToVector3());
  if (!at || Dunmarl::Engine::Traits[at.GetVoxel()].ordinary) return {};
  const auto* rails = at.GetVoxelType().Owner().Get<Dunmarl::AutoConnectionRailsVoxelEvents>();
  if (!rails) return {};
  const auto above = at.Next(Dunmarl::Direction::up);
  if (above && Dunmarl::Engine::Traits[above.GetVoxel()].solidHeight > 0.5f) return {};
  return EndsOf(*rails, at.GetVoxelRotation());
}

void PlayFrom(const engine::Object& source, const char* name, float volume, float range) {
  using Common::Managers::Audio::Sound;
  Sound sound = Sound::InTheWorld(engine::Load<engine::Sound>(engine::Join("Audio/", name)), range);
  sound.loudest = volume;
  sound.randomizePitch = 0.06f;
  sound.Play(&source);
}

constexpr float CouplingSlack = 0.3f;  // units between two cars at which they still couple
}  // namespace

// Coupling

std::vector<TrainMountable*> TrainMountable::Chain() const {
  // Stays empty until the car has a Convoy. Cars whose component is gone are left out, so an index
  // into this list can differ from one into Cars().
  std::vector<TrainMountable*> chain;
  if (convoy_)
    for (const auto& car : convoy_->Cars())
      if (car.vehicle) chain.push_back(car.vehicle);
  return chain;
}

std::size_t TrainMountable::IndexInTrain() const {
  // Needs a convoy_ that lists this car. Otherwise the result is the number of cars, which is no
  // valid index.
  const auto& cars = convoy_->Cars();
  return std::ranges::find(cars, this, [](auto& car) { return car.vehicle.Get(); }) - cars.begin();
}

float TrainMountable::Speed() const {
  if (!convoy_) return 0;
  // In a train that runs at 3, a car that faces the rear reports -3.
  return FacesRear() ? -convoy_->Speed() : convoy_->Speed();
}

void TrainMountable::BecomeOwnTrain() {
  convoy_ = std::make_shared<Convoy>(RailsAt, Convoy::Pose{Owner().Position(), Owner().Forward()},
                                     Convoy::Car{.length = length, .vehicle = *this});
}

/// Couples this wagon behind the last car of the engine's train, if it is within `slack` units of
/// the place where that wagon belongs.
bool TrainMountable::MountWagon(const TrainMountable& engine, float slack) {
  const Convoy::Car car{.length = length, .vehicle = *this};
  // The wagon has to lead its own train here, since its pose is read as that of car 0. If Couple
  // refuses, the wagon keeps its own Convoy.
  if (!engine.convoy_->Couple(RailsAt, car, convoy_->PoseOf(0), slack)) return false;
  convoy_ = engine.convoy_;
  PlayFrom(Owner(), "train_couple", 0.7f, 20);
  return true;
}

void TrainMountable::CoupleNeighbours() {
  if (followTrain) return;  // only an engine leads others
  const auto others = engine::FindAll<TrainMountable>();
  // Each coupled wagon moves the rear of the train, so the search starts over: a wagon that was
  // too far away before may fit now. It ends because a coupled wagon shares convoy_ and is passed
  // over.
  while (std::ranges::any_of(others, [&](TrainMountable* other) {
    return other->followTrain && other->convoy_ != convoy_ && other->Leads() &&
           other->MountWagon(*this, CouplingSlack);
  }))
    ;
}

// Placement and movement

void TrainMountable::Recall(const Common::Model::Settings& record) {
  VehicleController::Recall(record);
  // OnStart reads this, so a restored car skips the placing and the test for free rails.
  cameBack_ = true;
}

/// Couples a wagon that the player has just placed to the locomotive beside it. If the wagon stands
/// in front of a single locomotive, the locomotive turns round.
bool TrainMountable::Join(TrainMountable& engine) {
  const bool alone = engine.Chain().size() == 1;
  for (int side = 0; side < (alone ? 2 : 1); ++side) {
    // Only an engine without wagons may turn, because TurnAbout gives it a new Convoy and would
    // leave the wagons behind. If this second try fails too, the turn after the loop restores its
    // heading.
    if (side) engine.TurnAbout();
    if (!MountWagon(engine, length)) continue;
    auto& car = convoy_->Cars()[IndexInTrain()];
    // Without lag, OnStart puts the wagon right at its place in the train instead of letting it
    // catch up on the way.
    car.lag = 0;
    car.turned = false;
    return true;
  }
  if (alone) engine.TurnAbout();
  return false;
}

void TrainMountable::TurnAbout() {
  // The turn comes first, because the new Convoy takes its direction from the owner's heading.
  Owner().SetRotation(Owner().Rotation() * engine::FromEuler({0, 180, 0}));
  BecomeOwnTrain();
}

/// Puts a newly placed car on the track, facing where the player looks. Returns false if the rails
/// are taken.
bool TrainMountable::PlaceOnTrack() {
  // Only the horizontal part of the view counts, which keeps the car level when the player looks
  // down at the rails.
  if (const Player* player = Player::get())
    Owner().SetRotation(engine::LookRotation(player->Eyes().Forward() * vec3(1, 0, 1)));
  BecomeOwnTrain();
  const auto others = engine::FindAll<TrainMountable>();
  for (TrainMountable* other : others)
    if (followTrain && !other->followTrain && other->Leads() && Join(*other)) return true;
  // Tests the middle of each other car and two points just inside its ends: a length of 1.7 puts
  // them at -0.833, 0 and 0.833.
  return std::ranges::none_of(others, [&](const TrainMountable* other) {
    return other != this && std::ranges::any_of(std::array{-0.49f, 0.0f, 0.49f}, [&](float end) {
             return convoy_->Covers(other->Owner().ToWorld({0, 0, end * other->length}));
           });
  });
}

void TrainMountable::OnStart() {
  if (cameBack_) {
    BecomeOwnTrain();
  } else if (!PlaceOnTrack()) {
    return OnVehicleDestroy();
  }
  if (!convoy_->OnRails()) return;
  // A wagon that has joined a train isn't car 0, so the pose is looked up by its index.
  const auto pose = convoy_->PoseOf(IndexInTrain());
  Owner().SetPosition(pose.position);
  Owner().SetRotation(engine::LookRotation(pose.forward));
}

void TrainMountable::OnPhysicsStep() {
  VehicleController::OnPhysicsStep();
  // Without its first car, nothing would run the train. Each remaining car then starts its own
  // train, and a locomotive among them can couple the wagons again.
  if (!convoy_ || !convoy_->Cars()[0].vehicle) BecomeOwnTrain();
  // Only the leader does this, or the shared Convoy would advance once for each car.
  if (Leads()) Run();
  if (convoy_->OnRails())
    fallSpeed_ = 0;
  else
    Fall();
}

void TrainMountable::Fall() {
  using namespace Dunmarl;
  constexpr float Gravity = 20, MaxSpeed = 30;  // units a second²; units a second
  // The speed reaches its limit after 30 / 20 = 1.5 seconds.
  fallSpeed_ = std::min(fallSpeed_ + Gravity * engine::Clock::Delta(), MaxSpeed);
  const vec3 position = Owner().Position();
  const auto moved = Standing::Move(position, -engine::Up * fallSpeed_ * engine::Clock::Delta(),
                                    {.width = 0.8f, .height = 1.8f});
  if (moved.grounded) fallSpeed_ = 0;
  if (moved.feet != position) body().MovePosition(moved.feet);
}

void TrainMountable::Run() {
  const auto* driven = dynamic_cast<TrainMountable*>(Driven());
  const bool isDriven = driven && driven->convoy_ == convoy_ && !followTrain;
  float throttle = isDriven ? driven->steering().y : -convoy_->Speed();  // brakes without a driver
  // Steering is relative to the driver's car: forward in a car that faces the rear drives the
  // train in reverse.
  if (isDriven && driven->FacesRear()) throttle = -throttle;
  const float direction = throttle > 0 ? 1 : throttle < 0 ? -1 : 0;
  const bool stands = direction == 0 && convoy_->Speed() == 0;
  // A standing train gets past this line only every half second. The timer doesn't run while the
  // train moves.
  if (stands && (untilSearch_ -= engine::Clock::Delta()) > 0) return;
  untilSearch_ = 0.5f;

  // Cars behind a removed car, or behind a gap in the rails, become trains of their own.
  auto& cars = convoy_->Cars();
  // Everything from the first gap on is cut off. If car 2 of four is gone and the rails end at car
  // 3, whole is 2, and car 3 starts its own train.
  const auto gone = std::ranges::find(cars, nullptr, [](auto& car) { return car.vehicle.Get(); });
  auto whole = std::min<std::size_t>(gone - cars.begin(), convoy_->FirstLost(RailsAt));
  if (stands && Rails::Route::Through(RailsAt, Owner().Position(), Owner().Forward()).Empty())
    whole = 0;  // the rails below the first car were dug away
  for (const auto& car : convoy_->CutOff(whole))
    if (car.vehicle) car.vehicle->BecomeOwnTrain();

  if (stands) {
    // A new Convoy looks for rails again, so a car that has none finds those laid under it later.
    if (!convoy_->OnRails()) BecomeOwnTrain();
    return CoupleNeighbours();
  }
  std::vector<vec3> others;
  for (const TrainMountable* other : engine::FindAll<TrainMountable>())
    if (other->convoy_ && other->convoy_ != convoy_)
      for (float end : {-0.5f, 0.5f})
        others.push_back(other->Owner().ToWorld({0, 0, end * other->length}));
  const double before = convoy_->Distance();
  convoy_->Step(RailsAt, direction, engine::Clock::Delta(), others);
  // The train was held up, perhaps by a switch set against it. No car has to be placed, as the
  // distance is the same.
  if (convoy_->Distance() == before)
    return SetSwitch(direction > 0 ? Rails::Route::Front : Rails::Route::Back);
  // Coupling comes before placing, so that new wagons move with the train in this same step.
  CoupleNeighbours();
  PlaceCars();
}

/// If a switch blocks the train at that end, turns the switch so that the train can go on.
void TrainMountable::SetSwitch(Rails::Route::Side side) {
  using namespace Dunmarl;
  if (!convoy_->OnRails() || convoy_->GoesOn(RailsAt, side)) return;
  for (const Rails::Index cell : convoy_->Beyond(side)) {
    if (RailsAt(cell).empty()) continue;
    const VoxelInfo at = Engine::PositionToVoxelInfo(cell.ToVector3());
    const std::uint8_t rotation = at.GetVoxelRotation();
    // RailsAt found routes in this cell, so its voxel type has this component.
    const auto* set = at.GetVoxelType().Owner().Get<AutoConnectionRailsVoxelEvents>();
    for (const std::uint16_t shape : set->canSwitchTo) {
      const auto* other = Engine::GetVoxelType(shape).Owner().Get<AutoConnectionRailsVoxelEvents>();
      // Shows the track as if the switch already had the other shape, so each shape is tried
      // without changing the world.
      const Rails::Track turned = [&](Rails::Index index) {
        return index == cell ? EndsOf(*other, rotation) : RailsAt(index);
      };
      // The test of other must come first, because turned dereferences it. The first shape that
      // fits is taken, and one voxel changes at most.
      if (other && convoy_->GoesOn(turned, side))
        return void(Voxel::ChangeBlock(at, shape, rotation));
    }
  }
}

void TrainMountable::PlaceCars() {
  for (std::size_t i = 0; i < convoy_->Cars().size(); ++i) {
    TrainMountable* car = convoy_->Cars()[i].vehicle;
    const auto pose = convoy_->PoseOf(i);
    if (!car) continue;
    car->body().MovePosition(pose.position);
    car->body().MoveRotation(engine::LookRotation(pose.forward));
  }
}

// Sounds and models

void TrainMountable::Whistle() const { PlayFrom(Owner(), "train_whistle", 1, 80); }

void TrainMountable::OnDriver(bool sits) {
  if (!sits) return;
  const auto train = Chain();
  const TrainMountable& first = train.empty() ? *this : *train[0];
  if (first.followTrain) return ShowKeyHint("train.alone", "It needs a locomotive to pull it!");
  ShowKeyHint("train.keys", "W and S drive, Shift blows the whistle");
  first.Whistle();
}

void TrainMountable::OnFrame() {
  if (convoy_ && Speed() != 0) Roll();
  // The whistle sounds once for each press, as whistled_ remembers the button from the frame
  // before.
  const bool whistles = isInUse() && steering().isThrustHold;
  if (whistles && !whistled_) Whistle();
  whistled_ = whistles;
}

void TrainMountable::Roll() {
  // The engine puffs each time that it has rolled PuffSpacing units, and the wheels clack every
  // JointSpacing units.
  constexpr float PuffSpacing = 0.9f, JointSpacing = 3, WheelRadius = 0.25f;
  const float before = std::exchange(rolled_, rolled_ + Speed() * engine::Clock::Delta());
  // True if this frame crossed a multiple of the spacing, in either direction: from 2.9 to 3.1 the
  // floors for a spacing of 3 are 0 and 1.
  auto passed = [&](float spacing) {
    return std::floor(before / spacing) != std::floor(rolled_ / spacing);
  };
  // Distance divided by radius is the angle in radians: 0.25 units turn an axle by 1 radian, about
  // 57 degrees.
  for (engine::Object* axle : axles)
    if (axle) axle->SetLocalAngles({glm::degrees(rolled_ / WheelRadius), 0, 0});
  if (passed(JointSpacing)) PlayFrom(Owner(), "train_clack", 0.6f, 10);
  if (followTrain || !passed(PuffSpacing)) return;
  PlayFrom(Owner(), "train_puff", 0.8f, 40);
  if (smoke) smoke->Emit(2);
}
