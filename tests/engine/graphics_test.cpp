/*
 * Draws small scenes into the hidden window and checks single pixels, which covers cameras,
 * blending, fog, light, shaders, textures and model files. Most tests place plain squares with
 * Square and ask ColorAt for the colour at a point of the world; that call projects the point with
 * the camera, draws a new frame and names the pixel. Changes made between two such calls therefore
 * show up in the second one. Content writes shaders, pictures and models to a temporary folder and
 * mounts it, so that they load like the files of the game.
 */
#include <filesystem>

#include "engine/graphics/air.h"
#include "engine/graphics/model.h"
#include "engine/graphics/overlay.h"
#include "tests/engine/drawing.h"

namespace {
using namespace engine;

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1}, White{1, 1, 1, 1};

std::function<void()> overlay;
// Registered once for the whole program, it draws nothing until a test sets the function above.
Overlay forTests([] {
  if (overlay) overlay();
});

/// A camera at the origin that looks forward at squares of plain colours.
struct Graphics : DrawingTest {
  // Otherwise the overlay of one test would cover the pictures of the tests after it.
  ~Graphics() override { overlay = nullptr; }

  /// Creates a square of 2 x 2 units that faces the camera.
  Model& Square(vec3 position, Color color) {
    auto mesh = std::make_shared<Mesh>();
    mesh->AddQuad({-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}, {0, 0}, {1, 1});
    mesh->Changed();
    auto material = std::make_shared<Material>();
    // Draws the colour as it is, without light, so that pixels can be compared with pure colours.
    material->shader = "unlit";
    material->color = color;
    Object& object = CreateObject("square");
    object.SetPosition(position);
    auto& model = object.Add<Model>();
    model.mesh = mesh;
    model.materials = {material};
    return model;
  }
  /// Writes a file and mounts its folder, so that it can be loaded as a resource.
  static void Content(const std::string& file, const std::string& text) {
    // A folder for each test keeps the files of different tests apart.
    auto folder = std::filesystem::temp_directory_path() / "graphics-test" /
                  testing::UnitTest::GetInstance()->current_test_info()->name();
    std::filesystem::create_directories((folder / file).parent_path());
    std::ofstream(folder / file) << text;
    Resources::Mount(folder.string());
  }

  /// Names a colour: 'r', 'g', 'b', 'w' for white, '.' for black, and '?' for anything else.
  static char Name(Pixel p) {
    auto full = [](int value) { return value > 250 ? 1 : value < 5 ? 0 : 8; };
    // A full channel counts 1, 2 or 4 and an empty one 0, so pure mixtures give an index from 0 to
    // 7: green is 2, white 7. A channel in between adds at least 8 and ends up as '?'.
    int kind = full(p.r) + 2 * full(p.g) + 4 * full(p.b);
    return kind < 8 ? ".rg?b??w"[kind] : '?';
  }
  /// Draws a frame and returns the colour at a point of the world.
  char ColorAt(vec3 point) { return Name(PixelAt(point)); }
  Pixel PixelAt(vec3 point) {
    // Projected before the frame is drawn, with the camera as the test has just set it.
    vec3 pixel = camera->ToScreen(point);
    return Picture()->Get(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
  }
};

TEST_F(Graphics, XPointsRightAndYPointsUpOnTheScreen) {
  Square({3, 0, 8}, Red);
  Square({0, 3, 8}, Green);
  // This square is behind the camera. Projected without regard to that it would land in the middle
  // of the picture, which must stay black.
  Square({0, 0, -8}, Blue);
  EXPECT_EQ(ColorAt({3, 0, 8}), 'r');
  EXPECT_EQ(ColorAt({0, 3, 8}), 'g');
  EXPECT_EQ(ColorAt({0, 0, 8}), '.');
  EXPECT_GT(camera->ToScreen({3, 0, 8}).x, 32);
  EXPECT_GT(camera->ToScreen({0, 3, 8}).y, 32);
  EXPECT_LT(camera->ToScreen({0, 0, -8}).z, 0);
}

TEST_F(Graphics, BackFacesAreHiddenUnlessTwoSided) {
  auto& square = Square({0, 0, 5}, Red);
  square.Owner().SetAngles({0, 180, 0});
  EXPECT_EQ(ColorAt({0, 0, 5}), '.');
  square.OwnMaterial().twoSided = true;
  EXPECT_EQ(ColorAt({0, 0, 5}), 'r');
}

TEST_F(Graphics, CamerasConvertPositionsToTheScreenAndBack) {
  camera->Owner().SetPosition({1, 2, 3});
  camera->Owner().SetAngles({10, 20, 0});
  camera->area = {0.5f, 0, 0.5f, 1};
  // Runs once without an orthographic size and once with one, on a camera that covers only the
  // right half of the window.
  for (float size : {0.0f, 4.0f}) {
    camera->orthographicSize = size;
    vec3 point(3, 2, 9), pixel = camera->ToScreen(point);
    EXPECT_LT(glm::distance(camera->FromScreen(vec2(pixel), pixel.z), point), 1e-3f);
    auto ray = camera->RayThrough(vec2(pixel));
    // The cross product is zero if the point lies on the ray.
    EXPECT_LT(glm::length(glm::cross(ray.direction, point - ray.origin)), 1e-3f);
  }
}

TEST_F(Graphics, TransparentSurfacesBlendFromFarToNear) {
  // The squares are created in the wrong order, so that the test depends on sorting.
  auto& glass = Square({0, 0, 4}, {0, 0, 1, 0.5f});
  glass.materials[0]->surface = Surface::Blended;
  auto& farGlass = Square({0, 0, 6}, {0, 1, 0, 0.5f});
  farGlass.materials[0]->surface = Surface::Blended;
  Square({0, 0, 8}, Red);
  Square({0, 0, 9}, Green);
  Pixel mixed = PixelAt({0, 0, 4});  // red, half covered by green, and then half covered by blue
  // Red 255 is halved by the green glass to 128 and by the blue one to 64. Green gets 128 from its
  // glass and is halved to 64, and blue ends at 128. Blending in the order of creation would swap
  // green and blue.
  EXPECT_NEAR(mixed.r, 64, 2);
  EXPECT_NEAR(mixed.g, 64, 2);
  EXPECT_NEAR(mixed.b, 128, 2);

  glass.materials[0]->surface = Surface::Added;
  farGlass.visible = false;
  mixed = PixelAt({0, 0, 4});
  // Adding leaves the red behind it at 255 and puts half of the blue on top.
  EXPECT_NEAR(mixed.r, 255, 2);
  EXPECT_NEAR(mixed.b, 128, 2);

  glass.materials[0]->surface = Surface::CutOut;
  glass.materials[0]->SetFloat("_Cutoff", 0.6f);
  // The alpha of 0.5 is below the cutoff of 0.6, so the pixel is dropped. With 0.4 it is kept and
  // drawn as solid blue, not blended.
  EXPECT_EQ(ColorAt({0, 0, 4}), 'r');
  glass.materials[0]->SetFloat("_Cutoff", 0.4f);
  EXPECT_EQ(ColorAt({0, 0, 4}), 'b');

  auto& sign = Square({0, 0, 20}, White);
  sign.materials[0]->depth = false;
  EXPECT_EQ(ColorAt({0, 0, 20}), 'w') << "without a depth test it covers nearer surfaces";
}

TEST_F(Graphics, CamerasDrawByOrderBelowAndAboveTheCanvas) {
  Square({0, 0, 5}, Red);
  auto& preview = Square({0, 0, 5}, Green);
  preview.Owner().SetLayer(Layer::ClothesPreview);
  camera->layers = Layer::Mask(Layer::Default);
  EXPECT_EQ(ColorAt({0, 0, 5}), 'r');

  auto& second = CreateObject("second").Add<Camera>();
  second.layers = Layer::Mask(Layer::ClothesPreview);
  // Keeps the picture of the first camera but not its depth, since both squares are equally far
  // away.
  second.clear = Camera::Clear::Depth;
  second.order = 1;
  second.area = {0, 0, 0.5f, 1};
  auto row = [&] {
    auto picture = Picture();
    // x = 16 is the middle of the left half, which the second camera covers. x = 34 is just
    // outside of it and shows the first camera.
    return std::string{Name(picture->Get(16, 32)), Name(picture->Get(34, 32))};
  };
  EXPECT_EQ(row(), "gr");

  overlay = [] {
    Mesh mesh;
    mesh.AddQuad({0, 0, 0}, {0, 64, 0}, {64, 64, 0}, {64, 0, 0}, {0, 0}, {1, 1});
    Material blue;
    blue.shader = "unlit";
    blue.color = Blue;
    DrawNow(mesh, 0, blue, PixelsToClip());
    blue.color = White;
    // Lets only columns 40 to 49 through, so the white square, though as large as the window,
    // appears as a stripe.
    ClipTo({40, 0, 10, 64});
    DrawNow(mesh, 0, blue, PixelsToClip());
  };
  EXPECT_EQ(row(), "bb");
  auto picture = ReadScreen();
  EXPECT_EQ(Name(picture->Get(39, 5)), 'b');
  EXPECT_EQ(Name(picture->Get(40, 5)), 'w');
  EXPECT_EQ(Name(picture->Get(50, 5)), 'b');
  second.order = Camera::AboveCanvas;
  // The second camera now draws after the overlay and covers it, but only in its own half.
  EXPECT_EQ(row(), "gb");
}

TEST_F(Graphics, FogFadesDistantObjectsIntoTheSky) {
  camera->clear = Camera::Clear::Sky;
  auto& air = CreateObject("air").Add<Air>();
  air.sky = std::make_shared<Material>();
  air.sky->shader = "canvas";
  air.sky->color = Green;
  Square({0, 0, 5}, Red);
  Square({10, 0, 30}, Red).Owner().SetLocalScale(vec3(9));
  Square({-10, 0, 30}, Red).Owner().SetLocalScale(vec3(9));
  // Lies in the same direction as the left square, as -500 / 1500 equals -10 / 30, so it becomes
  // visible only where fog hides that square.
  auto& cloud = Square({-500, 0, 1500}, Blue);  // far beyond the far clipping plane
  cloud.Owner().SetLocalScale(vec3(400));
  cloud.Owner().SetLayer(Layer::Sky);
  EXPECT_EQ(ColorAt({10, 0, 30}), 'r') << "clear air";
  EXPECT_EQ(ColorAt({0, 10, 30}), 'g') << "nothing but sky";

  air.fog = true;
  camera->farClip = 31;
  EXPECT_EQ(ColorAt({0, 0, 5}), 'r');
  EXPECT_EQ(ColorAt({10, 0, 30}), 'g');
  EXPECT_EQ(ColorAt({-10, 0, 30}), 'b') << "a cloud";
  EXPECT_EQ(ColorAt({10, 0, 30}), 'g') << "the fog hides it before the clipping plane cuts it off";
  // Fog depends on the far clipping plane: at 30 units the square is lost with a plane at 31 and
  // clear with one at 100.
  camera->farClip = 100;
  EXPECT_EQ(ColorAt({10, 0, 30}), 'r');
  camera->haze.a = 0.1f;
  EXPECT_EQ(ColorAt({10, 0, 30}), 'g') << "under water";

  camera->haze.a = 0;
  camera->farClip = 31;
  auto& ground = Square({0, -90, 0}, Red).Owner();
  ground.SetLocalScale(vec3(9));
  ground.SetAngles({90, 0, 0});
  camera->Owner().SetAngles({90, 0, 0});
  // The ground is 90 units away with the plane at 31, so depth below the camera must not count
  // like distance to the side.
  EXPECT_EQ(ColorAt({0, -90, 0}), 'r') << "fog doesn't hide the ground below a high camera";
}

TEST_F(Graphics, ACameraShowsItsOwnSkyOrElseTheOneOfTheHighestOrder) {
  camera->clear = Camera::Clear::Sky;
  auto add = [](Object& object, Color color, int order) {
    auto& air = object.Add<Air>();
    air.sky = std::make_shared<Material>();
    air.sky->shader = "canvas";
    air.sky->color = color;
    air.order = order;
    return Ref<Air>(air);
  };
  const vec3 inFront(0, 0, 5);
  add(CreateObject("night"), Blue, 1);
  add(CreateObject("day"), Red, 0);
  EXPECT_EQ(ColorAt(inFront), 'b');
  DestroyNow(FindObject("night"));
  EXPECT_EQ(ColorAt(inFront), 'r') << "the other air applies again";
  auto other = add(CreateObject("other camera"), White, 2);
  // This air has the highest order, but it sits on a camera and so applies only to that one. The
  // camera draws first, and the main camera then clears its picture away.
  other->Owner().Add<Camera>().order = -1;
  EXPECT_EQ(ColorAt(inFront), 'r');
  auto own = add(camera->Owner(), Green, 0);
  // Its order is only 0, but the air on the camera's own object comes before all others.
  EXPECT_EQ(ColorAt(inFront), 'g');
  own->SetEnabled(false);
  EXPECT_EQ(ColorAt(inFront), 'r');
}

TEST_F(Graphics, ADioramaHasItsOwnObjectsAndLights) {
  auto lit = [&](vec3 position) -> Object& {
    auto& square = Square(position, White);
    square.materials[0]->shader = "lit";
    return square.Owner();
  };
  Object& inside = CreateObject("diorama");
  inside.Add<Diorama>();
  lit({0, 0, 5}).SetParent(&inside);
  lit({3, 0, 6});
  auto sun = [](Object* parent, Color color) {
    auto& light = CreateObject("sun", parent).Add<Light>();
    light.kind = Light::Kind::Sun;
    light.color = color;
  };
  sun(nullptr, Red);
  sun(&inside, Green);
  // Both ambient colours are black, so the colour of a square shows which sun reaches it.
  CreateObject("air").Add<Air>().ambient = {0, 0, 0, 1};
  CreateObject("air", &inside).Add<Air>().ambient = {0, 0, 0, 1};
  EXPECT_EQ(ColorAt({0, 0, 5}), '.') << "cameras outside of the diorama don't see it";
  EXPECT_EQ(ColorAt({3, 0, 6}), 'r');
  camera->Owner().SetParent(&inside);
  EXPECT_EQ(ColorAt({0, 0, 5}), 'g');
  EXPECT_EQ(ColorAt({3, 0, 6}), '.');
}

TEST_F(Graphics, TheSunAndLampsLightSurfaces) {
  auto cube = Load<Mesh>("models/cube");
  ASSERT_TRUE(cube);
  auto& model = CreateObject("cube").Add<Model>();
  model.mesh = cube;
  camera->Owner().SetPosition({0, 2, -2});
  camera->Owner().SetAngles({45, 0, 0});
  auto& sun = CreateObject("sun").Add<Light>();
  sun.kind = Light::Kind::Sun;
  // Weak enough, together with the grey ambient light, that the side isn't fully bright yet and
  // the lamp can still be measured.
  sun.intensity = 0.3f;
  sun.Owner().SetAngles({60, 30, 0});
  CreateObject("air").Add<Air>().ambient = {0.5f, 0.5f, 0.5f, 1};
  int top = PixelAt({0, 0.5f, 0}).r, side = PixelAt({0, 0, -0.5f}).r;
  EXPECT_GT(top, side + 30);
  auto& lamp = CreateObject("lamp").Add<Light>();
  lamp.Owner().SetPosition({0, 0, -1.5f});
  lamp.range = 2;
  // The lamp is 1 unit in front of the side, within its range of 2. Moved to z = -9 it is 8.5 away
  // and must add nothing at all.
  EXPECT_GT(PixelAt({0, 0, -0.5f}).r, side + 30);
  lamp.Owner().SetPosition({0, 0, -9});
  EXPECT_EQ(PixelAt({0, 0, -0.5f}).r, side);
}

TEST_F(Graphics, AmbientOcclusionDarkensCornersAtTheHighestQuality) {
  Window::SetSize(128, 128);
  auto& floor = CreateObject("floor").Add<Model>();
  floor.mesh = Load<Mesh>("models/cube");
  floor.Owner().SetLocalScale({20, 1, 20});
  floor.Owner().SetPosition({0, -2, 0});
  auto& wall = CreateObject("wall").Add<Model>();
  wall.mesh = floor.mesh;
  wall.Owner().SetLocalScale({20, 5, 1});
  wall.Owner().SetPosition({0, 0, 7});
  CreateObject("air").Add<Air>().ambient = {0.8f, 0.8f, 0.8f, 1};
  // Both points are on top of the floor at y = -1.5. The front of the wall is at z = 6.5, so one
  // is 2.5 units away from it and the other only 0.1.
  vec3 open(0, -1.5f, 4), corner(0, -1.5f, 6.4f);
  int openBefore = PixelAt(open).r, cornerBefore = PixelAt(corner).r;
  SetQuality(2);
  EXPECT_NEAR(PixelAt(open).r, openBefore, 2);
  EXPECT_LT(PixelAt(corner).r, cornerBefore - 15);
  SetShaderValue("_SSAO", 1);
  // With the value at 1 the corner is exactly as bright as before, so the darkening came from the
  // occlusion alone.
  EXPECT_EQ(PixelAt(corner).r, cornerBefore);
}

TEST_F(Graphics, RenderTargetsCanBeUsedAsTextures) {
  Square({0, 0, 5}, Red);
  auto& second = CreateObject("second").Add<Camera>();
  second.clear = Camera::Clear::Color;
  second.background = {0, 0, 0, 0};
  // Draws before the main camera, so that the mirror shows the picture of the same frame.
  second.order = -1;
  second.target = Target::Create(20, 10);
  auto& mirror = Square({0, 0, 3}, White);
  mirror.Owner().SetLayer(Layer::UI);
  mirror.materials[0]->texture = second.target->Picture();
  // Leaves out the mirror, which would otherwise be drawn into the very texture that it shows.
  second.layers = Layer::Mask(Layer::Default);
  EXPECT_EQ(ColorAt({0, 0, 3}), 'r');
  EXPECT_EQ(ColorAt({0.9f, 0, 3}), '.');
  auto read = second.target->Read();
  EXPECT_EQ(read->Width(), 20);
  EXPECT_EQ(read->Get(10, 5), (Pixel{255, 0, 0, 255}));
  // The background keeps its alpha of 0, so a target can have transparent parts.
  EXPECT_EQ(read->Get(0, 5), (Pixel{0, 0, 0, 0}));
}

class VisibilityRecorder : public Component {
 public:
  // Has to be set before the first frame, and the string must live as long as the component, which
  // reports once more when its object goes away.
  std::string* calls = nullptr;
  DESCRIBE(VisibilityRecorder, Component)
  void OnVisible() override { *calls += "in "; }
  void OnInvisible() override { *calls += "out "; }
};

TEST_F(Graphics, RenderersReportEnteringAndLeavingTheView) {
  std::string calls;
  auto& square = Square({0, 0, 5}, Red);
  square.Owner().Add<VisibilityRecorder>().calls = &calls;
  Frame();
  EXPECT_TRUE(square.InView());
  Frame();
  square.Owner().SetPosition({0, 0, -5});
  Frame();
  EXPECT_FALSE(square.InView());
  // Two frames in view give a single "in". The exchange empties the string for the next part.
  EXPECT_EQ(std::exchange(calls, ""), "in out ");

  square.Owner().SetPosition({0, 0, 5});
  Frame();
  square.Owner().SetActive(false);
  // No frame has run since, so deactivating an object reports at once that it left the view.
  EXPECT_EQ(std::exchange(calls, ""), "in out ");
  square.Owner().SetActive(true);
  Frame();
  Destroy(&square.Owner());
  Frame();
  EXPECT_EQ(calls, "in out ");
}

TEST_F(Graphics, MaterialsAreSharedUntilOwnMaterialCopiesThem) {
  auto& a = Square({-2, 0, 6}, Red);
  auto& b = Square({2, 0, 6}, Red);
  // Copies the pointers, so both models now use one material.
  b.materials = a.materials;
  a.materials[0]->SetColor("_Color", Green);
  EXPECT_EQ(ColorAt({2, 0, 6}), 'g');
  b.OwnMaterial().color = Blue;
  // The first call made a copy and put it into the list; a second call must return that one and
  // not copy again.
  EXPECT_EQ(&b.OwnMaterial(), b.materials[0].get());
  EXPECT_EQ(ColorAt({-2, 0, 6}), 'g');
  EXPECT_EQ(ColorAt({2, 0, 6}), 'b');

  a.materials[0]->shader = "lit";
  EXPECT_TRUE(a.materials[0]->Has("_AdditionalColor"));
  EXPECT_FALSE(a.materials[0]->Has("_Progress"));
}

TEST_F(Graphics, BrokenShadersAreReportedAndDrawnInMagenta) {
  Content("shaders/test-broken.glsl",
          "#include \"common\"\n#ifdef VERTEX\nvoid main() {\n  gl_Position = nonsense;\n}\n"
          "#else\nvoid main() { result = vec4(1); }\n#endif\n");
  auto& square = Square({0, 0, 5}, Green);
  for (const char* shader : {"test-broken", "test-missing"}) {
    square.materials[0]->shader = shader;
    EXPECT_EQ(PixelAt({0, 0, 5}), (Pixel{255, 0, 255})) << shader;
  }
  // The error is in the fourth line of the text, so the included file must not shift the numbers.
  EXPECT_NE(log.find("shaders/test-broken.glsl:4: "), std::string::npos) << log;
  EXPECT_NE(log.find("\"test-missing\""), std::string::npos) << log;
}

TEST_F(Graphics, MaterialsSetShaderValuesByName) {
  Content("shaders/test-values.glsl",
          "#include \"common\"\nuniform float _Green;  // 1\nuniform vec4 _Rest;  // 0 0 1 1\n"
          "uniform float _Everywhere;\n#ifdef VERTEX\n"
          "void main() { gl_Position = toClip * vec4(position, 1); }\n#else\n"
          "void main() { result = vec4(_Everywhere, _Green, _Rest.b, 1); }\n#endif\n");
  auto& square = Square({0, 0, 5}, White);
  auto& material = *square.materials[0];
  material.shader = "test-values";
  // The comments behind the uniforms are their defaults: _Green is 1 and the blue part of _Rest is
  // 1. _Everywhere has none and starts at 0, which gives cyan.
  EXPECT_EQ(PixelAt({0, 0, 5}), (Pixel{0, 255, 255}));
  material.SetFloat("_Green", 0);
  EXPECT_EQ(ColorAt({0, 0, 5}), 'b');
  material.SetColor("_Rest", {0, 0, 0, 0});
  // Reaches the shader without going through the material.
  SetShaderValue("_Everywhere", 1);
  EXPECT_EQ(ColorAt({0, 0, 5}), 'r');
}

TEST_F(Graphics, TexturesAreWrittenAndReadAsPng) {
  Texture picture(3, 2, {255, 0, 0, 255});
  picture.Set(2, 1, {0, 0, 255, 128});
  auto back = Texture::FromBytes(picture.ToPng());
  ASSERT_TRUE(back);
  EXPECT_EQ(back->Pixels(), picture.Pixels());
  EXPECT_FALSE(Texture::FromBytes("no picture"));
  // The signature and header of a PNG take 33 bytes, so this cut leaves a valid size but
  // incomplete pixels. The result must be null, not half a picture.
  EXPECT_FALSE(Texture::FromBytes(picture.ToPng().substr(0, 50)));
  Content("test-torn.png", picture.ToPng().substr(0, 50));
  EXPECT_FALSE(Load<Texture>("test-torn"));
  EXPECT_NE(log.find("test-torn.png"), std::string::npos) << log;
}

TEST_F(Graphics, ChangedPixelsAreUploadedToTheGpu) {
  auto& square = Square({0, 0, 2}, White);
  auto texture = std::make_shared<Texture>(2, 2, Pixel{255, 0, 0, 255});
  // With 2 x 2 pixels each one covers a quarter of the square; smaller levels would mix them.
  texture->mipmaps = false;
  square.materials[0]->texture = texture;
  EXPECT_EQ(ColorAt({0.5f, 0.5f, 2}), 'r');
  texture->Set(1, 1, {0, 0, 255, 255});
  EXPECT_EQ(ColorAt({0.5f, 0.5f, 2}), 'b');
  EXPECT_EQ(ColorAt({0.5f, -0.5f, 2}), 'r') << "row 0 is the bottom one";
  square.materials[0]->textureOffset = {0.5f, 0};
  // Half a texture is one column here: the left half at u = 0.25 now reads 0.75, the blue pixel.
  EXPECT_EQ(ColorAt({-0.5f, 0.5f, 2}), 'b');
}

TEST(Windows, NeedADisplayUnlessInvisible) {
  for (const char* display : {"DISPLAY", "WAYLAND_DISPLAY", "SDL_VIDEODRIVER"}) unsetenv(display);
  // An earlier test may have left its window open, and Open is to be tried from the start.
  // Afterwards the window stays closed, and the next DrawingTest opens one itself.
  Window::Close();
  EXPECT_FALSE(Window::Open("tests", 64, 64));
  EXPECT_FALSE(Window::IsOpen());
  EXPECT_TRUE(Window::Open("tests", 64, 64, true)) << "a hidden one needs no display";
  Window::Close();
}

TEST_F(Graphics, MeshesAndTexturesAreUploadedAgainToANewWindow) {
  Square({0, 0, 5}, Red).materials[0]->texture = std::make_shared<Texture>(2, 2);
  EXPECT_EQ(ColorAt({0, 0, 5}), 'r');
  Window::Close();
  // Frames must also run while there is no window.
  Frame();
  ASSERT_TRUE(Window::Open("tests", 64, 64, true));
  EXPECT_EQ(ColorAt({0, 0, 5}), 'r');
}

TEST_F(Graphics, ModelFilesGiveMeshesThatFaceOutward) {
  Content("test-figure.model", R"(<model>
      <box size="1 1 1" at="2 0 0" round="0.2" taper="0.5 0.5" turn="0 30 0" mirrored="true"/>
      <ball size="1 2 1" at="0 5 0"/>
    </model>)");
  auto mesh = Load<Mesh>("test-figure");
  ASSERT_TRUE(mesh);
  // The ball is 2 high around y = 5, so it ends at 6. The x center of 0 shows that the box at x =
  // 2 got its twin at -2.
  EXPECT_NEAR(mesh->GetBounds().Max().y, 6, 1e-4f);
  EXPECT_NEAR(mesh->GetBounds().center.x, 0, 1e-4f);
  for (std::size_t i = 0; i < mesh->triangles[0].size(); i += 3) {
    const Vertex* corners[3];
    for (int k = 0; k < 3; ++k) corners[k] = &mesh->vertices[mesh->triangles[0][i + k]];
    vec3 a = corners[0]->position, b = corners[1]->position, c = corners[2]->position;
    vec3 middle = (a + b + c) / 3.0f;
    // Picks the part that the triangle belongs to: the ball above y = 3, else the box on the same
    // side. Both are convex, so facing away from the center means facing outward. Mirroring
    // reverses the order of corners, which makes the twin the critical one.
    vec3 center = middle.y > 3 ? vec3(0, 5, 0) : vec3(std::copysign(2.0f, middle.x), 0, 0);
    vec3 side = glm::cross(b - a, c - a);
    EXPECT_GT(glm::dot(side, middle - center), 0) << "triangle " << i / 3 << " faces inward";
    EXPECT_GT(glm::dot(side, corners[0]->normal), 0);
  }

  Content("test-wrong.model", "<model>\n<box sizes=\"1 1 1\"/>\n</model>");
  Load<Mesh>("test-wrong");
  EXPECT_NE(log.find("test-wrong.model:2: unknown field \"sizes\""), std::string::npos) << log;
}

TEST_F(Graphics, ModelsOmitTrianglesInsideOtherParts) {
  struct {
    const char* name;
    const char* text;
    // A box has 12 triangles. In "sticks-out" the small box reaches from y = 0.5 to 1.5 and only
    // its bottom is inside the large one, which drops 2. An open or transparent box hides nothing,
    // and of two equal boxes in one place neither is removed.
    std::size_t triangles;
  } cases[] = {
      {"within", R"(<box size="2 2 2"/> <box turn="0 30 0"/>)", 12},
      {"sticks-out", R"(<box size="2 2 2"/> <box at="0 1 0"/>)", 12 + 10},
      {"within-a-twin", R"(<box size="2 2 2" at="3 0 0" mirrored="true"/> <box at="-3 0 0"/>)", 24},
      {"within-a-ball", R"(<ball size="3 3 3" smoothness="4"/> <box size="0.5 0.5 0.5"/>)", 8},
      {"open", R"(<box size="2 2 2" without="Top"/> <box/>)", 10 + 12},
      {"glass", R"(<box size="2 2 2" color="#FFFFFF80"/> <box/>)", 24},
      {"same-place", R"(<box/> <box/>)", 24},
  };
  for (const auto& [name, text, triangles] : cases) {
    Content(Join("test-", name, ".model"), Join("<model>", text, "</model>"));
    EXPECT_EQ(Load<Mesh>(Join("test-", name))->triangles[0].size() / 3, triangles) << name;
  }
}

TEST_F(Graphics, InvalidTrianglesAreReportedAndNotDrawn) {
  auto& square = Square({0, 0, 5}, Red);
  // The square has only 4 vertices. One wrong index keeps the whole mesh from being drawn, valid
  // triangles included.
  square.mesh->triangles[0].push_back(1000);
  square.mesh->Changed();
  EXPECT_EQ(ColorAt({0, 0, 5}), '.');
  EXPECT_NE(log.find("a triangle names a vertex"), std::string::npos);
}
}  // namespace
