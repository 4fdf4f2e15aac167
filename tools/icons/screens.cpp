/*
 * Draws the general symbols of the screens: playback, navigation, settings, input and editing.
 * Many are a single white part, whose pieces are joined before drawing so that one outline
 * surrounds them all. Loops create the families that differ by a turn or a side.
 */
#include "icon.h"

using namespace shapes;

static const IconSet screens([] {
  Icon("play").Part(Polygon({{-11, 16}, {-11, -16}, {16, 0}}, 6), White);
  Icon("pause").Part(Box({-18, -20}, {-5, 20}, 5) | Box({5, -20}, {18, 20}, 5), White);
  {
    Shape gear = Circle({0, 0}, 17);
    // A tooth starts at 10 units, inside the body's radius of 17 but outside the hole's 7.5, so it
    // is firmly attached and doesn't reach into the hole.
    for (int i = 0; i < 8; ++i) gear = gear | Box({-5, 10}, {5, 25}, 3).Turned(45.0f * i);
    Icon("settings").Part(gear - Circle({0, 0}, 7.5f), White);
  }
  Icon("back").Part(Line({{-3, 17}, {-19, 1}, {-3, -15}}, 10) | Line({{-18, 1}, {20, 1}}, 10),
                    White);
  Icon("close").Part(Line({{-15, 15}, {15, -15}}, 12) | Line({{-15, -15}, {15, 15}}, 12), White);
  Icon("home")
      .Part(Box({-17, -23}, {17, 8}, 3), Cream)
      .Part(Box({-6, -23}, {6, -4}, 2), Brown)
      .Part(Polygon({{-23, 2}, {0, 22}, {23, 2}}, 3), Red);
  // The polygon's upper corner at (0, 8) fills the gap below the place where the two circles meet.
  Icon("heart")
      .Part((Circle({-10.5f, 7}, 12.5f) | Circle({10.5f, 7}, 12.5f) |
             Polygon({{-19, 0}, {0, -21}, {19, 0}, {0, 8}}, 2)),
            Red)
      .Mark(Arc({-10.5f, 7}, 7.5f, 3.5f, 285, 350), Lighter(Red, 0.65f));
  Icon("star").Part(Star({0, -2}, 22, 4), Yellow).Mark(Line({{-3, 11}, {-6, 5}}, 3.5f), White);
  Icon("leave")
      .Part(Box({-22, -24}, {6, 24}, 4), Brown)
      .Mark(Circle({-15, -1}, 2.8f), Yellow)
      .Part(Line({{6, 0}, {23, 0}}, 7) | Line({{16, 9}, {25, 0}, {16, -9}}, 7), White);
  // Positive angles turn clockwise, so the chevron, which points up, points right after 90
  // degrees. The names become the files' names.
  const std::pair<const char*, float> directions[] = {
      {"up", 0}, {"right", 90}, {"down", 180}, {"left", 270}};
  for (auto [name, turn] : directions) Icon(name).Part(Chevron(0).Turned(turn), White);
  // The shackle's straight ends reach down to 0, below the body's upper edge at 4, so the body
  // hides them.
  Icon("lock")
      .Part(
          Arc({0, 8}, 11, 6, -90, 90) | Line({{-11, 8}, {-11, 0}}, 6) | Line({{11, 8}, {11, 0}}, 6),
          Grey)
      .Part(Box({-19, -25}, {19, 4}, 6), Yellow)
      .Mark(Circle({0, -8}, 4.5f) | Line({{0, -9}, {0, -16}}, 4));
  Icon("check").Part(Line({{-18, -1}, {-6, -14}, {18, 14}}, 12), Hex(0x96EE62));
  Icon("plus").Part(Line({{-18, 0}, {18, 0}}, 12) | Line({{0, -18}, {0, 18}}, 12), White);
  Icon("minus").Part(Line({{-18, 0}, {18, 0}}, 12), White);
  // The arc runs from the left over the top to 120 degrees, where it ends near (8.7, 6). The line
  // takes over there, with the same width of 10.
  Icon("question")
      .Part(Arc({0, 11}, 10, 10, -90, 120) | Line({{8, 5}, {0, -1}, {0, -7}}, 10) |
                Circle({0, -21}, 5.8f),
            White);
  // Draws the same mouse twice, with the left and then the right button marked.
  for (float side : {-1.0f, 1.0f}) {
    const Shape mouse = Box({-18, -27}, {18, 27}, 17);
    // For the left side the button spans -9 - 8 = -17 to -9 + 8 = -1, and for the right side 1 to
    // 17, which leaves a gap of 2 units. It is higher than the mouse, so the intersection below
    // gives it the mouse's rounded corner.
    const Shape button = Box({side * 9 - 8, 3}, {side * 9 + 8, 30}, 1);
    Icon(side < 0 ? "mouse-left" : "mouse-right").Part(mouse, White).Mark(button & mouse, Blue);
  }
  // Both waves are arcs around 90 degrees, which is to the right, and share a centre at the
  // speaker's edge.
  Icon("speaker")
      .Part(Polygon({{-22, 6}, {-13, 6}, {-2, 16}, {-2, -16}, {-13, -6}, {-22, -6}}, 3), White)
      .Part(Arc({-2, 0}, 14, 5.5f, 50, 130), White)
      .Part(Arc({-2, 0}, 24, 5.5f, 55, 125), White);
  Icon("music").Part(Polygon({{-11, 15}, {17, 22}, {17, 15}, {-11, 8}}, 2) |
                         Line({{-10, 12}, {-10, -15}}, 5.5f) | Line({{17, 18}, {17, -9}}, 5.5f) |
                         Circle({-15, -16}, 8) | Circle({12, -10}, 8),
                     Purple);
  Icon("save")
      .Part(Polygon({{-20, 20}, {13, 20}, {20, 13}, {20, -20}, {-20, -20}}, 4), Blue)
      .Mark(Box({-12, 6}, {9, 24}, 1), White)
      .Mark(Box({1, 10}, {6, 20}, 1))
      .Mark(Box({-14, -24}, {14, -3}, 2), White)
      .Mark(Line({{-8, -10}, {8, -10}}, 3) | Line({{-8, -17}, {8, -17}}, 3), Grey);
  // The lid is drawn last, because it covers both the top of the bin and the foot of the handle.
  Icon("trash")
      .Part(Polygon({{-15, 8}, {15, 8}, {12, -22}, {-12, -22}}, 3), Grey)
      .Mark(Line({{-7, 1}, {-6, -17}}, 3.5f) | Line({{0, 1}, {0, -17}}, 3.5f) |
            Line({{7, 1}, {6, -17}}, 3.5f))
      .Part(Box({-7, 14}, {7, 24}, 4), Grey)
      .Part(Box({-22, 10}, {22, 18}, 3), Grey);
  // The yellow and red parts share the edge from (9, 19) to (19, 9). Move these corners in both
  // polygons.
  Icon("pencil")
      .Part(Polygon({{-22, -22}, {-19, -9}, {9, 19}, {19, 9}, {-9, -19}}, 2), Yellow)
      .Part(Polygon({{9, 19}, {14, 24}, {24, 14}, {19, 9}}, 3), Red)
      .Mark(Polygon({{-22, -22}, {-20, -14}, {-14, -20}}, 1));
});
