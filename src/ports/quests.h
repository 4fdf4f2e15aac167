#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/core/port.h"
#include "engine/core/math.h"
#include "ports/opening_quest.h"
#include "ports/quest_type.h"

class Craftable;

/// Features report the player's actions here, so that quests can count them. QuestManager
/// implements it.
///
///   Quests::get().OnPetThePet();
struct Quests : Common::Port<Quests> {
  virtual ~Quests() = default;

  virtual void IncreaseQuestOfType(QuestType, int /*amount*/) {}
  /// Advances by `amount` the quests of the type whose parameter is that block, resource or
  /// craftable.
  virtual void IncreaseQuestOfTypeParametric(QuestType, int /*parameter*/, int /*amount*/) {}
  /// Advances by 1 those quests of the type whose parameter is that kind of animal.
  virtual void IncreaseQuestOfTypeParametric(QuestType, const std::string& /*parameter*/) {}
  virtual void SetQuestOfType(QuestType, int /*value*/) {}
  virtual void SetQuestOfTypeIfBigger(QuestType, int /*value*/) {}

  virtual void OnJump() {}
  /// Called when the player lands, with the height of the fall in blocks.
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
  // OnChat, OnPetHuman and OnDateHuman count a chat, a friendly interaction and a date for the
  // quests. `person` is the number that tells one person from another.
  virtual void OnChat(int /*person*/) {}
  virtual void OnPetHuman(int /*person*/) {}
  virtual void OnDateHuman(int /*person*/) {}
  void OnPetThePet() { IncreaseQuestOfType(QuestType::PetXTimes, 1); }
  void OnPetTame(const std::string& animal) {
    IncreaseQuestOfType(QuestType::Tame, 1);
    IncreaseQuestOfTypeParametric(QuestType::TameOfX, animal);
  }
  virtual void OnEnemyKilled() { IncreaseQuestOfType(QuestType::KillX, 1); }

  /// True if all of these global quests are done. Recipes are unlocked by them.
  virtual bool IsQuestPassed(const std::vector<int>& /*questIds*/) { return true; }
  /// Returns how many of that world's own quests are done.
  virtual int GetQuestCountPassedInWorld(const std::string& /*worldId*/) { return 0; }
  /// Returns the quests that unlock that recipe, with their progress.
  virtual std::vector<OpeningQuest> QuestsThatOpen(const Craftable&) { return {}; }
  /// Returns the experience that a quest adds when the recipe that it unlocks is crafted; 0 for
  /// most.
  virtual int LevelPrize(int /*questId*/) { return 0; }

  // The IsThis...Notified functions return true if an unfinished quest of the current world asks
  // for that thing, so that lists can mark it.
  virtual bool IsThisBlockNotified(std::uint16_t /*block*/) { return false; }
  virtual bool IsThisResourceNotified(int /*resource*/) { return false; }
  virtual bool IsThisCraftableNotified(int /*craftable*/) { return false; }
  /// True if a quest asks for something in `panel`, which names a tab of the pause menu or a
  /// category of blocks.
  virtual bool IsPauseFragmentNotified(const std::string& /*panel*/) { return false; }
};
