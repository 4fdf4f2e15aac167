// Renders the icons of dishes and kitchen devices: content/cooking/icons.png, and a
// content/cooking/icons/<name>.sprite for each icon on it. Run
// build/everyday/tools/build-kitchen-icons in the game's folder after changing a model in
// content/cooking/.
#include <iostream>

#include "engine/core/resources.h"
#include "icon-sheet.h"

int main() {
  engine::Resources::MountContent();
  if (!IconSheet::OpenWindow()) return 1;
  std::vector<std::pair<std::string, std::shared_ptr<engine::Mesh>>> models;
  for (const auto& mesh : engine::LoadAll<engine::Mesh>("cooking/models")) {
    const std::string name = std::filesystem::path(mesh->path).filename();
    if (engine::LoadText("cooking/dishes/" + name) || name.ends_with("-device"))
      models.emplace_back(name, mesh);
  }
  IconSheet icons("cooking/icons", 128, 8, static_cast<int>(models.size()));
  for (const auto& [name, mesh] : models) {
    engine::Object& object = engine::CreateObject("thing");
    object.Add<engine::Model>().mesh = mesh;
    object.SetAngles({0, 180, 0});
    icons.Add(object, name);
    engine::DestroyNow(&object);
  }
  if (!icons.Save()) return std::cerr << "the icons can't be written\n", 1;
  std::cout << models.size() << " icons\n";
}
