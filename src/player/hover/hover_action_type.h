#pragma once

#include "engine/core/describe.h"

/// The kinds of hover action that a play screen can allow. They are updated in this order, and the
/// later one gets the use key in a tie.
enum class HoverActionType {
  COMMON,
  DOORS,
  SURVIVAL_COMMON,
  SURVIVAL_DOORS,
  MOUNT_MOBS,
  TAME_MOBS,
  CHANGE_CLOTHES,
  TALK_MOBS,
  CUTSCENES,
  SWITCH_VOXEL,
  CUSTOM_CUTSCENES,
  VEHICLE_USE,
  FISHING,
  VEHICLE_FIX,
  CURE_PATIENT,
  USABLE_INSIDE,
  TRAIN_PLACEMENT  // not in the default set
};
DESCRIBE_ENUM(HoverActionType, COMMON, DOORS, SURVIVAL_COMMON, SURVIVAL_DOORS, MOUNT_MOBS,
              TAME_MOBS, CHANGE_CLOTHES, TALK_MOBS, CUTSCENES, SWITCH_VOXEL, CUSTOM_CUTSCENES,
              VEHICLE_USE, FISHING, VEHICLE_FIX, CURE_PATIENT, USABLE_INSIDE, TRAIN_PLACEMENT)
