#pragma once

#include "engine/core/describe.h"

namespace Dunmarl {

/// The categories by which the block menu groups the blocks.
enum class Category { none, basic, organic, custom, furniture, craftable };
DESCRIBE_ENUM(Category, none, basic, organic, custom, furniture, craftable)

}  // namespace Dunmarl
