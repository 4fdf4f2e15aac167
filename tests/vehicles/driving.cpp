/*
 * Registers the component that steers the vehicles in driving tests.
 */
#include "tests/vehicles/driving.h"

REGISTER_COMPONENT(DrivingHands)
