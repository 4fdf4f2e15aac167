/*
 * Gives people their looks, names, conversations and reactions to the player. A single random seed
 * determines skin, voice, hair and name, so a stored friend can be rebuilt from a few values. The
 * behaviour tree built at the end moves the gaze in parallel with the body, and its nodes read the
 * person's state through company() and rests(). Conversations start when one person has walked to
 * another, and end by themselves when time runs out or the two are too far apart.
 */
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
// These keys are part of the stored records. If one is renamed, Recall falls back to its default
// for older records, and IsRemembered no longer finds the seed in them.
constexpr const char *Seed = "seed", *Outfit = "outfitIndex", *Flower = "hasFlower";
constexpr float TalkDistance = 2.6f;  // units between two people within which they can talk

float Distance(const Mob& first, const Mob& other) {
  return glm::distance(first.groundPosition(), other.groundPosition());
}

/// Derives a further random number, 0..1, from a person's seed. Each use needs a factor of its own.
float Hash(float seed, float factor) { return glm::fract(seed * factor); }

// Turns only the gaze to the partner's head. TalkNode turns the body in the other branch of the
// tree.
class LookAtCompanyNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override {
    const HumanMob* company = static_cast<HumanMob&>(mob).company();
    if (company) mob.LookAt(company->HeadPosition());
    Answer(company);
  }
};

/// Sits on the ground while the person rests for the night.
class RestNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override {
    // A person in the air doesn't sit down until he has landed.
    const bool sits = static_cast<HumanMob&>(mob).rests() && mob.grounded();
    // RUNNING keeps the selector on this node, so a resting person neither steps aside, talks nor
    // wanders. The animator is also told when he doesn't sit, which makes him stand up again.
    status = sits ? Status::RUNNING : Status::FAILURE;
    if (mob.animator()) mob.animator()->SetBool("resting", sits);
  }
};

/// Walks a few steps out of the way of a player who runs past.
class StepAsideNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override {
    constexpr float StepDistance = 2.2f;  // units that the person steps aside
    const Player* player = Player::get();
    // Somebody who is already walking isn't redirected, so a step aside is finished before another
    // one can begin.
    if (!player || mob.navigator()->moving()) return;
    const vec3 right = player->Owner().Right();
    // The sign tells on which side of the player the person stands, and he moves farther out on
    // that side. For example, a person 1 unit to the left ends up 3.2 units to the left.
    const float side = glm::dot(mob.groundPosition() - player->Feet(), right) < 0 ? -1 : 1;
    mob.navigator()->speed = static_cast<HumanMob&>(mob).wanderSpeed * 1.5f;
    mob.navigator()->SetDestination(mob.groundPosition() + right * side * StepDistance);
  }
};

/// Faces the conversation partner, and speaks now and then. Fails without a conversation.
class TalkNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override {
    constexpr float TurnSpeed = 240;  // degrees a second by which the person turns to the partner
    auto& person = static_cast<HumanMob&>(mob);
    const HumanMob* company = person.company();
    status = company ? Status::RUNNING : Status::FAILURE;
    if (!company) return;
    const vec3 direction = company->groundPosition() - mob.groundPosition();
    // Without the height difference the person stays upright when the partner stands higher or
    // lower.
    person.TurnTowards(Horizontal(direction), TurnSpeed * engine::Clock::PhysicsDelta());
    if (engine::Clock::Time() < nextSpeech_) return;
    // On the first update nextSpeech_ is 0, so the person only schedules his first words, 2 to 6
    // seconds later.
    if (nextSpeech_ > 0) person.Speak(engine::Random::Value() < 0.6f ? "talk" : "nod");
    nextSpeech_ = engine::Clock::Time() + engine::Random::Range(2.0f, 6.0f);
  }

 private:
  double nextSpeech_ = 0;
};

/// Walks to a person who stands nearby, and starts a conversation.
class VisitNode : public MobNode {
 public:
  using MobNode::MobNode;
  // Spans many updates: the first one chooses a host and sets off, the next ones report RUNNING
  // during the walk, and the last one tries to start the conversation. It reports FAILURE even if
  // that worked, since TalkNode comes earlier in the selector and carries the conversation from
  // then on.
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
    // The host is forgotten whether or not a conversation starts, so the next visit chooses anew.
    // He may have walked away in the meantime, hence the second check of distance and movement.
    const engine::Ref<HumanMob> host = std::exchange(host_, nullptr);
    if (Distance(mob, *host) < TalkDistance && !host->navigator()->moving()) person.TalkWith(*host);
  }

 private:
  HumanMob* Choose() const {
    constexpr float MaxDistance = 12;  // units within which the person looks for somebody to visit
    constexpr int MaxListeners = 2;    // the maximum number of people who listen to the same person
    HumanMob* nearest = nullptr;
    const auto people = engine::FindAll<HumanMob>();
    for (HumanMob* other : people) {
      // The limit shrinks from MaxDistance to the distance of the best candidate so far, so
      // listeners are counted only for people who are at least as near.
      if (other == &mob || other->IsTamed() || other->navigator()->moving() ||
          Distance(mob, *other) > (nearest ? Distance(mob, *nearest) : MaxDistance))
        continue;
      // Two people in conversation have one listener each, so a third can join one of them. That
      // one then has two listeners and is passed over.
      const auto listens = [&](const HumanMob* third) { return third->company() == other; };
      if (std::ranges::count_if(people, listens) < MaxListeners) nearest = other;
    }
    return nearest;
  }

  engine::Ref<HumanMob> host_;
};
}  // namespace

// Looks

void HumanMob::Init(float random) {
  // The skin must be set before the voice, because currentGender() reads it. The pitch is 1.08 to
  // 1.32 for women and 0.73 to 0.97 otherwise.
  seed_ = random;
  SetSkin(FindRandomSkin(random));
  if (auto* voice = Owner().Get<Voice>())
    voice->pitch = (currentGender() == Skin::Gender::FEMALE ? 1.2f : 0.85f) +
                   engine::Lerp(-0.12f, 0.12f, Hash(random, 337));
  if (auto* hair = Owner().GetInChildren<DressupClothesPlacement>())
    hair->hairChoice = Hash(random, 71);
}

int HumanMob::FindRandomSkin(float random) {
  const SkinList* skins = SkinList::instance();
  if (!skins) return -1;
  const int last = int(skins->possibleSkins.size()) - 1;
  // Walks through the skins and subtracts their weights until the rest is negative. With weights
  // 1, 1 and 2 and a random number of 0.5, the rest goes 2, 1, 0, -2, which picks index 2. The
  // check against `last` stops at the final skin if the number is 1, and gives -1 for an empty
  // list. A gender without a weight counts as 0.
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
  // Without a figure the index stays unchanged, so skinIndex_ tells which skin was really applied.
  if (!figure || index < 0) return;
  figure->SetWholeBodyl(index);
  skinIndex_ = index;
}

void HumanMob::OnStart() {
  AnimalMob::OnStart();
  // A person who already got a skin from Init or Recall keeps it.
  if (skinIndex_ < 0) Init(engine::Random::Value());
}

Skin::Gender HumanMob::currentGender() const {
  const SkinList* skins = SkinList::instance();
  const bool isKnown = skins && skinIndex() < std::ssize(skins->possibleSkins);
  return isKnown ? skins->possibleSkins[skinIndex()].gender : Skin::Gender::MALE;
}

std::string HumanMob::Name() const {
  if (names.empty()) return KindName();
  // Hash stays below 1, so the index stays within the list: with 10 names, 0.37 gives index 3. A
  // change to the list can rename people who have already been stored.
  const std::string& name = names[std::size_t(Hash(seed_, 1009) * float(names.size()))];
  return Common::Managers::TranslationsManager::GetText("person.name." + engine::Utf::ToLower(name),
                                                        name);
}

// Storing a friend

void HumanMob::Remember(Common::Model::Settings& record) const {
  // Voice, hair and name aren't stored, as Recall derives them from the seed again.
  record.SetFloat(Seed, seed_);
  record.SetInt(Outfit, skinIndex());
  record.SetBool(Flower, holdsFlower_);
}

void HumanMob::Recall(const Common::Model::Settings& record) {
  // Init comes first because it also picks a skin, which the stored one then replaces.
  Init(record.GetFloat(Seed, 0));
  // The skin is stored, because the seed would pick another one after an update with more skins.
  SetSkin(record.GetInt(Outfit, skinIndex()));
  if (record.GetBool(Flower, false)) HoldFlower();
}

bool HumanMob::IsRemembered(float seed) {
  using Common::Managers::Manager;
  const STModule* friends =
      Manager::Contains<STManager>() ? Manager::Get<STManager>().Module("pets") : nullptr;
  // The exact comparison of floats works because the stored seed is a copy and isn't calculated
  // again.
  return friends && friends->IsAway([&](const STModule::Record::SerializableSettings& record) {
    const auto stored = record.floats.find(Seed);
    return stored != record.floats.end() && stored->second == seed;
  });
}

// Conversations

void HumanMob::TalkWith(HumanMob& other) {
  const double now = engine::Clock::Time();
  talksUntil_ = now + engine::Random::Range(12.0f, 30.0f);
  company_ = other;
  // If the other person already has company, he keeps his partner and this one merely listens.
  // Otherwise both are linked, and the other's time ends a second later, for example after 21
  // seconds instead of 20.
  if (other.company()) return;
  other.company_ = *this;
  other.talksUntil_ = talksUntil_ + 1;
}

HumanMob* HumanMob::company() const {
  // The conversation's end is worked out on each call, so no step has to clear company_. The link
  // may be one-sided: a listener's company can have another partner.
  return company_ && engine::Clock::Time() < talksUntil_ &&
                 Distance(*this, *company_) < TalkDistance
             ? company_
             : nullptr;
}

// Reactions to the player

void HumanMob::Listen() {
  // The person stands still and looks at the player for this many seconds.
  constexpr float ListenTime = 3;
  const Player* player = Player::get();
  if (!player) return;
  // The tree is paused so that its nodes don't turn the person away or send him off. The walk
  // already under way has to be ended separately.
  DisableBehaviourTree(ListenTime);
  navigator()->ForceEndMovement();
  LookAt(player->Eyes().Position());
  StartRoutine(TurnTo(player->Feet()));
}

engine::Routine HumanMob::TurnTo(vec3 point) {
  // The person turns for Duration seconds, by at most TurnSpeed degrees a second.
  constexpr float Duration = 0.5f, TurnSpeed = 400;
  // The direction is fixed at the start, so the person doesn't follow a player who walks on. In
  // half a second he can turn 200 degrees, enough for a full about-turn.
  const vec3 direction = point - groundPosition();
  for (float elapsed = 0; elapsed < Duration; elapsed += engine::Clock::Delta()) {
    TurnTowards(Horizontal(direction), TurnSpeed * engine::Clock::Delta());
    co_await engine::NextFrame();
  }
}

void HumanMob::HoldFlower() {
  auto* figure = Owner().GetInChildren<PlayerGraphic>();
  // The exchange comes last in the condition, so holdsFlower_ becomes true only if there is a
  // figure with a pivot. DropFlower relies on this when it uses both without a check.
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
  // Repeated calls with the same value do nothing. The sitting itself is left to RestNode, which
  // reads the flag.
  if (std::exchange(rests_, rests) == rests) return;
  if (rests) navigator()->ForceEndMovement();
}

void HumanMob::TurnTowards(vec3 direction, float degrees) {
  // So short a vector gives no reliable direction, and one of length zero can't be normalised.
  if (glm::length(direction) < 0.1f) return;
  Owner().SetRotation(engine::RotateTowards(
      Owner().Rotation(), engine::LookRotation(engine::Normalized(direction)), degrees));
}

Mob::Top HumanMob::ConstructTopParallelNode() {
  // Clears the pose that an earlier tree may have left behind, since the tree for other logics
  // isn't given a RestNode here.
  if (animator()) animator()->SetBool("resting", false);
  if (logic != AnimalLogic::WANDER) return AnimalMob::ConstructTopParallelNode();
  constexpr float NoticeDistance = 5.5f;  // units within which a person looks at the player
  auto top = Make<ParallelNode>();
  // The first child that applies controls the gaze: a near player comes before the conversation
  // partner, and random glances come last.
  top->Add(Make<SelectorNode>(Make<SequenceNode>(Make<IsPlayerCloseNode>(*this, NoticeDistance),
                                                 Make<LookAtPlayerNode>(*this)),
                              Make<LookAtCompanyNode>(*this), Make<LookRandomlyNode>(*this)));
  if (Owner().Get<Health>()) top->Add(ConstructDieBehaviour());
  // Each call makes a new WaitNode, because the loop below needs two separate ones.
  auto pause = [&] { return Make<WaitNode>(wanderWaitFrom, wanderWaitTo); };
  // The order is the priority: rest comes before stepping aside, that before a conversation, and
  // the wandering loop runs only when none of them applies.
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
