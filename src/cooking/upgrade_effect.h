#pragma once

#include "engine/core/describe.h"

namespace Cooking {

/// What becomes better when a device of the kitchen is upgraded.
enum class UpgradeEffect { SPEED, CAPACITY, COINS, BURN_TIME, PATIENCE, WALKING_SPEED, TIPS };
DESCRIBE_ENUM(UpgradeEffect, SPEED, CAPACITY, COINS, BURN_TIME, PATIENCE, WALKING_SPEED, TIPS)

}  // namespace Cooking
