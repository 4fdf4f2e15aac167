// Photographs the creatures for lists and quests: content/mobs/icons.png, from which
// content/mobs/icons/<name>.sprite are cut. Run build/everyday/tools/build-mob-icons in the game's
// folder after changing a figure, a model or a coat.
#include <filesystem>
#include <iostream>
#include <set>

#include "engine/core/resources.h"
#include "engine/core/template.h"
#include "icon-sheet.h"

int main() {
  engine::Resources::MountContent();
  if (!engine::Window::Open("icons", 16, 16, true)) return 1;
  std::set<std::string> names;
  for (const auto& folder : std::filesystem::directory_iterator("content/mobs"))
    if (std::filesystem::exists(folder.path() / "figure.xml"))
      names.insert(folder.path().filename());
  IconSheet icons("mobs/icons", 128, 8, static_cast<int>(names.size()));
  for (const auto& name : names) {
    auto figure = engine::Load<engine::Template>("mobs/" + name + "/figure");
    if (!figure) return 1;
    engine::Object& shown = engine::Instantiate(*figure);
    shown.SetAngles({0, 180, 0});  // it looks towards the camera
    icons.Add(shown, name);
    engine::DestroyNow(&shown);
  }
  if (!icons.Save()) return std::cerr << "the icons can't be written\n", 1;
  std::cout << names.size() << " icons\n";
}
