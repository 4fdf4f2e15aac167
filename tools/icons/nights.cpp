/*
 * Draws the pictures of food, day, night and danger.
 */
#include "icon.h"

using namespace shapes;

static const IconSet nights([] {
  Icon("apple")
      .Part(Line({{0, 10}, {3, 24}}, 2.2f), Brown)
      .Part(Circle({-6, -3}, 14.5f) | Circle({6, -3}, 14.5f), Red)
      .Part(Polygon({{3, 18}, {12, 26}, {19, 20}, {11, 15}}, 2), Green)
      .Mark(Arc({-8, 1}, 8, 3.5f, 290, 350), Lighter(Red, 0.65f));
  // The disc's radius of 15 exceeds that of the star's notches, 0.52 * 27 = 14, so only the five
  // tips stick out.
  Icon("sun")
      .Part(Star({0, 0}, 27, 3), Orange)
      .Part(Circle({0, 0}, 15), Yellow)
      .Mark(Arc({0, 0}, 9, 3, 290, 350), White);
  // The second circle bites out the upper right, and the star sits in that gap.
  Icon("moon")
      .Part(Circle({0, 0}, 22) - Circle({11, 7}, 18), Cream)
      .Part(Star({13, 8}, 7, 1), Yellow);
  // The arrow that points to monsters
  Icon("danger").Part(Polygon({{-17, -10}, {0, 20}, {17, -10}, {0, -2}}, 3), Red);
});
