// Programs of the graphics card, written in content/shaders/.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/graphics/material.h"
#include "engine/graphics/on_card.h"

namespace engine {

/// One way a shader is built, ready to draw with. Members are places of its uniforms.
struct Program {
  OnCard card{OnCard::Program};
  int toClip, toWorld, normalToWorld, textureArea;
  int lightPlaces, lightColors, lightCount;
  int partPlaces;
  /// Beside each of the shader's values: its place, and what it holds now.
  struct Value {
    int location;
    vec4 held;
  };
  std::vector<Value> values;
};

/// The text of a shader, and the programs built from it as they are needed.
class Shader {
 public:
  /// What a material can set by name, and what holds if it doesn't.
  struct Value {
    enum Kind { Float, Color, Texture } kind;
    std::string name;
    vec4 initial{0};
  };

  /// The shader content/shaders/<name>.glsl. One that is missing or wrong is reported once, and
  /// what uses it is drawn in magenta.
  static std::shared_ptr<Shader> Find(const std::string& name);

  const std::vector<Value>& Values() const { return values_; }
  const Value* FindValue(const std::string& name) const;

  static constexpr int Lights = 8;
  static constexpr int Parts = 32;  // of a mesh, at most
  /// Built at the first call.
  Program& For(Surface surface, bool withLights, bool withParts = false);

 private:
  void ReadValues();
  bool Build(Program& program, const std::string& defines) const;

  std::string text_;
  std::vector<std::string> files_;  // by the numbers that #line gives them
  std::vector<Value> values_;
  std::array<std::unique_ptr<Program>, 12> programs_;
};

}  // namespace engine
