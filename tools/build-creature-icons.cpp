// Draws the pictures of all creatures, for lists and quests: onto content/mobs/icons.png, from
// which content/mobs/icons/<name>.sprite are cut. Run build/everyday/tools/build-creature-icons in
// the game's folder after adding a creature or changing its look.
#include <iostream>

#include "engine/animation/animator.h"
#include "engine/core/resources.h"
#include "engine/graphics/window.h"
#include "icon-sheet.h"
#include "mobs/spawning/mobs_container.h"

using namespace engine;

int main() {
  constexpr int Side = 96, Columns = 8;
  Resources::MountContent();
  if (!Window::Open("icons", 16, 16, true)) return 1;
  std::vector<const Object*> figures;
  for (const auto& kind : MobsContainer::All())
    if (const Object* figure = kind->Prototype().Find("figure")) figures.push_back(figure);
  IconSheet icons("mobs/icons", Side, Columns, static_cast<int>(figures.size()));
  for (const Object* figure : figures) {
    Object& shown = CreateObject("shown");
    Instantiate(*figure, &shown);
    icons.Add(shown, figure->Parent()->Name());
    DestroyNow(&shown);
  }
  if (!icons.Save()) return std::cerr << "the icons can't be written\n", 1;
  std::cout << figures.size() << " icons\n";
}
