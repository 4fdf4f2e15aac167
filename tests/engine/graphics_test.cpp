#include "engine/graphics/overlay.h"
#include "tests/engine/drawing.h"

namespace {
using namespace engine;

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};

struct Graphics : DrawingTest {
  /// A square of two units that is seen from the camera.
  Model& Square(vec3 position, Color color) {
    auto mesh = std::make_shared<Mesh>();
    mesh->AddQuad({-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}, {0, 0}, {1, 1});
    mesh->Changed();
    auto material = std::make_shared<Material>();
    material->shader = "unlit";
    material->color = color;
    Object& object = CreateObject("square");
    object.SetPosition(position);
    auto& model = object.Add<Model>();
    model.mesh = mesh;
    model.materials = {material};
    return model;
  }
  /// "r", "g", "b", "." for black and "?" for anything else.
  static char Name(Pixel p) {
    if (p == Pixel{255, 0, 0}) return 'r';
    if (p == Pixel{0, 255, 0}) return 'g';
    if (p == Pixel{0, 0, 255}) return 'b';
    return p == Pixel{0, 0, 0} ? '.' : '?';
  }
};

TEST_F(Graphics, RightIsRightAndUpIsUp) {
  Square({3, 0, 8}, Red);
  Square({0, 3, 8}, Green);
  Square({0, 0, -8}, Blue);
  auto picture = Picture();
  auto at = [&](vec3 place) {
    vec3 pixel = camera->ToScreen(place);
    return Name(picture->Get(int(pixel.x), int(pixel.y)));
  };
  EXPECT_EQ(at({3, 0, 8}), 'r');
  EXPECT_EQ(at({0, 3, 8}), 'g');
  EXPECT_EQ(at({0, 0, 8}), '.');
  EXPECT_GT(camera->ToScreen({3, 0, 8}).x, 32);
  EXPECT_GT(camera->ToScreen({0, 3, 8}).y, 32);
}
}  // namespace
