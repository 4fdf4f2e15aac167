/*
 * Looks up, sets and compares the values of a material, and finds its shader when it is first
 * needed.
 */
#include "engine/graphics/material.h"

#include "engine/graphics/shader.h"

namespace engine {

float Material::GetFloat(const std::string& name, float otherwise) const {
  auto found = floats.find(name);
  return found == floats.end() ? otherwise : found->second;
}

void Material::SetColor(const std::string& name, Color value) {
  (name == "_Color" ? color : colors[name]) = value;
}

void Material::SetTexture(const std::string& name, std::shared_ptr<Texture> value) {
  (name == "_MainTex" ? texture : textures[name]) = std::move(value);
}

bool Material::Has(const std::string& name) const { return GetShader().FindValue(name); }

bool Material::LooksLike(const Material& o) const {
  auto look = [](const Material& m) {
    // Textures compare by pointer and numbers exactly. Figures merge models by this result, so a
    // new field that affects rendering has to be listed here.
    return std::tie(m.texture, m.color, m.shader, m.surface, m.textureOffset, m.textureScale,
                    m.twoSided, m.depth, m.order, m.floats, m.colors, m.textures);
  };
  return this == &o || look(*this) == look(o);
}

Shader& Material::GetShader() const {
  // The name is compared too, because `shader` is a public field that can change after the first
  // lookup.
  if (!found_ || foundName_ != shader) {
    found_ = Shader::Find(shader);
    foundName_ = shader;
  }
  return *found_;
}

}  // namespace engine
