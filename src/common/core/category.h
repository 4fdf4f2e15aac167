#pragma once

#include "engine/core/describe.h"

namespace Dunmarl {

/// The shelves on which blocks are sorted.
enum class Category { none, basic, organic, custom, furniture, craftable };
DESCRIBE_ENUM(Category, none, basic, organic, custom, furniture, craftable)

}  // namespace Dunmarl
