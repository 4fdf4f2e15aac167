#pragma once

#include "engine/core/describe.h"

/// An amount of one resource in the inventory or in a recipe.
struct Resource {
  int id = 0;
  int count = 0;
  DESCRIBE(Resource, void, id, count)
};
