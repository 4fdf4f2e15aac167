#pragma once

#include <algorithm>
#include <memory>
#include <string>

#include "engine/graphics/sprite.h"

/// A quest that unlocks a recipe, as the crafting panel shows it.
struct OpeningQuest {
  std::string description;
  int progress = 0, stepsNeeded = 1;
  std::shared_ptr<engine::Sprite> image;

  bool Passed() const { return progress >= stepsNeeded; }
  std::string ProgressText() const {
    return std::to_string(std::min(progress, stepsNeeded)) + "/" + std::to_string(stepsNeeded);
  }
};
