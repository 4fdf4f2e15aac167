// Renders the icons of the weapons in content/weapons/models: content/weapons/icons.png, and a
// content/weapons/icons/<name>.sprite for each icon on it. Run
// build/everyday/tools/build-weapon-icons in the game's folder after changing a model.
#include <iostream>

#include "engine/core/resources.h"
#include "icon-sheet.h"

int main() {
  engine::Resources::MountContent();
  if (!IconSheet::OpenWindow()) return 1;
  const auto models = engine::LoadAll<engine::Mesh>("weapons/models");
  IconSheet icons("weapons/icons", 128, 4, static_cast<int>(models.size()));
  for (const auto& mesh : models) {
    engine::Object& object = engine::CreateObject("weapon");
    object.Add<engine::Model>().mesh = mesh;
    object.SetAngles({-25, 125, 0});  // seen from its side
    icons.Add(object, std::filesystem::path(mesh->path).filename());
    engine::DestroyNow(&object);
  }
  if (!icons.Save()) return std::cerr << "the icons can't be written\n", 1;
  std::cout << models.size() << " icons\n";
}
