// Photographs the toys of content/weapons/models for lists and the player's hand:
// content/weapons/icons.png, from which content/weapons/icons/<name>.sprite are cut. Run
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
    engine::Object& shown = engine::CreateObject("weapon");
    shown.Add<engine::Model>().mesh = mesh;
    shown.SetAngles({-25, 125, 0});  // seen from its side
    icons.Add(shown, std::filesystem::path(mesh->path).filename());
    engine::DestroyNow(&shown);
  }
  if (!icons.Save()) return std::cerr << "the icons can't be written\n", 1;
  std::cout << models.size() << " icons\n";
}
