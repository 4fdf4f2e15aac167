// Renders the icons of all creatures and of the people who give quests: content/mobs/icons.png, and
// a content/mobs/icons/<name>.sprite for each icon on it. Run build/everyday/tools/build-mob-icons
// in the game's folder after changing a figure, a model or a coat.
#include <filesystem>
#include <iostream>
#include <map>

#include "engine/core/resources.h"
#include "engine/core/template.h"
#include "icon-sheet.h"

int main() {
  engine::Resources::MountContent();
  if (!IconSheet::OpenWindow()) return 1;
  std::map<std::string, std::string> figures;  // the path of each figure's template, by name
  for (const auto& folder : std::filesystem::directory_iterator("content/mobs"))
    if (const std::string name = folder.path().filename();
        std::filesystem::exists(folder.path() / "figure.xml"))
      figures[name] = "mobs/" + name + "/figure";
  for (const auto& person : std::filesystem::directory_iterator("content/adventure/people"))
    figures[person.path().stem()] = "adventure/people/" + person.path().stem().string();
  IconSheet icons("mobs/icons", 128, 8, static_cast<int>(figures.size()));
  for (const auto& [name, path] : figures) {
    auto figure = engine::Load<engine::Template>(path);
    if (!figure) return 1;
    engine::Object& object = engine::Instantiate(*figure);
    object.SetAngles({0, 180, 0});  // the figure faces the camera
    icons.Add(object, name);
    engine::DestroyNow(&object);
  }
  if (!icons.Save()) return std::cerr << "the icons can't be written\n", 1;
  std::cout << figures.size() << " icons\n";
}
