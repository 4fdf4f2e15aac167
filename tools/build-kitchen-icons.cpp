// Photographs what is cooked, and what it is cooked on: content/cooking/icons.png, from which
// content/cooking/icons/<name>.sprite are cut. Run build/everyday/tools/build-kitchen-icons in the
// game's folder after changing a model in content/cooking/.
#include <iostream>

#include "engine/core/resources.h"
#include "icon-sheet.h"

int main() {
  engine::Resources::MountContent();
  if (!IconSheet::OpenWindow()) return 1;
  std::vector<std::pair<std::string, std::shared_ptr<engine::Mesh>>> shown;
  for (const auto& mesh : engine::LoadAll<engine::Mesh>("cooking/models")) {
    const std::string name = std::filesystem::path(mesh->path).filename();
    if (engine::LoadText("cooking/dishes/" + name) || name.ends_with("-device"))
      shown.emplace_back(name, mesh);
  }
  IconSheet icons("cooking/icons", 128, 8, static_cast<int>(shown.size()));
  for (const auto& [name, mesh] : shown) {
    engine::Object& thing = engine::CreateObject("thing");
    thing.Add<engine::Model>().mesh = mesh;
    thing.SetAngles({0, 180, 0});
    icons.Add(thing, name);
    engine::DestroyNow(&thing);
  }
  if (!icons.Save()) return std::cerr << "the icons can't be written\n", 1;
  std::cout << shown.size() << " icons\n";
}
