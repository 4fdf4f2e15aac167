/*
 * Checks that a Figure, which draws the models below its object together, saves draw calls without
 * changing the picture. Tests build a figure from cubes with Part and then use Calls, which draws
 * the scene once with the Figure disabled and once enabled, compares both pictures and returns the
 * calls of the second. The camera and the hidden window come from DrawingTest.
 */
#include "engine/graphics/figure.h"

#include <gtest/gtest.h>

#include "engine/graphics/air.h"
#include "engine/graphics/gpu.h"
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
  /// Adds a cube to the figure, with a material of this colour.
  Model& Part(vec3 position, Color color, Object* parent = nullptr) {
    auto& part = CreateObject("part", parent ? parent : &root).Add<Model>();
    part.mesh = Load<Mesh>("models/cube");
    // Every part gets a material of its own, so parts of one colour share a draw call only if the
    // figure compares what materials contain, not which object they are.
    part.OwnMaterial().color = color;
    if (color.a < 1) part.OwnMaterial().surface = Surface::Blended;
    part.Owner().SetLocalPosition(position);
    // The turn depends on the position, so that each part has a different matrix to get wrong.
    part.Owner().SetLocalAngles({20 * position.x, 40 * position.y, 0});
    return part;
  }
  /// Returns the number of draw calls for the figure, and checks that it looks the same as when its
  /// parts are drawn separately.
  int Calls() {
    auto calls = [&](bool asFigure) {
      root.Get<Figure>()->SetEnabled(asFigure);
      // The counter keeps running, so the calls of this picture are the difference.
      auto before = Gpu::drawn.calls;
      (asFigure ? combined : separate) = Picture();
      return static_cast<int>(Gpu::drawn.calls - before);
    };
    calls(false);
    int count = calls(true), different = 0, lit = 0;
    for (int y = 0; y < 64; ++y)
      for (int x = 0; x < 64; ++x) {
        Pixel a = combined->Get(x, y), b = separate->Get(x, y);
        // A pixel differs if its three channels are off by more than 6 in total.
        different += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 6;
        lit += a.r + a.g + a.b > 0;
      }
    EXPECT_LE(different, 4) << "only single pixels at edges may differ";
    // Two black pictures would be equal, too, so something must be visible.
    EXPECT_GT(lit, 50);
    return count;
  }

  // Created after the base constructors have reset the engine and before the body of the
  // constructor uses it.
  Object& root = CreateObject("figure");
  std::shared_ptr<Texture> combined, separate;
};

constexpr Color Opaque{1, 0, 0, 1}, OtherOpaque{0, 1, 0, 1}, Transparent{0, 0, 1, 0.5f};

TEST_F(FigureTest, AFigureIsDrawnInOneCallForEachMaterial) {
  Part({-2, 0, 0}, Opaque);
  auto& arm = Part({0, 1, 0}, Opaque);
  auto& hand = Part({1.5f, 0.5f, 0}, Opaque, &arm.Owner());
  EXPECT_EQ(Calls(), 1);

  arm.Owner().SetLocalAngles({0, 0, 50});
  hand.Owner().SetLocalScale(vec3(0.5f));
  EXPECT_EQ(Calls(), 1) << "moved";
  hand.OwnMaterial().color = OtherOpaque;
  EXPECT_EQ(Calls(), 2) << "another colour";
  Part({0, -1.5f, 0}, OtherOpaque);
  EXPECT_EQ(Calls(), 2) << "a new part";
  Part({0, 0, -1.2f}, Transparent);
  Part({0.3f, 0, -2.4f}, Transparent);
  EXPECT_EQ(Calls(), 4) << "transparent parts are drawn one by one";
  arm.visible = false;
  EXPECT_EQ(Calls(), 4) << "its child is still drawn";
  arm.Owner().SetActive(false);
  // Only the hand and one other part are green, so that other part keeps the green call alive.
  EXPECT_EQ(Calls(), 4) << "its child is hidden, too";
  DestroyNow(&arm.Owner());
  EXPECT_EQ(Calls(), 4);
}

TEST_F(FigureTest, AFigureUpdatesWhenTheMeshOfAPartChanges) {
  // A copy, since stretching the loaded cube would change it for every other user.
  auto mesh = std::make_shared<Mesh>(*Load<Mesh>("models/cube"));
  Part({-1, 0, 0}, Opaque).mesh = mesh;
  Part({1, 0, 0}, Opaque);
  EXPECT_EQ(Calls(), 1);
  for (Vertex& vertex : mesh->vertices) vertex.position.y *= 3;
  mesh->Changed();
  // The number of calls stays the same either way; the comparison of pictures inside Calls is what
  // finds outdated vertices.
  EXPECT_EQ(Calls(), 1);
}

TEST_F(FigureTest, AFigureWithTooManyPartsForOneDrawCallNeedsTwo) {
  // Five rows of eight, as i / 8 is an integer division. Two calls for 40 parts mean that one call
  // holds at least 20.
  for (int i = 0; i < 40; ++i) Part({i % 8 - 3.5f, i / 8 - 2.5f, 0}, Opaque);
  EXPECT_EQ(Calls(), 2);
}

TEST_F(FigureTest, ANestedFigureIsDrawnSeparately) {
  Part({-1, 0, 0}, Opaque);
  Object& rider = CreateObject("rider", &root);
  rider.Add<Figure>();
  Part({1, 0, 0}, Opaque, &rider);
  Part({1, 1, 0}, Opaque, &rider);
  // One call for the part of the outer figure and one for both parts of the rider.
  EXPECT_EQ(Calls(), 2);
  EXPECT_TRUE(rider.Child(0).Get<Model>()->InView());
}

TEST_F(FigureTest, PartsOnLayersThatTheCameraSkipsArentDrawn) {
  Part({-1, 0, 0}, Opaque);
  Part({1, 0, 0}, Opaque).Owner().SetLayer(Layer::UI);
  camera->layers = Layer::Mask(Layer::Default);
  EXPECT_EQ(Calls(), 1);
}

TEST_F(FigureTest, ADistantFigureHasFewerTriangles) {
  camera->fieldOfView = 6;
  Part({0, 0, 0}, Opaque).mesh = Load<Mesh>("mobs/army/crew");
  auto triangles = [&](float distance) {
    root.SetPosition({0, 0, distance});
    const auto before = Gpu::drawn.triangles;
    Picture();
    return Gpu::drawn.triangles - before;
  };
  const auto near = triangles(8), farther = triangles(15), far = triangles(30);
  EXPECT_GT(near, farther);
  EXPECT_GT(farther, far);
  // The simplest version must still be drawn, not left out.
  EXPECT_GT(far, 0);
}

}  // namespace
