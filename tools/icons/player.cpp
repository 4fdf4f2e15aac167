/*
 * Draws the pictures of clothes, looks and movements. Most are stacks of parts, but the turning
 * arrow is computed from an angle and the wings are mirrored.
 */
#include "icon.h"

using namespace shapes;

static const IconSet player([] {
  // The neck is cut out before the shape becomes a part, so the outline and the shading follow the
  // collar too.
  Icon("shirt").Part(Polygon({{-9, 22},
                              {-28, 10},
                              {-21, -4},
                              {-14, 0},
                              {-14, -23},
                              {14, -23},
                              {14, 0},
                              {21, -4},
                              {28, 10},
                              {9, 22}},
                             3) -
                         Circle({0, 24}, 8),
                     Blue);
  Icon("trousers")
      .Part(Polygon({{-15, 24}, {15, 24}, {19, -24}, {3, -24}, {0, 4}, {-3, -24}, {-19, -24}}, 3),
            Blue)
      .Part(Box({-16, 16}, {16, 25}, 3), Brown);
  Icon("hat")
      .Part(Box({-15, -8}, {15, 21}, 8), Yellow)
      .Part(Box({-15, -8}, {15, 2}, 2), Red)
      .Part(Box({-28, -16}, {28, -6}, 5), Yellow);
  Icon("hair")
      .Part(Circle({0, 4}, 23) | Box({-23, -24}, {23, 4}, 6), Brown)
      .Part(Box({-14, -18}, {14, 8}, 8), Cream)
      .Mark(Circle({-6, -4}, 2.4f) | Circle({6, -4}, 2.4f));
  Icon("hand").Part(Line({{-13, -4}, {-14, 13}}, 8) | Line({{-4, 0}, {-4.5f, 20}}, 8) |
                        Line({{5, 0}, {5.5f, 18}}, 8) | Line({{13, -4}, {15, 10}}, 8) |
                        Line({{-12, -14}, {-22, -3}}, 8) | Box({-17, -24}, {17, 2}, 10),
                    Skin);
  Icon("jump")
      .Part(Chevron(16), White)
      .Part(Chevron(0), White)
      .Part(Box({-19, -26}, {19, -17}, 4), Green);
  {
    // Angles start at the top and grow clockwise, so this is slightly left of the top.
    constexpr float end = -15;  // the angle of the arrow's head, in degrees
    // The point of the arc at that angle, about (-4.1, 15.5). The factor must equal the arc's
    // radius below, or the head comes off the line.
    vec2 tip = 16.0f * vec2(std::sin(glm::radians(end)), std::cos(glm::radians(end)));
    // The head is drawn pointing right, the direction of a clockwise turn at the top. It has to be
    // turned around the origin before it is moved to the tip.
    Shape head = Polygon({{-2, 11}, {14, 0}, {-2, -11}}, 2).Turned(end).Moved(tip);
    // Adding 360 makes the arc run forwards, from 85 to 345 degrees, the long way round.
    Icon("rotate").Part((Arc({0, 0}, 16, 9, 85, 360 + end) | head).Moved({0, -2}), White);
  }
  {
    // The strokes are 9 units wide and begin at x = 4, so the wing just crosses the middle and
    // joins its mirror image.
    Shape wing = Line({{4, -9}, {5, 3}, {13, 13}, {25, 17}}, 9) | Line({{6, 0}, {22, 7}}, 9) |
                 Line({{6, -6}, {17, -2}}, 9) | Line({{5, -12}, {11, -11}}, 8);
    // Mirrors the wing by asking for its distance at the opposite x. A reflection keeps distances,
    // so the outline grows evenly here as well. The copy in the capture keeps the function
    // independent of the local variable.
    Shape other{[wing](vec2 p) { return wing.distance({-p.x, p.y}); }};
    Icon("wings").Part(wing | other, White);
  }
  Icon("boot")
      .Part(Box({-15, -16}, {5, 23}, 5) | Box({-15, -16}, {22, 2}, 8), Orange)
      .Part(Box({-18, -24}, {24, -15}, 4), Brown)
      .Part(Box({-18, 13}, {8, 23}, 4), Cream);
});
