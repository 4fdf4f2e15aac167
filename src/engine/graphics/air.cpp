/*
 * Registers the light and isolation components, with Material complete for Air's sky.
 */
#include "engine/graphics/air.h"

#include "engine/graphics/material.h"

namespace engine {

REGISTER_COMPONENT(Air)
REGISTER_COMPONENT(Light)
REGISTER_COMPONENT(Diorama)

}  // namespace engine
