#include "mobs/pets/pettable.h"

#include "common/core/fill_in.h"
#include "common/core/json.h"
#include "common/scene/timed.h"
#include "engine/core/clock.h"
#include "engine/graphics/particles.h"
#include "framework/audio/mixers_manager.h"
#include "interactive/pickups.h"
#include "mobs/horizontal.h"
#include "mobs/mob_navigator.h"
#include "mobs/pets/pet_manager.h"
#include "mobs/pets/pet_unlocked_notification.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/player.h"
#include "ports/factions.h"
#include "ports/hospital.h"
#include "ports/pet_eggs.h"
#include "ports/quests.h"
#include "screens/play/play.h"
#include "screens/popups/generic_popup_state.h"
#include "voxel/core/engine.h"

REGISTER_COMPONENT(Pettable)

using Dunmarl::VoxelInfo;
using engine::vec3;
using Logic = AnimalMob::AnimalLogic;
using Common::Managers::Manager;
using Gameplay::Audio::MixersManager;

namespace {
constexpr const char *Id = "id", *Trust = "tame", *FollowsPlayer = "isFollowing",
                     *Chosen = "isSpecialPet", *LastEgg = "lastEggTime", *Lines = "chatbotHistory";
}  // namespace

Pettable::Speciality Pettable::speciality() const {
  return searchingForVoxel == SearchingForVoxel::NONE ? Speciality::MOUNTABLE
                                                      : Speciality::SEARCHING;
}

bool Pettable::canFollow() const { return !Owner().Get<SwimmingMobNavigator>(); }

bool Pettable::isSpecialPet() const { return id_ && Manager::Get<PetManager>().chosenId() == id_; }

void Pettable::OnCreated() {
  mob_ = Owner().Get<AnimalMob>();
  baseLogic_ = mob().logic;
}

HumanMob* Pettable::person() const { return dynamic_cast<HumanMob*>(mob_.Get()); }

void Pettable::TryBePatient() {
  if (!isSpecialPet() && !hatched) Hospital::get().AddPatient(Owner());
}

// Taming

void Pettable::Tame() {
  tameValue_ = std::min(tameValue_ + TAME_PER_CLICK, tameMaxValue);
  Enjoy();
  if (auto* somebody = person()) return Ask(*somebody);
  if (tamed()) return TryToSpawnEgg();
  Quests::get().OnPetThePet();
  if (tameValue_ < tameMaxValue) return RunAway();
  OnTamed();
}

void Pettable::RunAway() {
  constexpr float Seconds = 3;
  const Player* player = Player::get();
  if (!player) return;
  const vec3 away = Horizontal(mob().groundPosition() - player->Feet());
  if (glm::length(away) >= runAwayDistance) return;
  mob().DisableBehaviourTree(Seconds);
  mob().navigator()->speed = mob().runSpeed;
  mob().navigator()->SetDestination(mob().groundPosition() - away +
                                    runAwayDistance * engine::Normalized(away));
}

/// People want to know the player a little first.
void Pettable::Ask(HumanMob& somebody) {
  Quests::get().OnPetHuman(somebody.Number());
  somebody.Hold(false);
  if (tamed()) return somebody.Speak("wave");
  constexpr float Forgotten = 1;  // since he was asked first
  if (tameValue_ < tameMaxValue - Forgotten) return somebody.Decline();
  if (Factions::get().Recruit(Owner())) return;
  AskForFriendship();
}

/// In the same frame: hearts, a voice, a little hop.
void Pettable::Enjoy() {
  constexpr float Hop = 2.6f, Listens = 2.5f;  // units a second, seconds
  const engine::Bounds space = mob().relativeBounds();
  ShowHearts(Owner(),
             space.center + engine::Up * space.size.y * (PARTICLE_SPAWNED_AT_HEIGHT - 0.5f));
  MixersManager::Play("pet_stroked");
  const Player* player = Player::get();
  if (auto* somebody = person()) return somebody->Listen();
  if (mob().mountMode() || !player) return;
  mob().DisableBehaviourTree(Listens);
  mob().navigator()->ForceEndMovement();
  mob().LookAt(player->Eyes().Position());
  if (mob().grounded() && mob().useGravity) mob().SetVelocity(engine::Up * Hop);
}

void Pettable::ShowHearts(engine::Object& parent, vec3 place) const {
  engine::Object* hearts = engine::Instantiate("effects/" + customParticlesTemplateName, &parent);
  if (!hearts) return;
  hearts->SetLocalPosition(place);
  hearts->GetOrAdd<Common::Behaviours::DestroyAfter>().delay = 4;
  if (auto* particles = hearts->Get<engine::ParticleSystem>())
    particles->rate = tameValue_ >= tameMaxValue
                          ? 10
                          : 6 * engine::Clamp01((tameValue_ - TAME_PER_CLICK) / tameMaxValue);
}

bool Pettable::TrustMore(float by) {
  const float before = std::exchange(tameValue_, std::min(tameValue_ + by, tameMaxValue));
  return !tamed() && before < tameMaxValue && tameValue_ == tameMaxValue;
}

void Pettable::DanceTame(engine::Object& pivot, vec3 localPosition) {
  TrustMore(TAME_PER_DANCE);
  ShowHearts(pivot, localPosition);
}

void Pettable::RememberLine(RememberedChatMessage line) {
  constexpr std::size_t Most = 20;
  chatbotHistory_.push_back(std::move(line));
  if (chatbotHistory_.size() > Most) chatbotHistory_.erase(chatbotHistory_.begin());
}

void Pettable::ForgetAllLines() {
  for (Pettable* pet : engine::FindAll<Pettable>()) pet->chatbotHistory_.clear();
  Manager::Get<STManager>().Module("pets")->ForgetEverywhere(Lines);
}

void Pettable::DanceFail() { tameValue_ = std::max(tameValue_ + TAME_PER_DANCE_FAIL, 0.0f); }

/// Who is asked remembers it: the next kind word asks again.
void Pettable::AskForFriendship() {
  using Popup = States::GenericPopupStateStartParameter;
  using Common::Managers::StateMachineManager;
  auto question = std::make_shared<Popup>();
  question->configureMessage = [name = person()->Name()](TranslateText& text) {
    text.AddVisitor(
        [name](const std::string& words) { return Common::Utils::FillIn(words, name); });
    Popup::Text("friend.proposal", "Do you want to be friends with {0}?")(text);
  };
  question->configureLeftButton = Popup::Button("date.no", "NO");
  question->configureRightButton =
      Popup::Button("date.yes", "YES", [asked = engine::Ref<Pettable>(*this)] {
        Manager::Get<StateMachineManager>().PopState();
        if (!asked || asked->tamed()) return;
        asked->OnTamed();
        asked->person()->Hold(true);
        asked->person()->Speak("cheer");
        Quests::get().OnDateHuman(asked->person()->Number());
      });
  Manager::Get<StateMachineManager>().PushState<States::GenericPopupState>(question);
}

void Pettable::OnTamed() {
  MixersManager::Play("pet_tamed");
  BecomePet();
  auto& manager = Manager::Get<PetManager>();
  if (auto* somebody = person()) return PetUnlockedNotification::ShowFriend(*somebody);
  if (canFollow()) {
    if (!manager.chosenId()) manager.Choose(*this);
    manager.TryToUnlockTamedPet(*this);
  }
  Quests::get().OnPetTame(KindName());
  TryToSpawnEgg();
}

void Pettable::TryToSpawnEgg() {
  const auto egg = PetEggs::get().Egg();
  const int now = static_cast<int>(engine::Clock::UtcNow());
  if (!laysEggs || !egg) return;
  // One of tomorrow was laid before the clock was set back.
  if (lastEggTimeStamp_ <= now && now <= lastEggTimeStamp_ + egg->timeLimit) return;
  lastEggTimeStamp_ = now;
  Pickups::Drop(ResourcePickup(egg->resource), Owner().Position() + engine::Up * 0.3f);
}

void Pettable::BecomePet() {
  mob().FinishGrowing();
  id_ = Manager::Get<PetManager>().NewId();
  tameValue_ = tameMaxValue;
  Manager::Get<PetManager>().RegisterPet(*this);
  SetTamed(true);
  Follow(true);
}

void Pettable::ForceTamed() {
  if (tamed())
    Follow(true);
  else
    BecomePet();
  Manager::Get<PetManager>().Choose(*this);
}

void Pettable::GoWild() {
  ForgetResource();
  Manager::Get<PetManager>().UnregisterPet(*this);
  id_ = 0;
  tameValue_ = 0;
  following_ = false;
  mob().logic = baseLogic_;
  mob().home = mob().groundPosition();
  if (HumanMob* somebody = person()) somebody->Hold(false);
  mob().ReconstructBehaviourTree();
  SetTamed(false);
  if (auto* mobs = MobsManager::get()) mobs->Adopt(mob());
}

/// No pet dies.
void Pettable::SetTamed(bool tamed) {
  mob().tamed = tamed;
  if (auto* health = Owner().Get<Health>()) health->invulnerability = tamed;
  CreatureMarks::get().HandleMobIndicator(mob());
}

// Following

void Pettable::Follow(bool follows) {
  ForgetResource();
  follows &= canFollow();
  following_ = follows;
  const bool flies = dynamic_cast<FlyingMobNavigator*>(Owner().Get<MobNavigator>());
  mob().logic = follows        ? Logic::FOLLOW_PLAYER
                : !canFollow() ? Logic::SWIM_AROUND
                : flies        ? Logic::STAY_IN_PLACE
                               : Logic::WANDER;
  // It waits where it is told to.
  mob().home = follows ? std::nullopt : std::optional(mob().groundPosition());
  mob().ReconstructBehaviourTree();
}

void Pettable::MoveAway(vec3 direction) {
  constexpr float Seconds = 2;
  if (!mob().navigator() || mob().navigator()->moving()) return;
  mob().DisableBehaviourTree(Seconds);
  mob().navigator()->speed = mob().wanderSpeed;
  // Further than one unit: nearer places count as reached.
  mob().navigator()->SetDestination(mob().groundPosition() + 1.5f * engine::Normalized(direction));
}

void Pettable::OnFrame() {
  if (!tamed() && tameValue_ <= 0) return;
  if (mob().mountMode()) return;
  if (!hatched && !isSpecialPet()) RunDown();
  if (following_ && searchingForVoxel != SearchingForVoxel::NONE) TryToSearch();
}

void Pettable::RunDown() {
  const float lonelyBelow = 0.15f * tameMaxValue, before = tameValue_;
  tameValue_ = std::max(before - engine::Clock::Delta() / goWildAfter * tameMaxValue, 0.0f);
  if (!tamed()) return;
  if (tameValue_ == 0) {
    PetUnlockedNotification::ShowGoneWild(*this);
    GoWild();
  } else if (before >= lonelyBelow && tameValue_ < lonelyBelow) {
    PetUnlockedNotification::ShowLonely(*this);
  }
}

// Searching

void Pettable::TryToSearch() {
  constexpr float From = 8, To = 12;  // seconds
  constexpr int Tries = 3;
  const double now = engine::Clock::Time();
  if (now < searchesAgain_ || mob().logic == Logic::RUN_TO_RESOURCE) return;
  const bool isFirst = searchesAgain_ == 0;  // it has only just come
  searchesAgain_ = now + engine::Random::Range(From, To);
  const Player* player = Player::get();
  if (isFirst || !player) return;
  ForgetResource();
  for (int i = 0; i < Tries; ++i)
    if (VoxelInfo cell = PetManager::PlaceToDig(*player, mob().groundPosition())) {
      StartRoutine(ShowResource(cell));
      return;
    }
}

engine::Routine Pettable::ShowResource(VoxelInfo cell) {
  constexpr float Near = 2.5f, Longest = 6;
  resourceCell_ = cell;
  const vec3 place = cell.Position() + engine::Up * 0.5f;
  if (engine::Object* sign = engine::Instantiate("mobs/dig-sign", Owner().Parent())) {
    sign->SetPosition(place + engine::Up * 0.5f);
    spawnedSign_ = *sign;
  }
  mob().logic = Logic::RUN_TO_RESOURCE;
  mob().ReconstructBehaviourTree();
  mob().navigator()->speed = mob().runSpeed;
  mob().navigator()->SetDestination(place);
  const double end = engine::Clock::Time() + Longest;
  while (engine::Clock::Time() < end && glm::distance(mob().groundPosition(), place) > Near)
    co_await engine::NextFrame();
  mob().LookAt(place);
  co_await engine::Seconds(engine::Random::Range(4.0f, 6.0f));
  if (mob().logic != Logic::RUN_TO_RESOURCE) co_return;
  mob().logic = Logic::FOLLOW_PLAYER;
  mob().ReconstructBehaviourTree();
}

void Pettable::ForgetResource() {
  resourceCell_ = {};
  engine::Destroy(spawnedSign_);
}

void Pettable::FindResource(vec3 place) {
  ForgetResource();
  Enjoy();
  Pickups::Drop(ResourcePickup(static_cast<int>(searchingForVoxel)), place);
}

// What is remembered

void Pettable::Remember(Common::Model::Settings& record) const {
  record.SetInt(Id, id_);
  record.SetFloat(Trust, tameValue_);
  record.SetInt(LastEgg, lastEggTimeStamp_);
  record.SetBool(FollowsPlayer, following_);
  record.SetBool(Chosen, isSpecialPet());
  if (!chatbotHistory_.empty())
    record.SetString(Lines, Common::Utils::JSONHelper::ToCompactJSON(chatbotHistory_));
}

bool Pettable::Follows(const Common::Model::Settings::SerializableSettings& record) {
  const auto follows = record.bools.find(FollowsPlayer);
  return follows != record.bools.end() && follows->second;
}

int Pettable::IdOf(const STModule::Record& record) { return record.GetInt(Id, 0); }

bool Pettable::IsOne(const STModule::Record& record, const std::string& kind, int chosenId) {
  return record.GetString(STModule::NAME, "") == MobsContainer::PathOf(kind) &&
         (!record.GetBool(Chosen, false) || IdOf(record) == chosenId);
}

void Pettable::Recall(const Common::Model::Settings& record) {
  id_ = record.GetInt(Id, 0);
  tameValue_ = record.GetFloat(Trust, tameMaxValue);
  lastEggTimeStamp_ = record.GetInt(LastEgg, 0);
  if (auto lines = Common::Utils::JSONHelper::Deserialize<std::vector<RememberedChatMessage>>(
          record.GetString(Lines, "")))
    chatbotHistory_ = std::move(*lines);
  SetTamed(true);
  Follow(record.GetBool(FollowsPlayer, true));
  Manager::Get<PetManager>().Returned(*this, record.GetBool(Chosen, false));
}
