#pragma once

#include "engine/core/describe.h"

namespace Cooking {

/// The values that an upgrade of a kitchen device can improve.
enum class UpgradeEffect { SPEED, CAPACITY, COINS, BURN_TIME, PATIENCE, WALKING_SPEED, TIPS };
DESCRIBE_ENUM(UpgradeEffect, SPEED, CAPACITY, COINS, BURN_TIME, PATIENCE, WALKING_SPEED, TIPS)

}  // namespace Cooking
