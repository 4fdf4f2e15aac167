/*
 * Draws triangle lists through OpenGL ES and skips state that is already set. Begin uploads the
 * values that all surfaces share and forgets the last material and program, so it has to come
 * before the first Draw. Draw then lets Use switch material and program where needed, and sends
 * the matrices and lights of each object.
 */
#include "engine/graphics/card.h"

#include <GLES3/gl3.h>

namespace engine::Card {

namespace {
std::map<std::string, float> globals;

const Material* material;
Program* program;
OnCard air{OnCard::Buffer};

Texture& White() {
  static Texture white(1, 1);
  return white;
}

// A material's own value wins, then the global one, then the shader's initial value. Colours skip
// the globals.
vec4 ValueOf(const Shader::Value& value, const Material& from) {
  if (value.kind == Shader::Value::Color) {
    if (value.name == "_Color") return from.color;
    auto own = from.colors.find(value.name);
    return own == from.colors.end() ? value.initial : vec4(own->second);
  }
  if (auto own = from.floats.find(value.name); own != from.floats.end()) return vec4(own->second);
  auto global = globals.find(value.name);
  return global == globals.end() ? value.initial : vec4(global->second);
}

const Texture& TextureOf(const Shader::Value& value, const Material& from) {
  const Texture* texture = nullptr;
  if (value.name == "_MainTex")
    texture = from.texture.get();
  else if (auto own = from.textures.find(value.name); own != from.textures.end())
    texture = own->second.get();
  return texture ? *texture : White();
}

void Switch(GLenum what, bool on) { (on ? glEnable : glDisable)(what); }

void Use(const Material& next, bool withLights) {
  Shader& shader = next.GetShader();
  Program& nextProgram = shader.For(next.surface, withLights);
  // Materials are compared by address, so a changed one goes unnoticed until `material` is reset.
  if (&next == material && &nextProgram == program) return;
  if (&nextProgram != program) glUseProgram(nextProgram.card.Id());
  material = &next;
  program = &nextProgram;

  glUniform4f(program->textureArea, next.textureScale.x, next.textureScale.y, next.textureOffset.x,
              next.textureOffset.y);
  int unit = 0;
  for (std::size_t i = 0; i < program->values.size(); ++i) {
    const auto& value = shader.Values()[i];
    // Uniforms keep their values in each program, so `held` stays true while other programs are in
    // use. Texture units are shared by all programs and are bound anew.
    auto& [location, held] = program->values[i];
    if (value.kind == Shader::Value::Texture) {
      glActiveTexture(GL_TEXTURE0 + unit++);
      glBindTexture(GL_TEXTURE_2D, TextureOf(value, next).NumberOnCard());
    } else if (vec4 wanted = ValueOf(value, next); wanted != held) {
      held = wanted;
      if (value.kind == Shader::Value::Float)
        glUniform1f(location, held.x);
      else
        glUniform4fv(location, 1, &held.x);
    }
  }

  Switch(GL_CULL_FACE, !next.twoSided);
  Switch(GL_DEPTH_TEST, next.depth);
  bool blended = next.surface == Surface::Blended || next.surface == Surface::Added;
  // Blended surfaces leave the depth alone, or they would hide what is drawn behind them later.
  // The mask also stops glClear from clearing depth.
  glDepthMask(!blended);
  Switch(GL_BLEND, blended);
  // With alpha 0.25, Blended gives a quarter of the new colour plus 0.75 of the old, and Added
  // keeps all of the old.
  glBlendFuncSeparate(GL_SRC_ALPHA,
                      next.surface == Surface::Added ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, GL_ONE,
                      next.surface == Surface::Added ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
}
}  // namespace

void Begin(const Air& now) {
  material = nullptr;
  program = nullptr;
  air.Make();
  glBindBuffer(GL_UNIFORM_BUFFER, air.Id());
  glBufferData(GL_UNIFORM_BUFFER, sizeof now, &now, GL_STREAM_DRAW);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, air.Id());
  glFrontFace(GL_CW);  // space is left-handed
  glDepthFunc(GL_LEQUAL);
}

void Draw(const Mesh& mesh, int list, const Material& next, const mat4& toClip, const mat4& toWorld,
          const PointLights& lights) {
  auto [start, count] = mesh.Bind(list);
  if (!count) return;
  Use(next, lights.count > 0);
  glUniformMatrix4fv(program->toClip, 1, false, &toClip[0][0]);
  glUniformMatrix4fv(program->toWorld, 1, false, &toWorld[0][0]);
  if (program->normalToWorld >= 0) {
    // Under uneven scaling the plain matrix would tilt normals off their surface. Scaling x by 2
    // turns the normal (1, 1, 0) into (0.5, 1, 0).
    glm::mat3 normals = glm::transpose(glm::inverse(glm::mat3(toWorld)));
    glUniformMatrix3fv(program->normalToWorld, 1, false, &normals[0][0]);
  }
  if (lights.count > 0) {
    glUniform1i(program->lightCount, lights.count);
    glUniform4fv(program->lightPlaces, lights.count, &lights.places[0].x);
    glUniform4fv(program->lightColors, lights.count, &lights.colors[0].x);
  }
  // The offset is in bytes: a list that starts at index 6 begins at byte 24.
  glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT,
                 reinterpret_cast<const void*>(start * sizeof(std::uint32_t)));
}

// Keeps the program, since only its values need another look.
void MaterialsChanged() { material = nullptr; }

// Reaches a shader only when Use next sets up a material, not between two draws with the same one.
void SetGlobal(const std::string& name, float value) { globals[name] = value; }

}  // namespace engine::Card
