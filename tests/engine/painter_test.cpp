/*
 * Draws small pictures through a painter and compares their pixels, mostly as rows of letters with
 * one letter per colour. One overlay serves the whole program: in each frame it calls the function
 * stored in `paint` between Begin and End. Show stores such a function and returns the picture of
 * the next frame, so a test has to fill its drawings before it calls Show. The test with a canvas
 * leaves `paint` empty and looks at objects instead.
 */
#include "engine/canvas/painter.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/graphics/overlay.h"
#include "tests/engine/drawing.h"

namespace {
using namespace engine;

Painter painter;
/// Draws the contents of the next frames.
std::function<void()> paint;
Overlay overlay([] {
  // The overlay outlives the single tests, so it also runs in frames for which no test has set a
  // function.
  if (!paint) return;
  painter.Begin();
  paint();
  painter.End();
});

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, White{1, 1, 1, 1};

struct Painting : DrawingTest {
  // The stored function refers to local variables of the test, which are gone by now. A later
  // frame must not call it.
  ~Painting() override { paint = nullptr; }

  std::shared_ptr<Texture> Show(const std::function<void()>& draw) {
    paint = draw;
    return Picture();
  }
  std::shared_ptr<Texture> Show(const Drawing& drawing) {
    return Show([&] { painter.Add(drawing, mat4(1)); });
  }
  /// Names a colour: 'r', 'g', 'w' for white, '.' for black, and '?' for anything else.
  static char Name(Pixel p) {
    // The comparison is exact, so a blended or blurred pixel becomes '?' and makes the comparison
    // of its row fail.
    if (p == Pixel{255, 0, 0}) return 'r';
    if (p == Pixel{0, 255, 0}) return 'g';
    if (p == Pixel{255, 255, 255}) return 'w';
    return p == Pixel{0, 0, 0} ? '.' : '?';
  }
  static std::string Row(const Texture& picture, int y, int from, int to) {
    std::string row;
    // The end is exclusive: from 0 to 12 gives 12 letters.
    for (int x = from; x < to; ++x) row += Name(picture.Get(x, y));
    return row;
  }
  /// Counts the pixels in a rectangle that are not black.
  static int Count(const Texture& picture, Rect area) {
    int count = 0;
    // Includes the lower edges and excludes the upper ones, so {{0, 0}, {20, 20}} covers 400
    // pixels.
    for (int y = int(area.min.y); y < area.max.y; ++y)
      for (int x = int(area.min.x); x < area.max.x; ++x) count += Name(picture.Get(x, y)) != '.';
    return count;
  }
  /// A sprite with columns of red, green, green and white pixels.
  static Sprite Stripes() {
    auto texture = std::make_shared<Texture>(4, 4, Pixel{0, 255, 0});
    for (int y = 0; y < 4; ++y) {
      texture->Set(0, y, {255, 0, 0});
      texture->Set(3, y, {255, 255, 255});
    }
    // Smaller mipmap levels would mix the columns into colours that Name doesn't know.
    texture->mipmaps = false;
    Sprite sprite;
    sprite.texture = texture;
    sprite.rectangle = {0, 0, 4, 4};
    return sprite;
  }
};

TEST_F(Painting, LaterDrawingsCoverEarlierOnes) {
  Drawing below, above;
  below.Rectangle({{2, 2}, {8, 8}}, Red);
  above.Rectangle({{4, 4}, {10, 10}}, Green);
  auto picture = Show([&] {
    painter.Add(below, mat4(1));
    painter.Add(above, mat4(1));
  });
  // Row 3 crosses only the red square, which covers the pixels 2 to 7. Row 5 crosses both, and
  // green hides red from pixel 4 on.
  EXPECT_EQ(Row(*picture, 3, 0, 12), "..rrrrrr....");
  EXPECT_EQ(Row(*picture, 5, 0, 12), "..rrgggggg..");
  picture = Show([&] {
    painter.Add(above, mat4(1));
    painter.Add(below, mat4(1));
  });
  // Only the order of the Add calls has changed. Now red is on top, and of green just the pixels 8
  // and 9 remain.
  EXPECT_EQ(Row(*picture, 5, 0, 12), "..rrrrrrgg..");
}

TEST_F(Painting, DrawingsCanBeMovedTintedAndClipped) {
  Drawing square;
  square.Rectangle({{0, 0}, {4, 4}}, White);
  mat4 moved(1);
  // The last column of the matrix is the translation. The square covers the pixels 5 to 8 in both
  // directions, so row 6 goes through it, and white times the tint gives the tint.
  moved[3] = {5, 5, 0, 1};
  EXPECT_EQ(Row(*Show([&] { painter.Add(square, moved, Red); }), 6, 0, 12), ".....rrrr...");
  EXPECT_EQ(Row(*Show([&] {
              // The clip rectangle isn't moved with the square: of the pixels 5 to 8 it leaves 6
              // and 7.
              painter.Add(square, moved, Green, {{6, 0}, {8, 64}});
            }),
                6, 0, 12),
            "......gg....");
  // The square is rotated by 90 degrees about its corner.
  mat4 turned(0);
  // The columns are the images of the axes, so (x, y) goes to (8 - y, x). The square from 0 to 4
  // ends up between 4 and 8 in x and stays between 0 and 4 in y.
  turned[0] = {0, 1, 0, 0};
  turned[1] = {-1, 0, 0, 0};
  turned[3] = {8, 0, 0, 1};
  EXPECT_EQ(Row(*Show([&] { painter.Add(square, turned); }), 1, 0, 12), "....wwww....");
  EXPECT_EQ(Row(*Show([&] {
              painter.Add(square, mat4(1), {1, 1, 1, 0});
            }),
                1, 0, 12),
            "............");
}

TEST_F(Painting, NineSliceBordersKeepTheirSize) {
  Sprite stripes = Stripes();
  // One column on the left and one on the right are borders, and the two green ones between them
  // stretch.
  stripes.border = {1, 0, 1, 0};
  Drawing drawing;
  drawing.Sliced(stripes, {{1, 0}, {11, 1}});
  // The scale of 2 makes each border two pixels wide, which leaves six of the ten pixels for the
  // middle.
  drawing.Sliced(stripes, {{1, 1}, {11, 2}}, White, 2);
  // Six pixels hold one whole copy of the four columns and the first half of a second one.
  drawing.Tiled(stripes, {{1, 2}, {7, 3}});
  // Stretched to eight pixels, each column is two pixels wide: rrggggww. Half of that is rrgg from
  // the left, or ggww from the right if reversed. The fill cuts the picture off and doesn't
  // squeeze it.
  drawing.Filled(stripes, {{1, 3}, {9, 4}}, {.amount = 0.5f});
  drawing.Filled(stripes, {{1, 4}, {9, 5}}, {.amount = 0.5f, .reversed = true});
  auto picture = Show(drawing);
  const char* rows[] = {".rggggggggw.", ".rrggggggww.", ".rggwrg.....", ".rrgg.......",
                        ".....ggww..."};
  for (int y = 0; y < 5; ++y) EXPECT_EQ(Row(*picture, y, 0, 12), rows[y]) << "row " << y;
}

TEST_F(Painting, ACroppedImageFillsItsAreaWithTheMiddleOfItsSprite) {
  Object& canvas = CreateObject("canvas");
  canvas.Add<Canvas>().referenceSize = vec2(64);
  Object& narrow = CreateObject("narrow", &canvas);
  narrow.Add<Area>().SetOffsets({0, 0}, {-60, -56});  // 4 x 8 pixels in the lower left corner
  auto& image = narrow.Add<Image>();
  image.sprite = std::make_shared<Sprite>(Stripes());
  EXPECT_EQ(Row(*Picture(), 4, 0, 6), "rggw..");
  image.cropped = true;
  // The area is half as wide as it is high, so only the middle half of the square sprite fits its
  // shape. These are the two green columns. Without cropping, all four columns were squeezed in.
  EXPECT_EQ(Row(*Picture(), 4, 0, 6), "gggg..");
}

TEST_F(Painting, ARadialFillShowsAFractionOfThePicture) {
  Sprite white;
  white.texture = std::make_shared<Texture>(1, 1);
  white.rectangle = {0, 0, 1, 1};
  // The quarters of the picture in clockwise order, starting at the upper right, since y points
  // up.
  const Rect corners[] = {
      {{20, 20}, {40, 40}}, {{20, 0}, {40, 20}}, {{0, 0}, {20, 20}}, {{0, 20}, {20, 40}}};
  for (bool reversed : {false, true})
    for (int quarters = 0; quarters <= 4; ++quarters) {
      Drawing clock;
      clock.Filled(white, {{0, 0}, {40, 40}},
                   {PictureFill::Method::Radial, quarters / 4.0f, reversed, 0});
      auto picture = Show(clock);
      // An amount of 2/4 fills the first two quarters and leaves the others black. The reversed
      // fill starts at the upper left and goes the other way round, hence 3 - i. A full quarter
      // has 20 x 20 = 400 pixels.
      for (int i = 0; i < 4; ++i)
        EXPECT_EQ(Count(*picture, corners[reversed ? 3 - i : i]), i < quarters ? 400 : 0);
    }
}

TEST_F(Painting, TextIsDrawnOnWholePixels) {
  TextLayout layout;
  layout.Set("ILL", {.size = 30, .align = TextAlign::LowerLeft}, {60, 40});
  Drawing drawing;
  drawing.Text(layout, {0, 0}, White);
  auto whole = Show(drawing);
  EXPECT_GT(Count(*whole, {{0, 0}, {64, 40}}), 100);
  EXPECT_EQ(Count(*whole, {{0, 40}, {64, 64}}), 0);
  // Nothing may be drawn to the right of the caret behind the third letter, which is the end of
  // the line.
  EXPECT_EQ(Count(*whole, {vec2(std::ceil(layout.CaretAt(3).foot.x), 0), {64, 40}}), 0);
  // Text at a fraction of a pixel would be blurred, so it is moved to the nearest whole pixel.
  mat4 moved(1);
  moved[3] = {0.4f, -0.4f, 0, 1};
  // Both 0.4 and -0.4 round to 0, so each pixel has to be the same as without the move.
  EXPECT_EQ(Show([&] { painter.Add(drawing, moved); })->Pixels(), whole->Pixels());
}

TEST_F(Painting, ManyWidgetsNeedFewDrawCalls) {
  Sprite button = Stripes();
  TextLayout word;
  word.Set("ok", {.size = 6}, {12, 8});
  std::vector<Drawing> widgets(24);
  for (int i = 0; i < 24; ++i) {
    // A grid of four columns and six rows: widget 5 has its corner at (15, 10). With 12 x 8 pixels
    // the widgets don't overlap, so their order can change without changing the picture.
    vec2 corner(i % 4 * 15, i / 4 * 10);
    widgets[i].Image(button, {corner, corner + vec2(12, 8)});
    widgets[i].Text(word, corner, Red);
  }
  Show([&] {
    for (auto& widget : widgets) painter.Add(widget, mat4(1));
  });
  // Pictures and texts were added in turn, 48 pieces in all. Two batches are possible only if the
  // painter joins pieces that were not added one after the other.
  EXPECT_EQ(painter.BatchCount(), 2);
}

TEST_F(Painting, MaterialChangesApplyInTheNextFrame) {
  Drawing drawing;
  drawing.material = std::make_shared<Material>();
  drawing.material->shader = "unlit";
  drawing.Image(std::make_shared<Texture>(1, 1), {{0, 0}, {4, 1}});
  EXPECT_EQ(Row(*Show(drawing), 0, 0, 6), "wwww..");
  // The drawing isn't built again, so the colour has to be read from the material in each frame.
  drawing.material->color = Red;
  EXPECT_EQ(Row(*Show(drawing), 0, 0, 6), "rrrr..");
}
}  // namespace
