#pragma once

#include "engine/core/describe.h"

/// So many of a thing that the player gathers, by its id.
struct Resource {
  int id = 0;
  int count = 0;
  DESCRIBE(Resource, void, id, count)
};
