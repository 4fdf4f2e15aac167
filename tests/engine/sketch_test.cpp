/*
 * Checks when sketches of lines and colliders appear, by counting the pixels that are not black in
 * a frame. Sketches are turned on by name with the `sketch` command, and turned off by the command
 * without a name. As nothing else is drawn, a count of 0 means that no sketch is visible.
 */
#include "engine/sketch/sketch.h"

#include "engine/bodies/colliders.h"
#include "engine/walkthrough/command.h"
#include "tests/engine/drawing.h"

namespace {
using namespace engine;

const Sketch lines("lines of the test");

struct SketchTest : DrawingTest {
  /// Draws a frame and returns the number of pixels that are not black.
  int Drawn() {
    auto picture = Picture();
    int count = 0;
    for (int y = 0; y < 64; ++y)
      for (int x = 0; x < 64; ++x) count += picture->Get(x, y) != Pixel{0, 0, 0};
    return count;
  }
};

TEST_F(SketchTest, DebugLinesAreDrawnForTheirDurationIfTurnedOn) {
  auto line = [](SketchLook look = {}) { lines.Line({-1, 0, 5}, {1, 0, 5}, look); };
  line();
  EXPECT_EQ(Drawn(), 0) << "off";
  RunCommand("sketch \"lines of the test\"");
  EXPECT_EQ(Drawn(), 0) << "lines that were drawn while it was off are not kept";
  line();
  EXPECT_GT(Drawn(), 10);
  EXPECT_EQ(Drawn(), 0) << "for one frame";
  line({.seconds = 1, .label = "here"});
  const int withLabel = Drawn();
  // The line alone is only known to have more than 10 pixels, and the label has to add to them.
  EXPECT_GT(withLabel, 60);
  Pass(0.9);
  EXPECT_EQ(Drawn(), withLabel);
  // Together with the 0.9 seconds before, this reaches the full second.
  Pass(0.1);
  EXPECT_EQ(Drawn(), 0);
  line({.seconds = 9});
  RunCommand("sketch");
  EXPECT_EQ(Drawn(), 0) << "switched off";
  EXPECT_THROW(RunCommand("sketch nonsense"), std::runtime_error);
}

TEST_F(SketchTest, CollidersOfAllShapesAreDrawn) {
  Object& thing = CreateObject("thing");
  thing.SetPosition({0, 0, 4});
  auto drawnWith = [&](Collider& collider) {
    int drawn = Drawn();
    // Removes the collider after counting, so that the next shape is measured alone. The frame
    // lets the sketch without it take effect.
    Destroy(&collider);
    Frame();
    return drawn;
  };
  RunCommand("sketch colliders");
  EXPECT_GT(drawnWith(thing.Add<BoxCollider>()), 50);
  EXPECT_GT(drawnWith(thing.Add<SphereCollider>()), 50);
  EXPECT_GT(drawnWith(thing.Add<CapsuleCollider>()), 50);
  auto& cells = thing.Add<CellCollider>();
  // Solid cells lie on a diagonal plane, such as (0, 0, 0) and (1, -1, 0).
  cells.solid = [](int x, int y, int z) { return x + y + z == 0; };
  cells.Changed();
  EXPECT_GT(drawnWith(cells), 50);
  EXPECT_EQ(Drawn(), 0);
  thing.Add<BoxCollider>().trigger = true;
  // A trigger isn't drawn with the other colliders. It needs its own sketch.
  EXPECT_EQ(Drawn(), 0);
  RunCommand("sketch triggers");
  EXPECT_GT(Drawn(), 50);
}

}  // namespace
