// Photographs the creatures and the people with wishes for lists and quests:
// content/mobs/icons.png, from which content/mobs/icons/<name>.sprite are cut. Run
// build/everyday/tools/build-mob-icons in the game's folder after changing a figure, a model or a
// coat.
#include <filesystem>
#include <iostream>
#include <map>

#include "engine/core/resources.h"
#include "engine/core/template.h"
#include "icon-sheet.h"

int main() {
  engine::Resources::MountContent();
  if (!IconSheet::OpenWindow()) return 1;
  std::map<std::string, std::string> figures;  // their templates, by name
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
    engine::Object& shown = engine::Instantiate(*figure);
    shown.SetAngles({0, 180, 0});  // it looks towards the camera
    icons.Add(shown, name);
    engine::DestroyNow(&shown);
  }
  if (!icons.Save()) return std::cerr << "the icons can't be written\n", 1;
  std::cout << figures.size() << " icons\n";
}
