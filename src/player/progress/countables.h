#pragma once

#include "engine/core/describe.h"

/// The player's actions that are counted and give experience.
enum class Countables {
  MINIGAMES_PLAYED,
  ITEMS_CRAFTED,
  BLUEPRINTS_FINISHED,
  BLOCK_PLACED,
  MATERIALS_USED_FOR_CRAFTING,
};
DESCRIBE_ENUM(Countables, MINIGAMES_PLAYED, ITEMS_CRAFTED, BLUEPRINTS_FINISHED, BLOCK_PLACED,
              MATERIALS_USED_FOR_CRAFTING)
