// Draws the pictures of gift boxes, chests and shop packages, and those for news. Change one here,
// then run build/everyday/tools/build-gifts in the game's folder.
#include "icon.h"

using namespace shapes;

namespace {
// Shapes are placed around the middle of the picture, with y growing upwards.
constexpr float Large = 128;
constexpr Color Paper = Hex(0xF4F1EC);  // is tinted by the screen that shows it

/// Draws the gift box, its lid and their ribbons as separate pictures, so that each can be
/// animated.
void Boxes() {
  // The four pictures share one size and one coordinate system, so they fit when laid over each
  // other without offsets. The box ends at y = 12 and the lid begins at 8, which leaves no gap
  // between them.
  Drawing("box", Large).Part(Box({-40, -52}, {40, 12}, 6), Paper);
  Drawing("box-ribbon", Large).Mark(Box({-9, -52}, {9, 12}, 0), Yellow);
  Drawing("lid", Large).Part(Box({-48, 8}, {48, 28}, 6), Paper);
  // The two loops mirror each other in x and meet at {0, 30}, where the knot, drawn last, covers
  // the joint.
  const Shape loop = Polygon({{0, 30}, {-24, 48}, {-30, 30}}, 5);
  const Shape other = Polygon({{0, 30}, {24, 48}, {30, 30}}, 5);
  Drawing("lid-ribbon", Large)
      .Mark(Box({-9, 8}, {9, 28}, 0), Yellow)
      .Part(loop | other, Yellow)
      .Mark(
          Polygon({{-9, 34}, {-21, 42}, {-24, 34}}, 1) | Polygon({{9, 34}, {21, 42}, {24, 34}}, 1),
          Darker(Orange, 0.1f))
      .Part(Circle({0, 31}, 7), Yellow);
}

// Used for both the empty and the full chest, so that they stay alike. The bands have the same x
// ranges as those on the lid.
void DrawFront(Drawing& icon) {
  icon.Part(Box({-26, -25}, {26, 2}, 4), Brown)
      .Mark(Box({-20, -25}, {-13, 2}, 0) | Box({13, -25}, {20, 2}, 0), Yellow);
}
// The outer two coins come first, so that the inner two, which alone have stars, lie in front of
// them.
void DrawGold(Drawing& icon) {
  icon.Part(Circle({-14, 2}, 8) | Circle({14, 2}, 8), Yellow)
      .Part(Circle({-5, 6}, 8) | Circle({6, 5}, 8), Yellow)
      .Mark(Star({-5, 6}, 4, 1) | Star({6, 5}, 4, 1), Darker(Orange, 0.1f));
}

void Chest() {
  Drawing front("chest"), gold("chest-gold"), full("chest-full");
  DrawFront(front);
  DrawGold(gold);
  // Gold goes before the front here, since later shapes cover earlier ones: the chest's front,
  // which ends at y = 2, hides the lower part of the coins.
  DrawGold(full);
  DrawFront(full);
  // The lower box has the same sides and bottom as the taller one and fills out its lower corners,
  // so only the top of the lid is strongly rounded.
  const Shape top = Box({-27, -2}, {27, 22}, 12) | Box({-27, -2}, {27, 8}, 2);
  // Intersecting the bands with `top` keeps them inside the lid's curved outline. The lock reaches
  // down to y = -9, below the lid's edge at -2, and so hangs over the front of a closed chest.
  Drawing("chest-lid")
      .Part(top, Lighter(Brown, 0.1f))
      .Mark(top & (Box({-20, -2}, {-13, 22}, 0) | Box({13, -2}, {20, 22}, 0)), Yellow)
      .Part(Box({-6, -9}, {6, 5}, 3), Yellow)
      .Mark(Circle({0, -1}, 2.2f) | Box({-1, -6}, {1, -1}, 0));
}

/// Draws one picture for each feature that the news can announce.
void News() {
  // The block is a hexagon with two faces marked on it, which meet at {14, 30}; the left face
  // keeps the base colour. Its lowest corner, at y = 8, stands on the table top. Handle and head
  // of the hammer need the same turn and the same move, or they come apart.
  Drawing("crafting", Large)
      .Part(Box({-50, -10}, {50, 8}, 5), Lighter(Brown, 0.25f))
      .Part(Box({-42, -52}, {-28, -10}, 3) | Box({28, -52}, {42, -10}, 3), Brown)
      .Part(Polygon({{14, 52}, {34, 41}, {34, 19}, {14, 8}, {-6, 19}, {-6, 41}}, 2), Brown)
      .Mark(Polygon({{14, 30}, {34, 41}, {34, 19}, {14, 8}}, 1), Darker(Brown, 0.25f))
      .Mark(Polygon({{14, 52}, {34, 41}, {14, 30}, {-6, 41}}, 1), Lighter(Green, 0.1f))
      .Part(Box({-5, -24}, {5, 22}, 4).Turned(-30).Moved({-26, 18}), Orange)
      .Part(Box({-20, 14}, {18, 34}, 5).Turned(-30).Moved({-26, 18}), Grey);
  Drawing quests("quests", Large);
  quests.Part(Box({-38, -52}, {38, 50}, 8), Cream).Part(Box({-16, 42}, {16, 56}, 5), Red);
  // Rows are 28 apart. The ticks below repeat the first two heights, 24 and -4, so the last row
  // stays open; moving a row means moving its tick.
  for (float y : {24.0f, -4.0f, -32.0f})
    quests.Mark(Box({-6, y - 4}, {28, y + 4}, 4), Hex(0xDDBB88))
        .Mark(Box({-30, y - 9}, {-12, y + 9}, 4), White);
  quests.Part(Line({{-27, 24}, {-21, 17}, {-11, 33}}, 6), Green)
      .Part(Line({{-27, -4}, {-21, -11}, {-11, 5}}, 6), Green)
      .Part(Star({30, -34}, 26, 4), Yellow);
  // Lid and ribbon are turned by the same angle and then moved by the same amount, which keeps the
  // ribbon centred on the tilted lid.
  Drawing("gifts", Large)
      .Part(Box({-40, -52}, {40, 12}, 6), Red)
      .Mark(Box({-9, -52}, {9, 12}, 0), Yellow)
      .Part(Box({-48, 6}, {48, 26}, 6).Turned(-12).Moved({0, 10}), Lighter(Red, 0.1f))
      .Mark(Box({-9, 6}, {9, 26}, 0).Turned(-12).Moved({0, 10}), Yellow)
      .Part(Star({-34, 46}, 10, 2), Yellow)
      .Part(Star({38, 42}, 13, 2), Yellow)
      .Part(Star({2, 48}, 9, 2), Yellow);
}

/// Draws the sack of an offer in the shop, with the offer's contents on top.
void Pack(int number, Color color) {
  // The number is part of the picture's name and also picks the contents; numbers other than 0 and
  // 1 get the gems.
  Drawing sack(engine::Join("banner", number), Large);
  if (number == 0)
    sack.Part(Box({-34, 10}, {-2, 46}, 4).Turned(8), Brown)
        .Part(Circle({20, 30}, 17), Yellow)
        .Mark(Star({20, 30}, 9, 1), Darker(Orange, 0.1f));
  else if (number == 1)
    sack.Part(Box({-4, 0}, {4, 56}, 3).Turned(-14), Brown)
        .Part(Box({-18, 38}, {18, 56}, 5).Turned(-14), Grey)
        .Part(Circle({24, 28}, 15), Yellow)
        .Mark(Star({24, 28}, 8, 1), Darker(Orange, 0.1f));
  else
    sack.Part(Polygon({{-32, 44}, {-10, 50}, {-2, 30}, {-18, 8}, {-38, 28}}, 3), Blue)
        .Part(Polygon({{10, 46}, {34, 42}, {38, 22}, {16, 8}, {2, 28}}, 3), Purple);
  // Comes after the contents, so that the sack and its rim, up to y = 20, hide their lower ends
  // and they seem to stick out of it.
  sack.Part(Polygon({{-30, 14}, {30, 14}, {44, -26}, {32, -48}, {-32, -48}, {-44, -26}}, 7), color)
      .Part(Box({-34, 8}, {34, 20}, 6), Lighter(color, 0.35f))
      .Part(Star({0, -20}, 19, 3), Cream);
}

// The star grows with the coin: a radius of 19 gives it one of 10.45.
void DrawCoin(Drawing& picture, float x, float y, float radius) {
  picture.Part(Circle({x, y}, radius), Yellow)
      .Mark(Star({x, y}, radius * 0.55f, 1), Darker(Orange, 0.1f));
}

/// Draws the packages of the coin shop, from a handful of coins to a chest.
void Packages() {
  // In these pictures the order is from back to front: the coins come before the bag or chest that
  // holds them.
  Drawing handful("free", Large), small("small", Large), medium("medium", Large), big("big", Large);
  for (float x : {-28.0f, 28.0f}) DrawCoin(handful, x, 6, 28);
  DrawCoin(handful, 0, -8, 35);

  DrawCoin(small, 0, 22, 19);
  small.Part(Circle({0, -20}, 32), Green).Part(Box({-22, 4}, {22, 14}, 5), Lighter(Green, 0.35f));

  for (float x : {-17.0f, 17.0f}) DrawCoin(medium, x, 33, 19);
  medium.Part(Circle({0, -14}, 43), Blue).Part(Box({-34, 14}, {34, 26}, 6), Lighter(Blue, 0.35f));

  for (float x : {-16.0f, 16.0f}) DrawCoin(big, x, 28, 19);
  // The middle coin is last and lies over its neighbours: the centres are 33 apart, but a coin is
  // 38 wide. The chest, which ends at y = 4, then hides the bottom of this row.
  for (float x : {-33.0f, 33.0f, 0.0f}) DrawCoin(big, x, 8, 19);
  big.Part(Box({-54, -50}, {54, 4}, 8), Brown)
      .Mark(Box({-42, -50}, {-28, 4}, 0) | Box({28, -50}, {42, 4}, 0), Yellow);
}
}  // namespace

int main() {
  // `folder` is shared by the drawings that follow, so it has to be set before each group. The
  // "promo" picture at the end still belongs to the last folder.
  folder = "content/gifts";
  Boxes();
  Chest();
  News();
  folder = "content/economy/packages";
  Packages();
  folder = "content/pebblewick/dynamicOfferPack";
  Pack(0, Orange);
  Pack(1, Green);
  Pack(2, Red);
  Drawing("promo")  // the icon of the button that opens the offer
      .Part(Box({-21, -25}, {21, 6}, 4), Red)
      .Mark(Box({-5, -25}, {5, 6}, 0), Yellow)
      .Part(Box({-25, 2}, {25, 13}, 4), Lighter(Red, 0.15f))
      .Mark(Box({-5, 2}, {5, 13}, 0), Yellow)
      .Part(Polygon({{0, 14}, {-13, 23}, {-15, 14}}, 3) | Polygon({{0, 14}, {13, 23}, {15, 14}}, 3),
            Yellow);
}
