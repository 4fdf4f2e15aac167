// GPU shaders, written in content/shaders/.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/graphics/gpu_object.h"
#include "engine/graphics/material.h"

namespace engine {

/// One compiled variant of a shader: its GL program, and the locations of its uniforms.
struct Program {
  GpuObject object{GpuObject::Program};
  int toClip, toWorld, normalToWorld, textureArea;
  int lightPositions, lightColors, lightCount;
  int partMatrices;
  /// The location of one uniform that materials can set, and the value last uploaded to it.
  struct Value {
    int location;
    vec4 uploaded;
  };
  std::vector<Value> values;
};

/// The text of a shader, and the programs built from it as they are needed.
class Shader {
 public:
  /// A shader uniform that a material can set by name, with its default.
  struct Value {
    enum Kind { Float, Color, Texture } kind;
    std::string name;
    vec4 initial{0};
  };

  /// Returns the shader content/shaders/<name>.glsl, never null. If it is missing or doesn't
  /// compile, that is logged, and what uses it is drawn in magenta.
  static std::shared_ptr<Shader> Find(const std::string& name);

  const std::vector<Value>& Values() const { return values_; }
  const Value* FindValue(const std::string& name) const;

  static constexpr int Lights = 8;
  static constexpr int Parts = 32;  // the most parts that a combined mesh can have
  /// Returns the shader's program for these options, and compiles it on first use.
  Program& For(Surface surface, bool withLights, bool withParts = false);

 private:
  void ReadValues();
  bool Build(Program& program, const std::string& defines) const;

  std::string text_;
  std::vector<std::string> files_;  // the source files, by the numbers that #line gives them
  std::vector<Value> values_;
  std::array<std::unique_ptr<Program>, 12> programs_;
};

}  // namespace engine
