#include "engine/graphics/figure.h"

#include <gtest/gtest.h>

#include "engine/graphics/air.h"
#include "engine/graphics/card.h"
#include "tests/engine/drawing.h"

namespace {
using namespace engine;

struct FigureTest : DrawingTest {
  FigureTest() {
    root.Add<Figure>();
    root.SetPosition({0, 0, 5});
    root.SetAngles({0, 30, 10});
    root.SetLocalScale(vec3(0.6f));
    Object& sun = CreateObject("sun");
    sun.SetAngles({50, 30, 0});
    sun.Add<Light>().kind = Light::Kind::Sun;
  }
  /// A cube of a colour, which is its material's.
  Model& Part(vec3 place, Color color, Object* parent = nullptr) {
    auto& part = CreateObject("part", parent ? parent : &root).Add<Model>();
    part.mesh = Load<Mesh>("models/cube");
    part.OwnMaterial().color = color;
    if (color.a < 1) part.OwnMaterial().surface = Surface::Blended;
    part.Owner().SetLocalPosition(place);
    part.Owner().SetLocalAngles({20 * place.x, 40 * place.y, 0});
    return part;
  }
  /// How many calls draw it. Whatever was changed, it looks as if its parts were drawn one by one.
  int Calls() {
    auto calls = [&](bool asFigure) {
      root.Get<Figure>()->SetEnabled(asFigure);
      auto before = Card::drawn.calls;
      (asFigure ? together : apart) = Picture();
      return static_cast<int>(Card::drawn.calls - before);
    };
    calls(false);
    int count = calls(true), different = 0, lit = 0;
    for (int y = 0; y < 64; ++y)
      for (int x = 0; x < 64; ++x) {
        Pixel a = together->Get(x, y), b = apart->Get(x, y);
        different += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 6;
        lit += a.r + a.g + a.b > 0;
      }
    EXPECT_LE(different, 4) << "but for an edge's pixel";
    EXPECT_GT(lit, 50);
    return count;
  }

  Object& root = CreateObject("figure");
  std::shared_ptr<Texture> together, apart;
};

constexpr Color Rosy{1, 0, 0, 1}, Leafy{0, 1, 0, 1}, Glass{0, 0, 1, 0.5f};

TEST_F(FigureTest, IsDrawnInOneCallWhateverItsPartsDo) {
  Part({-2, 0, 0}, Rosy);
  auto& arm = Part({0, 1, 0}, Rosy);
  auto& hand = Part({1.5f, 0.5f, 0}, Rosy, &arm.Owner());
  EXPECT_EQ(Calls(), 1);

  arm.Owner().SetLocalAngles({0, 0, 50});
  hand.Owner().SetLocalScale(vec3(0.5f));
  EXPECT_EQ(Calls(), 1) << "moved";
  hand.OwnMaterial().color = Leafy;
  EXPECT_EQ(Calls(), 2) << "another colour";
  Part({0, -1.5f, 0}, Leafy);
  EXPECT_EQ(Calls(), 2) << "a new part";
  Part({0, 0, -1.2f}, Glass);
  Part({0.3f, 0, -2.4f}, Glass);
  EXPECT_EQ(Calls(), 4) << "one sees through the glass";
  arm.visible = false;
  EXPECT_EQ(Calls(), 4) << "hidden, but not what hangs on it";
  arm.Owner().SetActive(false);
  EXPECT_EQ(Calls(), 4) << "hidden with what hangs on it";
  DestroyNow(&arm.Owner());
  EXPECT_EQ(Calls(), 4);
}

TEST_F(FigureTest, SeesANewShapeOfAPart) {
  auto mesh = std::make_shared<Mesh>(*Load<Mesh>("models/cube"));
  Part({-1, 0, 0}, Rosy).mesh = mesh;
  Part({1, 0, 0}, Rosy);
  EXPECT_EQ(Calls(), 1);
  for (Vertex& vertex : mesh->vertices) vertex.position.y *= 3;
  mesh->Changed();
  EXPECT_EQ(Calls(), 1);
}

TEST_F(FigureTest, MayHaveMorePartsThanTheCardMovesAtOnce) {
  for (int i = 0; i < 40; ++i) Part({i % 8 - 3.5f, i / 8 - 2.5f, 0}, Rosy);
  EXPECT_EQ(Calls(), 2);
}

TEST_F(FigureTest, ARiderIsAFigureOfHisOwn) {
  Part({-1, 0, 0}, Rosy);
  Object& rider = CreateObject("rider", &root);
  rider.Add<Figure>();
  Part({1, 0, 0}, Rosy, &rider);
  Part({1, 1, 0}, Rosy, &rider);
  EXPECT_EQ(Calls(), 2);
  EXPECT_TRUE(rider.Child(0).Get<Model>()->InView());
}

TEST_F(FigureTest, OnlyWhatTheCameraSeesOfItsLayersIsDrawn) {
  Part({-1, 0, 0}, Rosy);
  Part({1, 0, 0}, Rosy).Owner().SetLayer(Layer::UI);
  camera->layers = Layer::Mask(Layer::Default);
  EXPECT_EQ(Calls(), 1);
}

TEST_F(FigureTest, LosesItsSmallCurvesStepByStepTheFartherItIs) {
  camera->fieldOfView = 6;
  Part({0, 0, 0}, Rosy).mesh = Load<Mesh>("mobs/army/crew");
  auto triangles = [&](float away) {
    root.SetPosition({0, 0, away});
    const auto before = Card::drawn.triangles;
    Picture();
    return Card::drawn.triangles - before;
  };
  const auto near = triangles(8), farther = triangles(15), far = triangles(30);
  EXPECT_GT(near, farther);
  EXPECT_GT(farther, far);
  EXPECT_GT(far, 0);
}

}  // namespace
