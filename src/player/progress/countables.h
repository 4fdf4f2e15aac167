#pragma once

#include "engine/core/describe.h"

/// What the player does that is counted and brings experience.
enum class Countables {
  MINIGAMES_PLAYED,
  ITEMS_CRAFTED,
  BLUEPRINTS_FINISHED,
  BLOCK_PLACED,
  MATERIALS_USED_FOR_CRAFTING,
};
DESCRIBE_ENUM(Countables, MINIGAMES_PLAYED, ITEMS_CRAFTED, BLUEPRINTS_FINISHED, BLOCK_PLACED,
              MATERIALS_USED_FOR_CRAFTING)
