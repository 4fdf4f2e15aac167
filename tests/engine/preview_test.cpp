/*
 * Shows cubes in a preview on a canvas and examines the pixels of the whole picture. The fixture
 * builds the canvas from a template, and each test hands an object to the preview with Show and
 * then renders frames. The preview covers the pixels 0 to 31 in both directions, so its middle is
 * at (16, 16), while the main camera looks at (32, 32). From Show on, the object belongs to the
 * preview until it is replaced or gets another parent.
 */
#include "engine/canvas/preview.h"

#include "engine/canvas/canvas.h"
#include "engine/graphics/air.h"
#include "tests/engine/drawing.h"

namespace {
using namespace engine;

/// A canvas of 64 x 64 pixels. Its lower left quarter has a mask with a preview inside.
struct Previews : DrawingTest {
  Previews() {
    auto view = Template::FromText(
        "<object name='canvas'> <Canvas referenceSize='64 64'/>"
        "  <object name='frame'> <Area anchor='0 0' pivot='0 0' size='32 32'/> <Mask/>"
        "    <object name='preview'> <Area/> <Preview slope='0'/> </object>"
        "  </object>"
        "</object>",
        "previews");
    // A mistake in the template would otherwise show up only later, as a missing object.
    EXPECT_EQ(view->Problems(), 0) << log;
    canvas = Instantiate(*view);
    preview = canvas->GetInChildren<Preview>();
  }
  static Model& Cube(Color color) {
    auto& model = CreateObject("cube").Add<Model>();
    model.mesh = Load<Mesh>("models/cube");
    // Without light the pixels have exactly the colour of the material, which the tests compare.
    model.OwnMaterial().shader = "unlit";
    model.OwnMaterial().color = color;
    return model;
  }

  Ref<Object> canvas;
  Ref<Preview> preview;
};

TEST_F(Previews, ShowAnObjectThatOtherCamerasDontSee) {
  auto& cube = Cube({1, 0, 0, 1});
  cube.Owner().SetPosition({0, 0, 5});
  const Pixel red{255, 0, 0, 255}, nothing{0, 0, 0, 255};
  EXPECT_EQ(Picture()->Get(32, 32), red);

  // The reference becomes false when its object is destroyed. At the end this proves that showing
  // a second object destroys the first.
  Ref<Object> first = cube.Owner();
  preview->Show(*first);
  auto picture = Picture();
  EXPECT_EQ(picture->Get(16, 16), red);
  EXPECT_EQ(picture->Get(1, 1), nothing) << "the background of the preview is transparent";
  // This pixel lies just outside the preview, near the middle where the main camera showed the
  // cube before.
  EXPECT_EQ(picture->Get(36, 36), nothing);

  preview->Show(Cube({0, 1, 0, 1}).Owner());
  EXPECT_EQ(Picture()->Get(16, 16), (Pixel{0, 255, 0, 255}));
  EXPECT_FALSE(first);
}

TEST_F(Previews, FitTheObjectIntoTheirAreaAtEveryRotation) {
  Object& rod = Cube({1, 0, 0, 1}).Owner();
  rod.SetLocalScale({4, 1, 0.5f});
  preview->Show(rod);
  for (float turn : {0.0f, 30.0f, 90.0f}) {
    rod.SetLocalAngles({0, turn, 0});
    auto picture = Picture();
    int width = 0;
    for (int x = 0; x < 32; ++x) width += picture->Get(x, 16).r > 0;
    EXPECT_LT(width, 32) << turn;
    // At 0 degrees the long side of 4 units faces the viewer and fills more than half of the
    // width. At 90 degrees only the end of 0.5 units is seen.
    EXPECT_GT(width, turn == 0 ? 16 : 2) << turn;
    EXPECT_EQ(picture->Get(0, 16).r, 0) << turn;
  }
}

TEST_F(Previews, WithAHeightKeepTheSizeOfAnObjectThatGrows) {
  preview->height = 4;
  auto& cube = Cube({1, 0, 0, 1});
  auto width = [&] {
    preview->Show(cube.Owner());
    auto picture = Picture();
    int count = 0;
    // Counts red only. The child that is added later is blue, so it can't add to the width.
    for (int x = 0; x < 32; ++x) count += picture->Get(x, 4).r > 0;
    return count;
  };
  const int alone = width();
  EXPECT_GT(alone, 4);
  Cube({0, 0, 1, 1}).Owner().SetParent(&cube.Owner(), Placement::KeepLocal);
  cube.Owner().Child(0).SetLocalPosition({0, 1.5f, 0});
  // The child makes the object taller. A preview that fitted the whole object would now show the
  // first cube smaller.
  EXPECT_EQ(width(), alone);
}

TEST_F(Previews, AreRenderedOnlyWhileVisible) {
  auto& cube = Cube({1, 0, 0, 1});
  preview->Show(cube.Owner());
  Frame();
  EXPECT_TRUE(cube.InView());
  preview->GetArea().position = {0, 40};  // scrolled out of the frame
  Frame();
  EXPECT_FALSE(cube.InView());
  // The frame is 32 pixels high, so a preview moved up by 10 is still partly visible and has to be
  // rendered.
  preview->GetArea().position = {0, 10};
  Frame();
  EXPECT_TRUE(cube.InView());
  canvas->SetActive(false);
  Frame();
  EXPECT_FALSE(cube.InView());

  cube.Owner().SetParent(nullptr);  // takes the object back from the preview
  EXPECT_FALSE(preview->Shown());
  Destroy(canvas.Get());
  Frame();
  // The cube survives since it left the preview before the canvas was destroyed.
  EXPECT_TRUE(cube.Owner().Alive());
  EXPECT_TRUE(FindAll<Diorama>().empty());
}

}  // namespace
