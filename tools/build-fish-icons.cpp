// Renders the icons of all fish: content/fishing/icons.png, and a
// content/fishing/icons/<look>.sprite for each icon on it. Run
// build/everyday/tools/build-fish-icons in the game's folder after changing a model.
#include <iostream>

#include "icon-sheet.h"
#include "minigames/fishing/fish.h"

int main() {
  engine::Resources::MountContent();
  if (!IconSheet::OpenWindow()) return 1;
  const auto table = FishTable::Load();
  IconSheet icons("fishing/icons", 128, 6, static_cast<int>(table->fish.size()));
  for (const Fish& fish : table->fish) {
    engine::Object& object = engine::CreateObject(fish.name);
    object.Add<engine::Model>().mesh = fish.Model();
    object.SetRotation(engine::FromEuler({28, 35, 0}) * engine::FromEuler(fish.pose));
    icons.Add(object, fish.look);
    engine::DestroyNow(&object);
  }
  if (!icons.Save()) return std::cerr << "the icons can't be written\n", 1;
  std::cout << table->fish.size() << " icons\n";
}
