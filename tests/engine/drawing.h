// A test fixture with a small hidden window and a camera, for tests that check the drawn picture.
#pragma once

#include <fstream>

#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/window.h"
#include "tests/engine/fixture.h"

class DrawingTest : public EngineTest {
 protected:
  DrawingTest() {
    using namespace engine;
    if (!Window::IsOpen()) {
      Resources::MountContent();
      EXPECT_TRUE(Window::Open("tests", 64, 64, true));
    }
    Window::SetSize(64, 64);
    camera = &CreateObject("camera").Add<Camera>();
    camera->clear = Camera::Clear::Color;
    camera->background = {0, 0, 0, 1};
  }

  /// Draws a frame and returns the picture.
  std::shared_ptr<engine::Texture> Picture() {
    Frame();
    return engine::ReadScreen();
  }
  /// Saves a picture as a PNG file, for debugging a test.
  static void Save(const engine::Texture& picture, const std::string& file) {
    std::ofstream(file, std::ios::binary) << picture.ToPng();
  }

  /// Stands at the origin, looks forward, and has a black background.
  engine::Ref<engine::Camera> camera;
};
