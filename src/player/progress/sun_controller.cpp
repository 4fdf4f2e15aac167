/*
 * Registers SunController, whose GetTimeOfDay answers MIDDAY whatever its clock shows.
 */
#include "player/progress/sun_controller.h"

REGISTER_COMPONENT(SunController)

GlobalSettings::TimeOfDay SunController::GetTimeOfDay() const {
  return GlobalSettings::TimeOfDay::MIDDAY;
}
