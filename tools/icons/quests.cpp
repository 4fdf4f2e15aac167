/*
 * Draws the list of quests and a set of pebbles that share one shape.
 */
#include "icon.h"

using namespace shapes;

static const IconSet quests([] {
  Icon("quests")
      .Part(Box({-18, -24}, {18, 22}, 5), Cream)
      .Part(Box({-9, 17}, {9, 27}, 4), Orange)
      .Mark(Line({{-11, 7}, {-8, 4}, {-3, 10}}, 3.5f), Darker(Green, 0.2f))
      .Mark(Line({{2, 7}, {11, 7}}, 3.5f), Brown)
      .Mark(Line({{-11, -4}, {-8, -7}, {-3, -1}}, 3.5f), Darker(Green, 0.2f))
      .Mark(Line({{2, -4}, {11, -4}}, 3.5f), Brown)
      .Mark(Line({{-11, -15}, {11, -15}}, 3.5f), Brown);
  // The circles overlap enough to stay in one piece when they are shrunk by 6 units for the inner
  // face.
  const Shape pebble = Circle({-5, -3}, 17) | Circle({7, 2}, 15);
  // The first entry spells out its type, from which the type of the list is deduced; the others
  // can then use plain braces.
  for (const auto& [name, color] : {std::pair("pebble-sun", Yellow),
                                    {"pebble-sea", Blue},
                                    {"pebble-spark", Red},
                                    {"pebble-moon", Lighter(Purple, 0.6f)}})
    Icon(name)
        .Part(pebble, color)
        .Mark(pebble.Grown(-6), Lighter(color, 0.4f))
        .Mark(Star({0, 0}, 9, 1), White);
});
