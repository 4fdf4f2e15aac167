/*
 * Draws the pictures of tools and building. Tilted tools are built upright around the origin and
 * then turned as a whole.
 */
#include "icon.h"

using namespace shapes;

static const IconSet crafting([] {
  Icon("backpack")
      .Part(Arc({0, 17}, 7, 5, -90, 90), Brown)
      .Part(Box({-25, -17}, {-12, 0}, 5) | Box({12, -17}, {25, 0}, 5), Brown)
      .Part(Box({-18, -25}, {18, 19}, 11), Orange)
      .Part(Box({-11, -20}, {11, -3}, 4), Yellow)
      .Mark(Line({{-11, 6}, {11, 6}}, 3))
      .Mark(Line({{0, -6}, {0, -10}}, 3));
  // Only the silhouette gets an outline. The green band is drawn before the top face, which covers
  // all of it but a strip 6 units high along the front edges.
  Icon("block")
      .Part(Polygon({{0, 25}, {23, 13}, {23, -13}, {0, -25}, {-23, -13}, {-23, 13}}, 2), Brown)
      .Mark(Polygon({{0, 1}, {23, 13}, {23, -13}, {0, -25}}, 1), Darker(Brown, 0.25f))
      .Mark(Polygon({{0, 25}, {23, 13}, {23, 7}, {0, -5}, {-23, 7}, {-23, 13}}, 1),
            Darker(Green, 0.2f))
      .Mark(Polygon({{0, 25}, {23, 13}, {0, 1}, {-23, 13}}, 1), Lighter(Green, 0.15f));
  Icon("hammer")
      .Part(Box({-4, -28}, {4, 14}, 3).Turned(35), Brown)
      .Part(Box({-17, 5}, {15, 23}, 4).Turned(35), Grey);
  // The head is the crescent between two circles of radius 35 whose centres are 8 units apart, cut
  // off by the box at 25 units to each side.
  Icon("pickaxe")
      .Part(Box({-4, -29}, {4, 22}, 3).Turned(40), Brown)
      .Part(
          ((Circle({0, -14}, 35) - Circle({0, -22}, 35)) & Box({-25, -10}, {25, 25}, 2)).Turned(40),
          Blue);
  // The box reaches above the circle, to 32 against 28, so that it cuts the jaw open at the top.
  Icon("wrench").Part(
      ((Circle({0, 15}, 13) - Box({-5.5f, 14}, {5.5f, 32}, 2)) | Line({{0, 6}, {0, -22}}, 11))
          .Turned(40),
      Grey);
  Icon("blueprint")
      .Part(Box({-22, -22}, {22, 22}, 5), Blue)
      .Mark(Line({{-13, 1}, {0, 13}, {13, 1}}, 3.5f) |
                Line({{-9, 2}, {-9, -12}, {9, -12}, {9, 2}}, 3.5f),
            White);
});
