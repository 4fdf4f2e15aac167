// Renders objects as icons onto one picture. Each is seen diagonally from above, and fills its
// icon.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

#include "engine/core/object.h"
#include "engine/graphics/air.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/window.h"

/// Writes the picture <path>.png, and a file <path>/<name>.sprite for each icon on it.
class IconSheet {
 public:
  /// Opens the invisible window that rendering needs. Call it before anything else. It selects a
  /// software renderer without special processor features, so that every computer draws the same
  /// icons.
  static bool OpenWindow() {
    setenv("LIBGL_ALWAYS_SOFTWARE", "true", true);
    setenv("GALLIUM_OVERRIDE_CPU_CAPS", "sse2", true);
    return engine::Window::Open("icons", 16, 16, true);
  }

  /// Icons are rendered this much larger and scaled down, for smooth edges.
  static constexpr int Oversampling = 8;

  /// `path` is below content/; icons are `side` pixels wide and high.
  IconSheet(std::string path, int side, int columns, int count)
      : path_(std::move(path)),
        side_(side),
        columns_(columns),
        all_(columns * side, (count + columns - 1) / columns * side, {0, 0, 0, 0}),
        camera_(engine::CreateObject("camera").Add<engine::Camera>()) {
    camera_.clear = engine::Camera::Clear::Color;
    camera_.background = {0, 0, 0, 0};
    camera_.farClip = 300;
    camera_.target = engine::Target::Create(side * Oversampling, side * Oversampling);
    camera_.Owner().SetAngles({28, 35, 0});
    auto& sun = engine::CreateObject("sun").Add<engine::Light>();
    sun.kind = engine::Light::Kind::Sun;
    sun.intensity = 0.6f;
    sun.Owner().SetAngles({50, 10, 0});
    std::filesystem::remove_all("content/" + path_);
    std::filesystem::create_directories("content/" + path_);
  }

  void Add(const engine::Object& object, const std::string& name) {
    using engine::vec2, engine::vec3;
    camera_.Owner().SetPosition(vec3(0));  // close to the object, for precision
    vec3 low(1e9f), high(-1e9f);           // the object's bounds in the camera's coordinates
    for (const auto* model : object.GetAllInChildren<engine::Model>()) {
      if (!model->visible) continue;
      for (const auto& vertex : model->mesh->vertices) {
        vec3 corner = camera_.Owner().ToLocal(model->Owner().ToWorld(vertex.position));
        low = glm::min(low, corner);
        high = glm::max(high, corner);
      }
    }
    camera_.orthographicSize = std::max(high.x - low.x, high.y - low.y) * 0.52f;
    const vec2 center = (vec2(low) + vec2(high)) * 0.5f;
    camera_.Owner().SetPosition(camera_.Owner().ToWorld({center, low.z - 1}));
    camera_.DrawNow();
    const int left = number_ % columns_ * side_, bottom = number_ / columns_ * side_;
    AddSmaller(*camera_.target->Read(), left, bottom);
    std::ofstream("content/" + path_ + "/" + name + ".sprite")
        << "<Sprite texture=\"" << path_ << "\" rectangle=\"" << left << ' ' << bottom << ' '
        << side_ << ' ' << side_ << "\" smooth=\"true\"/>\n";
    ++number_;
  }

  /// Writes the picture. Returns false if that fails.
  bool Save() const {
    std::ofstream out("content/" + path_ + ".png", std::ios::binary);
    out << all_.ToPng();
    return bool(out.flush());
  }

 private:
  void AddSmaller(const engine::Texture& large, int left, int bottom) {
    for (int y = 0; y < side_; ++y)
      for (int x = 0; x < side_; ++x) {
        engine::vec4 sum(0);
        for (int i = 0; i < Oversampling * Oversampling; ++i) {
          engine::Pixel p =
              large.Get(x * Oversampling + i % Oversampling, y * Oversampling + i / Oversampling);
          sum += engine::vec4(p.r * p.a, p.g * p.a, p.b * p.a, p.a);
        }
        engine::vec3 color = engine::vec3(sum) / std::max(sum.a, 1.0f);
        all_.Set(left + x, bottom + y,
                 {std::uint8_t(color.r), std::uint8_t(color.g), std::uint8_t(color.b),
                  std::uint8_t(sum.a / (Oversampling * Oversampling))});
      }
  }

  std::string path_;
  int side_, columns_, number_ = 0;
  engine::Texture all_;
  engine::Camera& camera_;
};
