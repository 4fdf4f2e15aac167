// Draws the backgrounds and handles of the UI's widgets.
#include "icon.h"

using namespace shapes;
using engine::Join, engine::vec4;

namespace {
/// Draws a thick button with a bright face.
void Button(const std::string& name, Color color) {
  // `lip` is how much of the button's side shows below its face: the body begins at 3 and the face
  // at 10.
  constexpr float size = 72, lip = 7, radius = 22;
  Picture picture({{0, 0}, {size, size}}, Scale, Darker(color, 0.45f));
  Shape whole = Box({1, 1}, {size - 1, size - 1}, radius);
  picture.Fill(whole, Darker(color, 0.45f));
  picture.Fill(Box({3, 3}, {size - 3, size - 3}, radius - 2), Darker(color, 0.2f));
  Shape face = Box({3, 3 + lip}, {size - 3, size - 3}, radius - 2);
  picture.Fill(face, Lighter(color, 0.16f), color);
  // Subtracting a copy moved down leaves a strip of 2.5 units along the upper edge, as a
  // highlight.
  picture.Fill(face - face.Moved({0, -2.5f}), Lighter(color, 0.55f));
  // The borders must contain the round corners, which may not be stretched. At the sides these end
  // at 3 + 20 = 23, within 26. At the bottom the lip is added, 3 + 7 + 20 = 30, so that border is
  // 32.
  Save(name, picture, {26, 32, 26, 28});
}

// Draws a rounded background with an edge of 3 units. `radius` is that of the outer corners, and
// must be above 3 because the inner ones are smaller by that much.
void Panel(const std::string& name, Color top, Color bottom, Color edge, float radius) {
  constexpr float size = 72;
  Picture picture({{0, 0}, {size, size}}, Scale, edge);
  picture.Fill(Box({1, 1}, {size - 1, size - 1}, radius), edge);
  picture.Fill(Box({4, 4}, {size - 4, size - 4}, radius - 3), top, bottom);
  // The corner ends at radius + 1, since the box starts at 1, so this leaves 3 units to spare. The
  // two borders together must stay below the size: 2 * 26 = 52 of 72 for a radius of 22.
  Save(name, picture, vec4(radius + 4));
}

/// Draws the sunken background of a text field, a slider or a progress bar.
void Groove(const std::string& name, vec2 size, float radius, Color color) {
  Picture picture({{0, 0}, size}, Scale, Darker(color, 0.4f));
  Shape whole = Box(vec2(1), size - 1.0f, radius);
  picture.Fill(whole, Darker(color, 0.4f));
  // The inset and the radius change by the same 2 units, which keeps the edge equally wide around
  // the corners.
  Shape ground = Box(vec2(3), size - 3.0f, radius - 2);
  picture.Fill(ground, color);
  // The darker strip lies along the upper edge, like a shadow that falls into the groove.
  picture.Fill(ground - ground.Moved({0, -3}), Darker(color, 0.2f));
  // The limits keep at least 2 units in the middle to stretch. For 20 by 48 with a radius of 9 the
  // border is min(11, 9, 23) = 9, and 20 - 18 = 2 remain.
  Save(name, picture, vec4(std::min({radius + 2, size.x / 2 - 1, size.y / 2 - 1})));
}

/// Draws the filled part of a slider or a progress bar, or a scrollbar's handle.
void Bar(const std::string& name, vec2 size, Color color) {
  // Half of the shorter side makes the ends semicircles.
  float radius = std::min(size.x, size.y) / 2;
  Picture picture({{0, 0}, size}, Scale, Darker(color, 0.2f));
  Shape whole = Box(vec2(0.5f), size - 0.5f, radius - 0.5f);
  picture.Fill(whole, Lighter(color, 0.15f), color);
  picture.Fill(whole - whole.Moved({0, 3}), Darker(color, 0.15f));
  // One unit less than half of the shorter side leaves 2 units between the borders: a height of 16
  // gives a border of 7.
  Save(name, picture, vec4(radius - 1));
}

// Draws a round handle with a shadow. It passes no border to Save, so none is written to the
// .sprite file.
void Knob(const std::string& name, float size, Color color) {
  Picture picture({vec2(0), vec2(size)}, Scale, Ink);
  vec2 middle(size / 2);
  // The shadow is as large as the knob but lies 1 unit lower, so it shows only below it. It has to
  // be drawn first.
  picture.Fill(Circle(middle - vec2(0, 1), size / 2 - 3), Clear(Ink, 0.35f), Clear(Ink, 0.35f), 3);
  picture.Fill(Circle(middle, size / 2 - 3), Darker(color, 0.35f));
  Shape face = Circle(middle, size / 2 - 5.5f);
  picture.Fill(face, Lighter(color, 0.4f), color);
  picture.Fill(face - face.Moved({0, 3}), Darker(color, 0.1f));
  Save(name, picture);
}

// Draws both the track and the knob of a switch, so each state is a complete picture.
void Toggle(const std::string& name, bool on) {
  Picture picture({{0, 0}, {80, 46}}, Scale, Ink);
  Color color = on ? Green : Grey;
  picture.Fill(Box({2, 3}, {78, 43}, 20), Darker(color, 0.45f));
  Shape ground = Box({5, 6}, {75, 40}, 17);
  picture.Fill(ground, color);
  picture.Fill(ground - ground.Moved({0, -3}), Darker(color, 0.15f));
  // Both positions are 16 units from the middle at 40. The knob's rim has a radius of 18, so it
  // spans 6 to 42 or 38 to 74 and stays within the ground, 5 to 75.
  vec2 middle{on ? 56 : 24, 23};
  picture.Fill(Circle(middle, 18), Darker(color, 0.45f));
  picture.Fill(Circle(middle, 15), White);
  picture.Fill(Circle(middle, 15) - Circle(middle + vec2(0, 3), 15), Hex(0xDDE5F0));
  Save(name, picture);
}

/// Draws a round, translucent button for the HUD.
void ActionButton(const std::string& name, Color color) {
  constexpr float size = 104;
  Picture picture({vec2(0), vec2(size)}, Scale, Ink);
  vec2 middle(size / 2);
  picture.Fill(Circle(middle, 49), Clear(Ink, 0.45f));
  picture.Fill(Circle(middle, 46), Clear(Lighter(color, 0.25f), 0.6f), Clear(color, 0.6f));
  // Only the ring between the two circles is filled, 3.5 units wide, so the translucent face keeps
  // its colour inside it.
  picture.Fill(Circle(middle, 46) - Circle(middle, 42.5f), Clear(White, 0.85f));
  Save(name, picture);
}

/// Draws a square, translucent slot for an item on the HUD.
void Slot(const std::string& name, Color color) {
  constexpr float size = 104;
  Picture picture({vec2(0), vec2(size)}, Scale, Ink);
  picture.Fill(Box(vec2(3), vec2(size - 3), 26), Clear(Ink, 0.45f));
  // The insets of 3 and 6 units match the circles of the action button, 49 and 46 of 52, so the
  // two look alike side by side.
  Shape face = Box(vec2(6), vec2(size - 6), 23);
  picture.Fill(face, Clear(Lighter(color, 0.25f), 0.6f), Clear(color, 0.6f));
  picture.Fill(face - face.Grown(-3.5f), Clear(White, 0.85f));
  // The face's corners end at 6 + 23 = 29, within the border of 32.
  Save(name, picture, vec4(32));
}

/// Draws an empty key of a keyboard, on which the game writes a letter.
void KeyCap(const std::string& name) {
  constexpr float size = 40;
  Picture picture({vec2(0), vec2(size)}, Scale, Ink);
  picture.Fill(Box({1, 1}, {size - 1, size - 1}, 11), Ink);
  picture.Fill(Box({3.5f, 3.5f}, {size - 3.5f, size - 3.5f}, 8.5f), Hex(0xB4C2D8));
  // The face starts 5 units above the grey base, whose visible part looks like the side of the
  // key.
  picture.Fill(Box({3.5f, 8.5f}, {size - 3.5f, size - 3.5f}, 8.5f), White, Hex(0xEDF3FB));
  Save(name, picture, vec4(14, 16, 14, 14));
}

// These pictures go directly into the folder, not into icons/, and are saved by each helper
// itself. A repeated name would replace the earlier picture.
const IconSet widgets([] {
  for (auto [name, color] : {std::pair{"green", Green},
                             {"blue", Blue},
                             {"yellow", Yellow},
                             {"orange", Orange},
                             {"red", Red},
                             {"purple", Purple},
                             {"white", Hex(0xF4F8FF)}})
    Button(Join("button-", name), color);
  Panel("panel", White, Hex(0xE8F1FC), Hex(0x9DB8DC), 22);
  Panel("panel-cream", Cream, Hex(0xFFEBC4), Hex(0xDDA766), 22);
  Panel("panel-dark", Clear(Ink, 0.78f), Clear(Ink, 0.78f), Clear(Ink, 0.78f), 18);
  Groove("input", {72, 52}, 14, White);
  // A track and its fill belong together: the track's edge takes 3 units on each side, so a height
  // of 22 leaves 16, the height of the fill. The scrollbar (20 and 14 wide) and the progress bar
  // (34 and 28 high) follow the same rule.
  Groove("slider-track", {48, 22}, 10, Hex(0xD3DEED));
  Bar("slider-fill", {32, 16}, Blue);
  Knob("slider-handle", 46, White);
  Toggle("toggle-off", false);
  Toggle("toggle-on", true);
  Groove("scrollbar-track", {20, 48}, 9, Hex(0xD3DEED));
  Bar("scrollbar-handle", {14, 40}, Hex(0x8FA6C9));
  Groove("progress-track", {56, 34}, 16, Hex(0x5A6B95));
  Bar("progress-fill", {44, 28}, Green);
  ActionButton("action", Hex(0x7FA8D8));
  Slot("slot", Hex(0x7FA8D8));
  KeyCap("key-cap");
});
}  // namespace
