#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/core/port.h"
#include "engine/core/math.h"
#include "ports/opening_quest.h"
#include "ports/quest_type.h"

class Craftable;

/// Told what the player does, for the quests that count it. The game's quests are QuestManager.
///
///   Quests::get().OnPetThePet();
struct Quests : Common::Port<Quests> {
  virtual ~Quests() = default;

  virtual void IncreaseQuestOfType(QuestType, int /*amount*/) {}
  /// Only the quests for that block, resource or craftable.
  virtual void IncreaseQuestOfTypeParametric(QuestType, int /*parameter*/, int /*amount*/) {}
  /// By 1; only the quests for that kind of animal.
  virtual void IncreaseQuestOfTypeParametric(QuestType, const std::string& /*parameter*/) {}
  virtual void SetQuestOfType(QuestType, int /*value*/) {}
  virtual void SetQuestOfTypeIfBigger(QuestType, int /*value*/) {}

  virtual void OnJump() {}
  /// From so many units up.
  virtual void OnFall(int /*height*/) {}
  enum class Way { WALKING, SWIMMING, FLYING, RIDING, DRIVING };
  virtual void OnPlayerWalk(engine::vec3 /*position*/, float /*distance*/, Way) {}
  virtual void OnBlockPut(std::uint16_t /*block*/) {}
  virtual void OnBlockDestroyed(std::uint16_t /*block*/) {}
  void OnResourcePickedUp(int resource, int amount) {
    IncreaseQuestOfType(QuestType::CollectResourcesAny, amount);
    IncreaseQuestOfTypeParametric(QuestType::CollectResourcesX, resource, amount);
  }
  void OnItemCraft(int craftable) {
    IncreaseQuestOfType(QuestType::CraftAny, 1);
    IncreaseQuestOfTypeParametric(QuestType::CraftOfX, craftable, 1);
  }
  // People are told apart by their numbers.
  virtual void OnChat(int /*person*/) {}
  virtual void OnPetHuman(int /*person*/) {}
  virtual void OnDateHuman(int /*person*/) {}
  void OnPetThePet() { IncreaseQuestOfType(QuestType::PetXTimes, 1); }
  void OnPetTame(const std::string& animal) {
    IncreaseQuestOfType(QuestType::Tame, 1);
    IncreaseQuestOfTypeParametric(QuestType::TameOfX, animal);
  }
  virtual void OnEnemyKilled() { IncreaseQuestOfType(QuestType::KillX, 1); }

  /// All of these global quests are done. They open recipes.
  virtual bool IsQuestPassed(const std::vector<int>& /*questIds*/) { return true; }
  /// How many of that world's own quests are done.
  virtual int GetQuestCountPassedInWorld(const std::string& /*worldId*/) { return 0; }
  /// What must be done before it can be made.
  virtual std::vector<OpeningQuest> QuestsThatOpen(const Craftable&) { return {}; }
  /// Experience that the quest brings besides what it unlocks; 0 for most.
  virtual int LevelPrize(int /*questId*/) { return 0; }

  // A quest asks for it: lists mark it.
  virtual bool IsThisBlockNotified(std::uint16_t /*block*/) { return false; }
  virtual bool IsThisResourceNotified(int /*resource*/) { return false; }
  virtual bool IsThisCraftableNotified(int /*craftable*/) { return false; }
  /// So it does for something in that panel of the menu, or on that shelf of blocks.
  virtual bool IsPauseFragmentNotified(const std::string& /*panel*/) { return false; }
};
