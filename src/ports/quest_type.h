// The kinds of quests: what each counts, and what it needs to know for that.
#pragma once

#include "engine/core/describe.h"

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
  None = 9999
};
DESCRIBE_ENUM(QuestType, CollectResourcesAny, PlaceBlocksAny, CollectResourcesX, PlaceBlocksX,
              MountDistance, FlyDistance, WalkDistance, Tame, PetXTimes, TameOfX, DestroyX, FallX,
              ReachHeight, UnlockBlocks, VehicleDistance, KillX, FishXTimes, UnlockSilverRod,
              CatchXFishesBeingOnBoat, CatchXFishesBeingOnMotorboat, CatchLegendaryFish,
              CatchEpicFish, CatchRareFish, CatchMarlinFish, CatchOctopusFish, CatchStingrayFish,
              XCollectionPoints, ChatXTimes, ChatXPeople, TalkXTimes, TalkXPeople, DateXTimes,
              DateXPeople, PlayInstrumentXTimes, SwimDistance, JumpXTimes, FindTreasureXTimes,
              BuyXClothes, CraftAny, DanceXTimes, CraftOfX, CatchXFishesBeingOnYachtBoat,
              CatchXFishesBeingOnFishingBoat, CatchXFishesBeingOnTouristBoat, GetXLevel, None)

/// What a quest may be about.
enum class ParameterType { Block, Animal, Resource, Craftable, None };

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
    default:
      return ParameterType::None;
  }
}
