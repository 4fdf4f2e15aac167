// Draws the interface's pictures, content/widgets/: buttons, panels and icons, each in its
// feature's file beside this one. Change a colour or a shape there, then run
// build/everyday/tools/icons/build-ui in the game's folder.
#include "icon.h"

int main() {
  shapes::folder = "content/widgets";
  for (auto draw : shapes::IconSet::All()) draw();
}
