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
  std::vector<Rails::Ends> ways;
  const auto ends = rails.GetInOutDirections(rotation);
  for (std::size_t i = 0; i + 1 < ends.size(); i += 2)
    ways.push_back({Rails::Index(ends[i]), Rails::Index(ends[i + 1])});
  return ways;
}

/// Rails under a low roof can't be used, either.
std::vector<Rails::Ends> RailsAt(Rails::Index cell) {
  const auto at = Dunmarl::Engine::PositionToVoxelInfo(cell.ToVector3());
  if (!at || Dunmarl::Engine::Traits[at.GetVoxel()].ordinary) return {};
  const auto* rails = at.GetVoxelType().Owner().Get<Dunmarl::AutoConnectionRailsVoxelEvents>();
  if (!rails) return {};
  const auto above = at.Next(Dunmarl::Direction::up);
  if (above && Dunmarl::Engine::Traits[above.GetVoxel()].solidHeight > 0.5f) return {};
  return EndsOf(*rails, at.GetVoxelRotation());
}

void PlayFrom(const engine::Object& place, const char* name, float loudest, float reaches) {
  using Common::Managers::Audio::Sound;
  Sound sound =
      Sound::InTheWorld(engine::Load<engine::Sound>(engine::Join("Audio/", name)), reaches);
  sound.loudest = loudest;
  sound.randomizePitch = 0.06f;
  sound.Play(&place);
}

constexpr float HooksReach = 0.3f;
}  // namespace

// Who belongs together

std::vector<TrainMountable*> TrainMountable::Chain() const {
  std::vector<TrainMountable*> chain;
  if (convoy_)
    for (const auto& car : convoy_->Cars())
      if (car.part) chain.push_back(car.part);
  return chain;
}

std::size_t TrainMountable::Place() const {
  const auto& cars = convoy_->Cars();
  return std::ranges::find(cars, this, [](auto& car) { return car.part.Get(); }) - cars.begin();
}

float TrainMountable::Speed() const {
  if (!convoy_) return 0;
  return LooksBack() ? -convoy_->Speed() : convoy_->Speed();
}

void TrainMountable::StandAlone() {
  convoy_ = std::make_shared<Convoy>(RailsAt, Convoy::Pose{Owner().Position(), Owner().Forward()},
                                     Convoy::Car{.length = length, .part = *this});
}

/// Couples this wagon behind the engine's last car, if it stands within `slack` of that place.
bool TrainMountable::MountWagon(const TrainMountable& engine, float slack) {
  const Convoy::Car car{.length = length, .part = *this};
  if (!engine.convoy_->Couple(RailsAt, car, convoy_->PoseOf(0), slack)) return false;
  convoy_ = engine.convoy_;
  PlayFrom(Owner(), "train_couple", 0.7f, 20);
  return true;
}

void TrainMountable::CoupleNeighbours() {
  if (followTrain) return;  // only an engine leads others
  const auto others = engine::FindAll<TrainMountable>();
  while (std::ranges::any_of(others, [&](TrainMountable* other) {
    return other->followTrain && other->convoy_ != convoy_ && other->Leads() &&
           other->MountWagon(*this, HooksReach);
  }))
    ;
}

// Life

void TrainMountable::Recall(const Common::Model::Settings& record) {
  VehicleController::Recall(record);
  cameBack_ = true;
}

/// A wagon that the player puts down joins the engine beside it, also before its nose: a lone
/// engine turns about for it.
bool TrainMountable::Join(TrainMountable& engine) {
  const bool alone = engine.Chain().size() == 1;
  for (int side = 0; side < (alone ? 2 : 1); ++side) {
    if (side) engine.TurnAbout();
    if (!MountWagon(engine, length)) continue;
    auto& car = convoy_->Cars()[Place()];
    car.lag = 0;
    car.turned = false;
    return true;
  }
  if (alone) engine.TurnAbout();
  return false;
}

void TrainMountable::TurnAbout() {
  Owner().SetRotation(Owner().Rotation() * engine::FromEuler({0, 180, 0}));
  StandAlone();
}

/// What the player puts down looks where he looks.
bool TrainMountable::FindRoom() {
  if (const Player* player = Player::get())
    Owner().SetRotation(engine::LookRotation(player->Eyes().Forward() * vec3(1, 0, 1)));
  StandAlone();
  const auto others = engine::FindAll<TrainMountable>();
  for (TrainMountable* other : others)
    if (followTrain && !other->followTrain && other->Leads() && Join(*other)) return true;
  return std::ranges::none_of(others, [&](const TrainMountable* other) {
    return other != this && std::ranges::any_of(std::array{-0.49f, 0.0f, 0.49f}, [&](float end) {
             return convoy_->Covers(other->Owner().ToWorld({0, 0, end * other->length}));
           });
  });
}

void TrainMountable::OnStart() {
  if (cameBack_) {
    StandAlone();
  } else if (!FindRoom()) {
    return OnVehicleDestroy();
  }
  if (!convoy_->OnRails()) return;
  const auto pose = convoy_->PoseOf(Place());
  Owner().SetPosition(pose.position);
  Owner().SetRotation(engine::LookRotation(pose.forward));
}

void TrainMountable::OnPhysicsStep() {
  VehicleController::OnPhysicsStep();
  if (!convoy_ || !convoy_->Cars()[0].part) StandAlone();
  if (Leads()) Run();
  if (convoy_->OnRails())
    falls_ = 0;
  else
    Fall();
}

void TrainMountable::Fall() {
  using namespace Dunmarl;
  constexpr float Gravity = 20, Fastest = 30;
  falls_ = std::min(falls_ + Gravity * engine::Clock::Delta(), Fastest);
  const vec3 place = Owner().Position();
  const auto moved = Standing::Move(place, -engine::Up * falls_ * engine::Clock::Delta(),
                                    {.width = 0.8f, .height = 1.8f});
  if (moved.grounded) falls_ = 0;
  if (moved.feet != place) body().MovePosition(moved.feet);
}

void TrainMountable::Run() {
  const auto* driven = dynamic_cast<TrainMountable*>(Driven());
  const bool isDriven = driven && driven->convoy_ == convoy_ && !followTrain;
  float wish = isDriven ? driven->steering().y : -convoy_->Speed();  // else it brakes
  if (isDriven && driven->LooksBack()) wish = -wish;
  const float pull = wish > 0 ? 1 : wish < 0 ? -1 : 0;
  const bool stands = pull == 0 && convoy_->Speed() == 0;
  if (stands && (untilLook_ -= engine::Clock::Delta()) > 0) return;
  untilLook_ = 0.5f;

  // Whoever was taken away leaves a gap, and the rest behind it.
  auto& cars = convoy_->Cars();
  const auto gone = std::ranges::find(cars, nullptr, [](auto& car) { return car.part.Get(); });
  auto whole = std::min<std::size_t>(gone - cars.begin(), convoy_->FirstLost(RailsAt));
  if (stands && Rails::Way::Through(RailsAt, Owner().Position(), Owner().Forward()).Empty())
    whole = 0;  // its own rails were dug away
  for (const auto& car : convoy_->CutOff(whole))
    if (car.part) car.part->StandAlone();

  if (stands) {
    if (!convoy_->OnRails()) StandAlone();
    return CoupleNeighbours();
  }
  std::vector<vec3> others;
  for (const TrainMountable* other : engine::FindAll<TrainMountable>())
    if (other->convoy_ && other->convoy_ != convoy_)
      for (float end : {-0.5f, 0.5f})
        others.push_back(other->Owner().ToWorld({0, 0, end * other->length}));
  const double before = convoy_->Distance();
  convoy_->Step(RailsAt, pull, engine::Clock::Delta(), others);
  if (convoy_->Distance() == before)
    return SetSwitch(pull > 0 ? Rails::Way::Front : Rails::Way::Back);
  CoupleNeighbours();
  PlaceCars();
}

/// Whoever stands before a switch that is set against him turns it without getting out.
void TrainMountable::SetSwitch(Rails::Way::Side side) {
  using namespace Dunmarl;
  if (!convoy_->OnRails() || convoy_->GoesOn(RailsAt, side)) return;
  for (const Rails::Index cell : convoy_->Beyond(side)) {
    if (RailsAt(cell).empty()) continue;
    const VoxelInfo at = Engine::PositionToVoxelInfo(cell.ToVector3());
    const std::uint8_t rotation = at.GetVoxelRotation();
    const auto* set = at.GetVoxelType().Owner().Get<AutoConnectionRailsVoxelEvents>();
    for (const std::uint16_t shape : set->canSwitchTo) {
      const auto* other = Engine::GetVoxelType(shape).Owner().Get<AutoConnectionRailsVoxelEvents>();
      const Rails::Track turned = [&](Rails::Index place) {
        return place == cell ? EndsOf(*other, rotation) : RailsAt(place);
      };
      if (other && convoy_->GoesOn(turned, side))
        return void(Voxel::ChangeBlock(at, shape, rotation));
    }
  }
}

void TrainMountable::PlaceCars() {
  for (std::size_t i = 0; i < convoy_->Cars().size(); ++i) {
    TrainMountable* car = convoy_->Cars()[i].part;
    const auto pose = convoy_->PoseOf(i);
    if (!car) continue;
    car->body().MovePosition(pose.position);
    car->body().MoveRotation(engine::LookRotation(pose.forward));
  }
}

// What is seen and heard of it

void TrainMountable::Whistle() const { PlayFrom(Owner(), "train_whistle", 1, 80); }

void TrainMountable::OnDriver(bool sits) {
  if (sits) ShowKeyHint("train.keys", "W and S drive, Shift blows the whistle");
  if (sits && !Chain().empty() && !Chain()[0]->followTrain) Chain()[0]->Whistle();
}

void TrainMountable::OnFrame() {
  if (convoy_ && Speed() != 0) Roll();
  const bool pulls = isInUse() && steering().isThrustHold;
  if (pulls && !whistles_) Whistle();
  whistles_ = pulls;
}

void TrainMountable::Roll() {
  constexpr float Stroke = 0.9f, Joints = 3, WheelRadius = 0.25f;
  const float before = std::exchange(rolled_, rolled_ + Speed() * engine::Clock::Delta());
  auto passed = [&](float every) {
    return std::floor(before / every) != std::floor(rolled_ / every);
  };
  for (engine::Object* axle : axles)
    if (axle) axle->SetLocalAngles({glm::degrees(rolled_ / WheelRadius), 0, 0});
  if (passed(Joints)) PlayFrom(Owner(), "train_clack", 0.6f, 10);
  if (followTrain || !passed(Stroke)) return;
  PlayFrom(Owner(), "train_puff", 0.8f, 40);
  if (smoke) smoke->Emit(2);
}
