// Draws the interface's pictures: buttons, panels and icons, each in its feature's file beside this
// one. Change a colour or a shape there, then
//
//   build/everyday/tools/icons/build-ui content/widgets
#include <iostream>

#include "icon.h"

int main(int argc, char** argv) {
  if (argc != 2) {
    std::cerr << "Usage: build-ui FOLDER, such as content/widgets\n";
    return 2;
  }
  shapes::folder = argv[1];
  std::filesystem::create_directories(shapes::folder / "icons");
  for (auto draw : shapes::IconSet::All()) draw();
}
