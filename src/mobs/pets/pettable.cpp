/*
 * Takes a creature from wild to pet and back. Strokes, chat and dancing raise `trust_`; OnTamed or
 * ForceTamed leads to BecomePet, which gives it an id, and a nonzero `id_` is what makes it tamed.
 * OnFrame drains the trust of creatures that aren't spared, until GoWild undoes the taming.
 * Movement follows from the mob's logic and home, so the behaviour tree is rebuilt after they
 * change.
 */
#include "mobs/pets/pettable.h"

#include "engine/core/clock.h"
#include "framework/audio/mixers_manager.h"
#include "interactive/pickups.h"
#include "mobs/mob_navigator.h"
#include "mobs/pets/friendship.h"
#include "mobs/pets/pet_manager.h"
#include "mobs/pets/pet_reactions.h"
#include "mobs/pets/pet_unlocked_notification.h"
#include "mobs/spawning/mobs_manager.h"
#include "ports/factions.h"
#include "ports/hospital.h"
#include "ports/quests.h"

REGISTER_COMPONENT(Pettable)

using engine::vec3;
using Logic = AnimalMob::AnimalLogic;
using Common::Managers::Manager;
using Gameplay::Audio::MixersManager;

Pettable::Speciality Pettable::speciality() const {
  return searchingForVoxel == SearchingForVoxel::NONE ? Speciality::MOUNTABLE
                                                      : Speciality::SEARCHING;
}

HumanMob* Pettable::person() const { return dynamic_cast<HumanMob*>(mob_.Get()); }

bool Pettable::canFollow() const { return !Owner().Get<SwimmingMobNavigator>(); }

// The test of `id_` comes first because 0 also stands for "no pet chosen"; otherwise each wild
// creature would count as the chosen one then.
bool Pettable::isSpecialPet() const { return id_ && Manager::Get<PetManager>().chosenId() == id_; }

void Pettable::OnCreated() {
  mob_ = Owner().Get<AnimalMob>();
  // Saved before Follow can overwrite the logic, as GoWild needs the original.
  baseLogic_ = mob().logic;
  trust_ = Trust(tameMaxValue);
  if (person() && Factions::get().IsRecruitSoldierEnabled()) customParticlesTemplateName = "orders";
}

void Pettable::OnFrame() {
  if (mob().mountMode()) return;
  // Untamed creatures lose their trust too, so strokes must follow each other soon enough to add
  // up.
  if ((tamed() || tameValue() > 0) && !hatched && !isSpecialPet()) RunDown();
  if (following_ && speciality() == Speciality::SEARCHING && search_.TryToSearch(Owner()))
    ResourceModeChange();
}

void Pettable::TryBePatient() {
  if (!isSpecialPet() && !hatched) Hospital::get().AddPatient(Owner());
}

// Taming

void Pettable::Tame() {
  trust_.Add(TAME_PER_CLICK);
  Enjoy();
  HumanMob* human = person();
  if (human) {
    human->DropFlower();
    Quests::get().OnPetHuman(human->Number());
  }
  // For a pet, the stroke only renews the trust and may yield an egg.
  if (tamed()) return human ? human->Speak("wave") : TryToSpawnEgg();
  if (!human) {
    Quests::get().OnPetThePet();
    return trust_.IsFull() ? OnTamed() : RunAway();
  }
  // A person still counts as fully trusting after losing this many points since the last greeting.
  constexpr float Tolerance = 1;
  // With a `tameMaxValue` of 100, a greeting that brings the trust to 99.4, because some drained
  // between greetings, still passes.
  if (tameValue() < tameMaxValue - Tolerance) return RunAway();
  if (!Factions::get().Recruit(Owner())) AskForProposal();
}

bool Pettable::ChatTame() {
  // Comparing before and after reports only the line that fills the trust, not the later ones
  // while it stays full.
  const bool wasFull = trust_.IsFull();
  trust_.Add(TAME_PER_CHAT);
  return !tamed() && !wasFull && trust_.IsFull();
}

void Pettable::DanceTame(engine::Object& pivot, vec3 localPosition) {
  trust_.Add(TAME_PER_DANCE);
  ShowTrust("hearts", pivot, localPosition);
}

void Pettable::ShowTrust(const std::string& effect, engine::Object& parent,
                         vec3 localPosition) const {
  // With a `tameMaxValue` of 100, a first stroke leaves 10 points and gives a rate of 0, 60 points
  // give 6 * 0.5 = 3, and full trust jumps to 10.
  const float rate =
      trust_.IsFull() ? 10 : 6 * engine::Clamp01((tameValue() - TAME_PER_CLICK) / tameMaxValue);
  PetReactions::ShowParticles(effect, parent, localPosition, rate);
}

void Pettable::Enjoy() {
  const engine::Bounds space = mob().relativeBounds();
  // The offset counts from the centre, which is at half the height: 0.8 - 0.5 puts the particles
  // 0.3 heights above it.
  ShowTrust(customParticlesTemplateName, Owner(),
            space.center + engine::Up * space.size.y * (PARTICLE_SPAWNED_AT_HEIGHT - 0.5f));
  MixersManager::Play("pet_stroked");
  PetReactions::Enjoy(mob());
}

void Pettable::RunAway() {
  if (runAwayLogic == RunAwayLogic::ANIMAL_DEFAULT)
    return PetReactions::RunAway(mob(), runAwayDistance);
  PetReactions::Refuse(mob());
  // The flag lets only one stroll be pending, however often the person is greeted during the
  // delay.
  if (!std::exchange(moveQueried_, true)) StartRoutine(StrollAwayLater());
}

engine::Routine Pettable::StrollAwayLater() {
  co_await engine::Seconds(2);
  moveQueried_ = false;
  // Checked again because the creature may have been tamed during the delay.
  if (!tamed()) PetReactions::StrollAway(mob());
}

void Pettable::AskForProposal() {
  ProposeFriendship(*person(), [asked = engine::Ref<Pettable>(*this)] {
    // The answer may come after the person was unloaded or tamed in another way.
    if (!asked || asked->tamed()) return;
    asked->OnTamed();
    asked->person()->HoldFlower();
    asked->person()->Speak("cheer");
    Quests::get().OnDateHuman(asked->person()->Number());
  });
}

void Pettable::OnTamed() {
  MixersManager::Play("pet_tamed");
  BecomePet();
  auto& manager = Manager::Get<PetManager>();
  // Needs the id from BecomePet. The first animal that can follow becomes the chosen pet if there
  // is none; the save comes afterwards to include that choice.
  if (!person() && canFollow() && !manager.chosenId()) manager.Choose(*this);
  manager.SaveNow();
  if (auto* human = person()) return PetUnlockedNotification::ShowFriend(*human);
  if (canFollow())
    manager.TryToUnlockTamedPet(*this);
  else
    PetUnlockedNotification::ShowTame(*this);
  Quests::get().OnPetTame(KindName());
  TryToSpawnEgg();
}

void Pettable::TryToSpawnEgg() {
  if (laysEggs) eggs_.TryToSpawnEgg(Owner().Position());
}

void Pettable::BecomePet() {
  mob().FinishGrowing();
  id_ = Manager::Get<PetManager>().NewId();
  // A creature that just hatched or was tamed by force may have had no trust at all.
  trust_.Set(tameMaxValue);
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

void Pettable::SetTamed(bool tamed) {
  mob().tamed = tamed;
  if (auto* health = Owner().Get<Health>()) health->invulnerability = tamed;  // pets can't die
  CreatureMarks::get().HandleMobIndicator(mob());
}

// Going wild

void Pettable::RunDown() {
  // Taken before the loss, so the warning comes once, in the frame in which the trust becomes low,
  // and again only after it has recovered.
  const bool wasLow = trust_.IsLow();
  trust_.RunDown(engine::Clock::Delta() / goWildAfter);
  if (!tamed()) return;
  if (tameValue() == 0) return GoWild();
  if (trust_.IsLow() && !wasLow) PetUnlockedNotification::ShowLonely(*this);
}

void Pettable::GoWild() {
  PetUnlockedNotification::ShowGoneWild(*this);
  search_.Forget();
  // The manager is told while `id_` still holds the pet's id.
  Manager::Get<PetManager>().UnregisterPet(*this);
  id_ = 0;
  following_ = false;
  mob().logic = baseLogic_;
  mob().home = mob().groundPosition();
  if (HumanMob* human = person()) human->DropFlower();
  mob().ReconstructBehaviourTree();
  SetTamed(false);
  if (auto* mobs = MobsManager::get()) mobs->Adopt(mob());
}

// Following and searching

void Pettable::MoveModeChange() {
  search_.Forget();
  Follow(!following_);
}

void Pettable::Follow(bool follows) {
  // A swimmer never follows, even if asked to, and gets SWIM_AROUND below. A creature that doesn't
  // follow takes its present position as its home.
  following_ = follows && canFollow();
  const bool flies = dynamic_cast<FlyingMobNavigator*>(Owner().Get<MobNavigator>());
  mob().logic = following_     ? Logic::FOLLOW_PLAYER
                : !canFollow() ? Logic::SWIM_AROUND
                : flies        ? Logic::STAY_IN_PLACE
                               : Logic::WANDER;
  mob().home = following_ ? std::nullopt : std::optional(mob().groundPosition());
  mob().ReconstructBehaviourTree();
}

void Pettable::MoveAway(vec3 direction) { PetReactions::StepAside(mob(), direction); }

void Pettable::ResourceModeChange() {
  mob().logic = Logic::RUN_TO_RESOURCE;
  mob().ReconstructBehaviourTree();
}

void Pettable::FindResource(vec3 position) {
  search_.Forget();
  Enjoy();
  // The enum's values are resource ids, so the cast is enough.
  Pickups::Drop(ResourcePickup(static_cast<int>(searchingForVoxel)), position);
}

// Storing

void Pettable::Remember(Common::Model::Settings& record) const {
  PetIndividualData{id_, tameValue(), following_, isSpecialPet(), eggs_.lastEggTimeStamp, history_}
      .Write(record);
}

void Pettable::Recall(const Common::Model::Settings& record) {
  LoadTamedPetData(PetIndividualData::Read(record, tameMaxValue));
}

void Pettable::LoadTamedPetData(const PetIndividualData& data) {
  // The stored id is kept instead of drawing a new one. OnRespawned comes last, when the pet's
  // state is complete.
  id_ = data.id;
  trust_.Set(data.tame);
  eggs_.lastEggTimeStamp = data.lastEggTime;
  history_ = data.chatbotHistory;
  SetTamed(true);
  Follow(data.isFollowing);
  Manager::Get<PetManager>().OnRespawned(*this, data.isSpecialPet);
}

void Pettable::ForgetAllLines() {
  // Loaded creatures are cleared as well as the records, or Remember would write their old lines
  // back.
  for (Pettable* pet : engine::FindAll<Pettable>()) pet->history_ = {};
  PetRecords::ForgetChatHistories();
}
