#include "mobs/human_mob.h"

#include "engine/core/utf.h"
#include "framework/config/translations_manager.h"
#include "mobs/horizontal.h"
#include "mobs/nodes.h"
#include "mobs/pets/pet_reactions.h"
#include "mobs/voice.h"
#include "player/dressup/dressup_clothes_placement.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"

REGISTER_COMPONENT(HumanMob)

using namespace Common::BehaviourTrees;
using engine::vec3;

namespace {
constexpr const char *Seed = "seed", *Outfit = "outfitIndex", *Flower = "hasFlower";
constexpr float WithinEarshot = 2.6f;

float Apart(const Mob& one, const Mob& other) {
  return glm::distance(one.groundPosition(), other.groundPosition());
}

/// Of those that one draws for the same person, each has to be drawn apart.
float Luck(float seed, float which) { return glm::fract(seed * which); }

class LookAtCompanyNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override {
    const HumanMob* company = static_cast<HumanMob&>(mob).company();
    if (company) mob.LookAt(company->HeadPosition());
    Answer(company);
  }
};

/// On the ground, for the night.
class RestNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override {
    const bool sits = static_cast<HumanMob&>(mob).rests() && mob.grounded();
    status = sits ? Status::RUNNING : Status::FAILURE;
    if (mob.animator()) mob.animator()->SetBool("resting", sits);
  }
};

/// Out of the way of who comes.
class StepAsideNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override {
    constexpr float Aside = 2.2f;
    const Player* player = Player::get();
    if (!player || mob.navigator()->moving()) return;
    const vec3 across = player->Owner().Right();
    const float side = glm::dot(mob.groundPosition() - player->Feet(), across) < 0 ? -1 : 1;
    mob.navigator()->speed = static_cast<HumanMob&>(mob).wanderSpeed * 1.5f;
    mob.navigator()->SetDestination(mob.groundPosition() + across * side * Aside);
  }
};

/// As long as it lasts.
class TalkNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override {
    constexpr float TurnsBy = 240;  // degrees a second
    auto& person = static_cast<HumanMob&>(mob);
    const HumanMob* company = person.company();
    status = company ? Status::RUNNING : Status::FAILURE;
    if (!company) return;
    const vec3 way = company->groundPosition() - mob.groundPosition();
    person.TurnTowards(Horizontal(way), TurnsBy * engine::Clock::PhysicsDelta());
    if (engine::Clock::Time() < speaksAgain_) return;
    if (speaksAgain_ > 0) person.Speak(engine::Random::Value() < 0.6f ? "talk" : "nod");
    speaksAgain_ = engine::Clock::Time() + engine::Random::Range(2.0f, 6.0f);
  }

 private:
  double speaksAgain_ = 0;
};

/// Goes to somebody who stands near, and begins a talk.
class VisitNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override {
    auto& person = static_cast<HumanMob&>(mob);
    status = Status::FAILURE;
    if (!host_) {
      host_ = Choose();
      if (!host_) return;
      mob.navigator()->speed = person.wanderSpeed;
      mob.navigator()->SetDestination(host_->groundPosition());
    }
    if (mob.navigator()->moving()) {
      status = Status::RUNNING;
      return;
    }
    const engine::Ref<HumanMob> host = std::exchange(host_, nullptr);
    if (Apart(mob, *host) < WithinEarshot && !host->navigator()->moving()) person.TalkWith(*host);
  }

 private:
  HumanMob* Choose() const {
    constexpr float Sees = 12;
    constexpr int Most = 2;  // who listen to one
    HumanMob* nearest = nullptr;
    const auto people = engine::FindAll<HumanMob>();
    for (HumanMob* other : people) {
      if (other == &mob || other->IsTamed() || other->navigator()->moving() ||
          Apart(mob, *other) > (nearest ? Apart(mob, *nearest) : Sees))
        continue;
      const auto listens = [&](const HumanMob* third) { return third->company() == other; };
      if (std::ranges::count_if(people, listens) < Most) nearest = other;
    }
    return nearest;
  }

  engine::Ref<HumanMob> host_;
};
}  // namespace

// Looks

void HumanMob::Init(float random) {
  seed_ = random;
  SetSkin(FindRandomSkin(random));
  if (auto* voice = Owner().Get<Voice>())
    voice->pitch = (currentGender() == Skin::Gender::FEMALE ? 1.2f : 0.85f) +
                   engine::Lerp(-0.12f, 0.12f, Luck(random, 337));
  if (auto* hair = Owner().GetInChildren<DressupClothesPlacement>())
    hair->hairChoice = Luck(random, 71);
}

int HumanMob::FindRandomSkin(float random) {
  const SkinList* skins = SkinList::instance();
  if (!skins) return -1;
  const int last = int(skins->possibleSkins.size()) - 1;
  float left = skins->sumOfWeights() * random;
  int index = -1;
  while (left >= 0 && index < last) {
    const auto& weights = skins->genderProbabilities();
    const auto weight = weights.find(skins->possibleSkins[++index].gender);
    left -= weight == weights.end() ? 0 : weight->second;
  }
  return index;
}

void HumanMob::SetSkin(int index) {
  auto* figure = Owner().GetInChildren<PlayerGraphic>();
  if (!figure || index < 0) return;
  figure->SetWholeBodyl(index);
  skinIndex_ = index;
}

void HumanMob::OnStart() {
  AnimalMob::OnStart();
  if (skinIndex_ < 0) Init(engine::Random::Value());
}

Skin::Gender HumanMob::currentGender() const {
  const SkinList* skins = SkinList::instance();
  const bool isKnown = skins && skinIndex() < std::ssize(skins->possibleSkins);
  return isKnown ? skins->possibleSkins[skinIndex()].gender : Skin::Gender::MALE;
}

std::string HumanMob::Name() const {
  if (names.empty()) return KindName();
  const std::string& name = names[std::size_t(Luck(seed_, 1009) * float(names.size()))];
  return Common::Managers::TranslationsManager::GetText("person.name." + engine::Utf::ToLower(name),
                                                        name);
}

// What is remembered of a friend

void HumanMob::Remember(Common::Model::Settings& record) const {
  record.SetFloat(Seed, seed_);
  record.SetInt(Outfit, skinIndex());
  record.SetBool(Flower, holdsFlower_);
}

void HumanMob::Recall(const Common::Model::Settings& record) {
  Init(record.GetFloat(Seed, 0));
  SetSkin(record.GetInt(Outfit, skinIndex()));  // also when there are more skins now
  if (record.GetBool(Flower, false)) HoldFlower();
}

bool HumanMob::IsRemembered(float seed) {
  using Common::Managers::Manager;
  const STModule* friends =
      Manager::Contains<STManager>() ? Manager::Get<STManager>().Module("pets") : nullptr;
  return friends && friends->IsAway([&](const STModule::Record::SerializableSettings& record) {
    const auto his = record.floats.find(Seed);
    return his != record.floats.end() && his->second == seed;
  });
}

// Company

void HumanMob::TalkWith(HumanMob& other) {
  const double now = engine::Clock::Time();
  talksUntil_ = now + engine::Random::Range(12.0f, 30.0f);
  company_ = other;
  if (other.company()) return;
  other.company_ = *this;
  other.talksUntil_ = talksUntil_ + 1;
}

HumanMob* HumanMob::company() const {
  return company_ && engine::Clock::Time() < talksUntil_ && Apart(*this, *company_) < WithinEarshot
             ? company_
             : nullptr;
}

// The player

void HumanMob::Listen() {
  constexpr float Seconds = 3;
  const Player* player = Player::get();
  if (!player) return;
  DisableBehaviourTree(Seconds);
  navigator()->ForceEndMovement();
  LookAt(player->Eyes().Position());
  StartRoutine(TurnTo(player->Feet()));
}

engine::Routine HumanMob::TurnTo(vec3 place) {
  constexpr float Seconds = 0.5f, TurnsBy = 400;  // degrees a second
  const vec3 way = place - groundPosition();
  for (float passed = 0; passed < Seconds; passed += engine::Clock::Delta()) {
    TurnTowards(Horizontal(way), TurnsBy * engine::Clock::Delta());
    co_await engine::NextFrame();
  }
}

void HumanMob::HoldFlower() {
  auto* figure = Owner().GetInChildren<PlayerGraphic>();
  if (!figure || !figure->holdingPivot || std::exchange(holdsFlower_, true)) return;
  figure->UnGrab();
  if (engine::Object* held = engine::Instantiate("people/flower")) figure->Grab(*held);
}

void HumanMob::DropFlower() {
  if (!std::exchange(holdsFlower_, false)) return;
  PlayerGraphic& figure = *Owner().GetInChildren<PlayerGraphic>();
  figure.UnGrab();
  PetReactions::ShowParticles("FlowerParticles", Owner(),
                              Owner().ToLocal(figure.holdingPivot->Position()), 0);
}

void HumanMob::Rest(bool rests) {
  if (std::exchange(rests_, rests) == rests) return;
  if (rests) navigator()->ForceEndMovement();
}

void HumanMob::TurnTowards(vec3 way, float degrees) {
  if (glm::length(way) < 0.1f) return;
  Owner().SetRotation(engine::RotateTowards(
      Owner().Rotation(), engine::LookRotation(engine::Normalized(way)), degrees));
}

Mob::Top HumanMob::ConstructTopParallelNode() {
  if (animator()) animator()->SetBool("resting", false);
  if (logic != AnimalLogic::WANDER) return AnimalMob::ConstructTopParallelNode();
  constexpr float Notices = 5.5f;
  auto top = Make<ParallelNode>();
  top->Add(Make<SelectorNode>(
      Make<SequenceNode>(Make<IsPlayerCloseNode>(*this, Notices), Make<LookAtPlayerNode>(*this)),
      Make<LookAtCompanyNode>(*this), Make<LookRandomlyNode>(*this)));
  if (Owner().Get<Health>()) top->Add(ConstructDieBehaviour());
  auto pause = [&] { return Make<WaitNode>(wanderWaitFrom, wanderWaitTo); };
  top->Add(Make<SelectorNode>(
      Make<RestNode>(*this),
      Make<SequenceNode>(Make<IsPlayerRushingPastNode>(*this, startleDistance),
                         Make<StepAsideNode>(*this)),
      Make<TalkNode>(*this),
      Make<LoopNode>(pause(), Make<VisitNode>(*this), pause(),
                     Make<SetDestinationRandomNode>(*this, wanderDistanceFrom, wanderDistanceTo),
                     Make<GoToDestinationNode>(*this, wanderSpeed))));
  return top;
}
