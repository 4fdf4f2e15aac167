// How a surface looks.
#pragma once

#include <map>
#include <string>

#include "engine/core/resources.h"
#include "engine/graphics/texture.h"

namespace engine {

class Shader;

/// How a material is blended. Solid surfaces are drawn first, then cut-out ones, then blended and
/// additive ones from far to near.
enum class Surface { Solid, CutOut, Blended, Added };
DESCRIBE_ENUM(Surface, Solid, CutOut, Blended, Added)

/// The shader, texture and colour of a surface. It is read from a file, `<Material shader="lit"
/// texture="blocks/sheet" surface="CutOut"/>`, or made in code. Renderers share a material until
/// they ask for their own copy (see renderer.h).
class Material : public DataRecord {
 public:
  std::string name;
  std::string shader = "lit";  // the name of a file in content/shaders/, without .glsl
  Surface surface = Surface::Solid;
  std::shared_ptr<Texture> texture;
  Color color;
  vec2 textureOffset{0}, textureScale{1, 1};
  bool twoSided = false;
  bool depth = true;  // if false, the material has no depth test and draws over nearer things
  int order = 0;      // among materials of the same Surface, lower orders are drawn first
  DESCRIBE(Material, void, name, shader, surface, texture, color, textureOffset, textureScale,
           twoSided, depth, order)

  /// Sets a number that the shader reads by name, such as "_Cutoff". For SetColor and SetTexture,
  /// "_Color" and "_MainTex" mean the fields `color` and `texture`.
  void SetFloat(const std::string& name, float value) { floats[name] = value; }
  float GetFloat(const std::string& name, float otherwise = 0) const;
  void SetColor(const std::string& name, Color value);
  void SetTexture(const std::string& name, std::shared_ptr<Texture> value);
  /// True if the shader has a value of this name.
  bool Has(const std::string& name) const;

  std::map<std::string, float> floats;
  std::map<std::string, Color> colors;
  std::map<std::string, std::shared_ptr<Texture>> textures;

  /// True if the two materials render alike. Their paths don't count.
  bool LooksLike(const Material& other) const;

  /// Returns the shader that `shader` names, and loads it on first use. Only rendering code calls
  /// this.
  Shader& GetShader() const;

 private:
  mutable std::shared_ptr<Shader> found_;
  mutable std::string foundName_;
};

}  // namespace engine
