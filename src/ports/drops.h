#pragma once

#include <cstdint>

#include "common/core/port.h"
#include "engine/core/math.h"

namespace Dunmarl {

/// Spawns the items that destroyed blocks drop.
struct Drops : Common::Port<Drops> {
  virtual ~Drops() = default;
  virtual void Spawn(std::uint16_t /*block*/, engine::vec3 /*position*/) {}
};

}  // namespace Dunmarl
