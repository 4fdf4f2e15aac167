// Renders the icons of the vehicles that the player can craft: content/vehicles/icons.png, and a
// content/vehicles/icons/<name>.sprite for each icon on it. Run
// build/everyday/tools/build-vehicle-icons in the game's folder after changing a model.
// (build-icons renders the vehicles that are placed as blocks.)
#include <iostream>
#include <set>

#include "engine/core/resources.h"
#include "engine/core/template.h"
#include "icon-sheet.h"
#include "vehicles/vehicle_craftable.h"

int main() {
  engine::Resources::MountContent();
  if (!IconSheet::OpenWindow()) return 1;
  std::set<std::string> names;
  for (const auto& folder : std::filesystem::directory_iterator("content/vehicles")) {
    const std::string name = folder.path().filename();
    if (!std::filesystem::exists(folder.path() / (name + ".xml"))) continue;
    auto vehicle = engine::Load<engine::Template>("vehicles/" + name + "/" + name);
    if (vehicle && vehicle->Get<VehicleCraftable>()) names.insert(name);
  }
  IconSheet icons("vehicles/icons", 192, 4, static_cast<int>(names.size()));
  for (const auto& name : names) {
    engine::Object& object = *engine::Instantiate("vehicles/" + name + "/" + name);
    object.SetAngles({0, 180, 0});  // the vehicle faces the camera
    icons.Add(object, name);
    engine::DestroyNow(&object);
  }
  if (!icons.Save()) return std::cerr << "the icons can't be written\n", 1;
  std::cout << names.size() << " icons\n";
}
