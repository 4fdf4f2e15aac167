// Draws the pictures of the UI, content/widgets/: buttons, panels and icons. The other files of
// this folder define them, one file for each feature. Change a colour or a shape there, then run
// build/everyday/tools/icons/build-ui in the game's folder.
#include "icon.h"

int main() {
  shapes::folder = "content/widgets";
  for (auto draw : shapes::IconSet::All()) draw();
}
