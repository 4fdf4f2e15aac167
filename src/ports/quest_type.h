// The kinds of quests. The name of each says what it counts.
#pragma once

#include "engine/core/describe.h"

// Values count up from 0 in this order, so CollectResourcesAny is 0 and GetXLevel is 44; a kind
// inserted in the middle renumbers those after it. One action can feed two kinds:
// Quests::OnResourcePickedUp advances both CollectResourcesAny and CollectResourcesX.
enum class QuestType {
  CollectResourcesAny,
  PlaceBlocksAny,
  CollectResourcesX,
  PlaceBlocksX,
  MountDistance,
  FlyDistance,
  WalkDistance,
  Tame,
  PetXTimes,
  TameOfX,
  DestroyX,
  FallX,
  ReachHeight,
  UnlockBlocks,
  VehicleDistance,
  KillX,
  FishXTimes,
  UnlockSilverRod,
  CatchXFishesBeingOnBoat,
  CatchXFishesBeingOnMotorboat,
  CatchLegendaryFish,
  CatchEpicFish,
  CatchRareFish,
  CatchMarlinFish,
  CatchOctopusFish,
  CatchStingrayFish,
  XCollectionPoints,
  ChatXTimes,
  ChatXPeople,
  TalkXTimes,
  TalkXPeople,
  DateXTimes,
  DateXPeople,
  PlayInstrumentXTimes,
  SwimDistance,
  JumpXTimes,
  FindTreasureXTimes,
  BuyXClothes,
  CraftAny,
  DanceXTimes,
  CraftOfX,
  CatchXFishesBeingOnYachtBoat,
  CatchXFishesBeingOnFishingBoat,
  CatchXFishesBeingOnTouristBoat,
  GetXLevel,
  // Stands far above the counted values, so kinds appended after GetXLevel, from 45 on, leave it
  // unchanged.
  None = 9999
};
// Repeats the enumerators by hand, so a new kind has to be entered here as well as in the enum.
DESCRIBE_ENUM(QuestType, CollectResourcesAny, PlaceBlocksAny, CollectResourcesX, PlaceBlocksX,
              MountDistance, FlyDistance, WalkDistance, Tame, PetXTimes, TameOfX, DestroyX, FallX,
              ReachHeight, UnlockBlocks, VehicleDistance, KillX, FishXTimes, UnlockSilverRod,
              CatchXFishesBeingOnBoat, CatchXFishesBeingOnMotorboat, CatchLegendaryFish,
              CatchEpicFish, CatchRareFish, CatchMarlinFish, CatchOctopusFish, CatchStingrayFish,
              XCollectionPoints, ChatXTimes, ChatXPeople, TalkXTimes, TalkXPeople, DateXTimes,
              DateXPeople, PlayInstrumentXTimes, SwimDistance, JumpXTimes, FindTreasureXTimes,
              BuyXClothes, CraftAny, DanceXTimes, CraftOfX, CatchXFishesBeingOnYachtBoat,
              CatchXFishesBeingOnFishingBoat, CatchXFishesBeingOnTouristBoat, GetXLevel, None)

/// The kind of thing that a quest's parameter names, such as the block in "place 5 bricks".
enum class ParameterType { Block, Animal, Resource, Craftable, None };

// An X in a kind's name doesn't imply a parameter: KillX and DestroyX yield None, and
// Quests::OnEnemyKilled accordingly advances KillX without one.
constexpr ParameterType GetNeededParameter(QuestType type) {
  switch (type) {
    case QuestType::PlaceBlocksX:
      return ParameterType::Block;
    case QuestType::CollectResourcesX:
      return ParameterType::Resource;
    case QuestType::TameOfX:
      return ParameterType::Animal;
    case QuestType::CraftOfX:
      return ParameterType::Craftable;
    // A new kind that takes a parameter needs its own case, or it silently ends up here.
    default:
      return ParameterType::None;
  }
}
