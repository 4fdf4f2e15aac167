/*
 * Draws the pictures for weapons and aiming, most of them as icons and one as a large overlay.
 */
#include "icon.h"

using namespace shapes;

static const IconSet combat([] {
  // The parts are laid out upright and turned by the same angle, so they stay aligned. The guard
  // comes last to hide the joint.
  Icon("sword")
      .Part(Polygon({{-5, -6}, {-5, 22}, {0, 28}, {5, 22}, {5, -6}}, 1).Turned(45), Hex(0xDCE8F5))
      .Mark(Line({{0, -4}, {0, 20}}, 2).Turned(45), Grey)
      .Part(Box({-3.5f, -26}, {3.5f, -10}, 3).Turned(45), Brown)
      .Part(Box({-13, -12}, {13, -5}, 3).Turned(45), Yellow);
  // The crosshair, which the game tints
  Icon("aim-circle").Mark(Circle({0, 0}, 31) - Circle({0, 0}, 29.4f), White);
  // Two equal circles 6 units apart leave a crescent 6 units high, and the box trims its ends.
  Icon("hit").Mark((Circle({0, -40}, 62) - Circle({0, -46}, 62)) & Box({-28, 0}, {28, 30}, 4), Red);
  // This one is saved outside icons/, so it doesn't overwrite the icon of the same name below.
  Drawing("scope", 256)
      .Mark(Box({-130, -130}, {130, 130}, 0) - Circle({0, 0}, 118), Hex(0x101628))
      .Mark(Circle({0, 0}, 119) - Circle({0, 0}, 116), Hex(0x4A5580))
      .Mark(Line({{-116, 0}, {-14, 0}}, 0.8f) | Line({{14, 0}, {116, 0}}, 0.8f) |
                Line({{0, -116}, {0, -14}}, 0.8f),
            Hex(0x101628, 0.7f));
  Icon("scope")
      .Part(Box({-4, -28}, {4, -10}, 3).Turned(45), Brown)
      .Part(Circle({4, 4}, 18), Grey)
      .Mark(Circle({4, 4}, 13), Lighter(Blue, 0.5f));
  Icon("grenade")
      .Part(Polygon({{-9, 17}, {0, 30}, {9, 17}}, 1), Red)
      .Part(Circle({0, -6}, 18), Green)
      .Part(Box({-6, 8}, {6, 16}, 2), Grey);
});
