#pragma once

#include <cstdint>

#include "common/core/port.h"
#include "engine/core/math.h"

/// What a quest counts.
enum class QuestType {
  CollectResourcesAny = 0,
  CollectResourcesX = 2,
  FindTreasureXTimes = 36,
  BuyXClothes = 37,
  CraftAny = 38,
  CraftOfX = 40,
  GetXLevel = 44,
};

/// Told what the player does, for the quests that count it.
struct Quests : Common::Port<Quests> {
  virtual ~Quests() = default;

  virtual void OnJump() {}
  /// From so many units up.
  virtual void OnFall(int /*height*/) {}
  enum class Way { WALKING, SWIMMING, FLYING, RIDING, DRIVING };
  virtual void OnPlayerWalk(engine::vec3 /*position*/, float /*distance*/, Way) {}
  virtual void OnBlockPut(std::uint16_t /*block*/) {}
  virtual void OnBlockDestroyed(std::uint16_t /*block*/) {}

  virtual void IncreaseQuestOfType(QuestType, int /*amount*/) {}
  /// Only the quests for that thing.
  virtual void IncreaseQuestOfTypeParametric(QuestType, int /*parameter*/, int /*amount*/) {}
  /// Experience that the quest brings besides what it unlocks; 0 for most.
  virtual int LevelPrize(int /*questId*/) { return 0; }

  /// A quest asks for the block: lists mark it.
  virtual bool IsThisBlockNotified(std::uint16_t /*block*/) { return false; }
};
