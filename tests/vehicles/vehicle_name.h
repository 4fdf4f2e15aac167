#pragma once

#include <string>
#include <string_view>

/// Names a parameterised test after its vehicle: "vehicles/Car/Car" gives "Car".
inline std::string VehicleName(std::string_view path) {
  return std::string(path.substr(path.rfind('/') + 1));
}
