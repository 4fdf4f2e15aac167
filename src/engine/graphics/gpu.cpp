/*
 * Turns a mesh, a material and matrices into GL calls, and skips state that is already set. Draw
 * works on the target chosen by DrawInto and in the pass started by Begin: it binds the mesh, lets
 * Use switch program, values and blending, then uploads what differs per call. The current
 * material, program, area and eye are variables shared by these functions. Code that changes this
 * GL state without Use, as Cover does, has to call Begin afterwards, or the cache no longer
 * matches the GPU.
 */
#include "engine/graphics/gpu.h"

#include <GLES3/gl3.h>
// This must follow gl3.h.
#include <GLES2/gl2ext.h>
#include <SDL2/SDL_video.h>

#include <glm/gtc/matrix_inverse.hpp>

#include "engine/core/log.h"
#include "engine/graphics/sided_mesh.h"

namespace engine::Gpu {

namespace {
std::map<std::string, float> globals;
vec4 area;

const Material* material;
Program* program;
bool behind;
vec3 eye;

void SetEnabled(GLenum feature, bool on) { (on ? glEnable : glDisable)(feature); }

vec4 ValueOf(const Shader::Value& value, const Material& from) {
  if (value.kind == Shader::Value::Color) {
    if (value.name == "_Color") return from.color;
    auto own = from.colors.find(value.name);
    return own == from.colors.end() ? value.initial : vec4(own->second);
  }
  // A number is looked up in the material, then among the globals, then in the shader's initial
  // values. Colours skip the globals.
  if (auto own = from.floats.find(value.name); own != from.floats.end()) return vec4(own->second);
  auto global = globals.find(value.name);
  return global == globals.end() ? value.initial : vec4(global->second);
}

const Texture& TextureOf(const Shader::Value& value, const Material& from) {
  static const Texture white(1, 1);
  const Texture* texture = nullptr;
  if (value.name == "_MainTex")
    texture = from.texture.get();
  else if (auto own = from.textures.find(value.name); own != from.textures.end())
    texture = own->second.get();
  return texture ? *texture : white;
}

void SetValues(const Shader& shader, const Material& from) {
  int unit = 0;
  for (std::size_t i = 0; i < program->values.size(); ++i) {
    const auto& value = shader.Values()[i];
    // GL keeps uniforms in the program object, so this record of uploaded values stays true across
    // Begin and switches of program. Index i must mean the same value in the shader and in the
    // program.
    auto& [location, uploaded] = program->values[i];
    if (value.kind == Shader::Value::Texture) {
      glActiveTexture(GL_TEXTURE0 + unit++);
      glBindTexture(GL_TEXTURE_2D, TextureOf(value, from).GpuId());
    } else if (vec4 current = ValueOf(value, from); current != uploaded) {
      uploaded = current;
      if (value.kind == Shader::Value::Float)
        glUniform1f(location, uploaded.x);
      else
        glUniform4fv(location, 1, &uploaded.x);
    }
  }
}

void Use(const Material& next, bool withLights, bool withParts) {
  Shader& shader = next.GetShader();
  Program& nextProgram = shader.For(next.surface, withLights, withParts);
  // A change to the current material or to a global therefore shows only after Begin or a switch
  // to another material.
  if (&next == material && &nextProgram == program) return;
  if (&nextProgram != program) glUseProgram(nextProgram.object.Id());
  material = &next;
  program = &nextProgram;

  glUniform4f(program->textureArea, next.textureScale.x, next.textureScale.y, next.textureOffset.x,
              next.textureOffset.y);
  SetValues(shader, next);
  SetEnabled(GL_CULL_FACE, !next.twoSided);
  SetEnabled(GL_DEPTH_TEST, next.depth);
  bool blended = behind || next.surface >= Surface::Blended;
  glDepthMask(!blended);
  SetEnabled(GL_BLEND, blended);
  // Destination alpha is how much is covered already: at 0.75, a new surface adds a quarter of its
  // colour and alpha. Otherwise, Added keeps the alpha that is there, and Blended builds it up, so
  // 0.5 over 0.5 gives 0.75.
  if (behind)
    glBlendFunc(GL_ONE_MINUS_DST_ALPHA, GL_ONE);
  else if (next.surface == Surface::Added)
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
  else
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

}  // namespace

void DrawInto(const Target& target, vec4 newArea) {
  target.Bind();
  area = newArea;
  glViewport(int(area.x), int(area.y), int(area.z), int(area.w));
  // Clip also turns the scissor test on, so it has to come before the line that may turn it off.
  Clip({0, 0, area.z, area.w});
  // Clipping is off if the area is the whole target, which saves the software renderer work.
  SetEnabled(GL_SCISSOR_TEST, area != vec4(0, 0, target.Width(), target.Height()));
}

vec4 Area() { return area; }

void Clip(vec4 pixels) {
  vec2 size(area.z, area.w), corner(pixels);
  vec2 low = glm::clamp(glm::round(corner), vec2(0), size);
  // Keeping the upper corner at or above `low` prevents a negative size, which glScissor rejects.
  // Edges are rounded, not sizes: left 10.4 and width 5.3 give the edges 10 and 16.
  vec2 high = glm::clamp(glm::round(corner + vec2(pixels.z, pixels.w)), low, size);
  glEnable(GL_SCISSOR_TEST);
  glScissor(int(area.x + low.x), int(area.y + low.y), int(high.x - low.x), int(high.y - low.y));
}

void Begin() {
  material = nullptr;
  program = nullptr;
}

void Begin(const Surroundings& now) {
  Begin();
  eye = vec3(now.eye);
  static GpuObject block{GpuObject::Buffer};
  block.Make();
  glBindBuffer(GL_UNIFORM_BUFFER, block.Id());
  glBufferData(GL_UNIFORM_BUFFER, sizeof now, &now, GL_STREAM_DRAW);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, block.Id());
  glFrontFace(GL_CW);  // space is left-handed
  glDepthFunc(GL_LEQUAL);
}

static void Draw(const Mesh::Range& range) {
  ++drawn.calls;
  drawn.triangles += range.count / 3;
  glDrawElements(GL_TRIANGLES, range.count, range.type, reinterpret_cast<const void*>(range.start));
  // Without a graphics card, Mesa's software renderer draws on all processor cores, but begins only
  // when it is flushed. It can draw these triangles while the next calls are prepared.
  constexpr int CallsPerFlush = 32;
  static const bool isSoftware =
      std::string_view(reinterpret_cast<const char*>(glGetString(GL_RENDERER)))
          .starts_with("llvmpipe");
  if (isSoftware && drawn.calls % CallsPerFlush == 0) glFlush();
}

/// Draws the triangles of a SidedMesh, without the sides that face away from the eye. `eye` is in
/// the mesh's local space.
static void DrawVisibleSides(const Mesh::Range& all, const SidedMesh::SideEnds& ends,
                             const Bounds& bounds, vec3 eye) {
  const vec3 low = bounds.Min(), high = bounds.Max();
  // The index list holds the sides in this order: -x, +z, +y, +x, -z, -y, then the rest, which is
  // always drawn. A side that faces -x can be seen only from below the box's highest x. An eye
  // inside the box passes every test.
  const bool visible[] = {eye.x<high.x, eye.z> low.z,
                          eye.y > low.y,
                          eye.x > low.x,
                          eye.z < high.z,
                          eye.y < high.y,
                          true};
  const std::size_t size = all.type == GL_UNSIGNED_SHORT ? 2 : 4;
  std::size_t from = 0;  // where the current run of visible sides starts in the index list
  for (std::size_t side = 0, begin = 0; side < std::size(visible); ++side) {
    const std::size_t end = side < ends.size() ? ends[side] : std::size_t(all.count);
    const bool last = side + 1 == std::size(visible);
    // Neighbouring visible sides merge into one call. With ends 6, 12, 18, 24, 30, 36 of 42
    // indices and only the third side hidden, the third step draws 0 to 12 and restarts at 18, and
    // the last step draws 18 to 42.
    if (!visible[side] || last) {
      const std::size_t until = last ? end : begin;
      if (until > from) Draw({all.start + from * size, int(until - from), all.type});
      from = end;
    }
    begin = end;
  }
}

void Draw(const Mesh& mesh, int triangleList, const Material& next, const mat4& toClip,
          const mat4& toWorld, const PointLights& lights,
          std::span<const glm::mat3x4> partMatrices) {
  Mesh::Range range = mesh.Bind(triangleList);
  if (!range.count) return;
  Use(next, lights.count > 0, !partMatrices.empty());
  glUniformMatrix4fv(program->toClip, 1, false, &toClip[0][0]);
  glUniformMatrix4fv(program->toWorld, 1, false, &toWorld[0][0]);
  // The location is negative if the program has no such uniform, which saves the inverse. The
  // inverse transpose keeps normals perpendicular under uneven scale.
  if (program->normalToWorld >= 0) {
    glm::mat3 normals = glm::inverseTranspose(glm::mat3(toWorld));
    glUniformMatrix3fv(program->normalToWorld, 1, false, &normals[0][0]);
  }
  if (lights.count > 0) {
    glUniform1i(program->lightCount, lights.count);
    glUniform4fv(program->lightPositions, lights.count, &lights.positions[0].x);
    glUniform4fv(program->lightColors, lights.count, &lights.colors[0].x);
  }
  if (!partMatrices.empty())
    glUniformMatrix3x4fv(program->partMatrices, GLsizei(partMatrices.size()), false,
                         &partMatrices[0][0][0]);
  // Only a perspective matrix makes clip w depend on the position. In a parallel view the eye's
  // place doesn't tell which sides face it, so all triangles are drawn.
  const bool perspective = toClip[0][3] != 0 || toClip[1][3] != 0 || toClip[2][3] != 0;
  const auto* sided = dynamic_cast<const SidedMesh*>(&mesh);
  if (!sided || sided->sideEnds.empty() || next.twoSided || !perspective) return Draw(range);
  DrawVisibleSides(range, sided->sideEnds[triangleList], mesh.GetBounds(),
                   vec3(glm::inverse(toWorld) * vec4(eye, 1)));
}

void Cover(const std::string& name, unsigned picture, bool multiplied) {
  static const Mesh quad = [] {
    Mesh mesh;
    mesh.AddQuad({-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}, {0, 0}, {1, 1});
    return mesh;
  }();
  static const Material plain;
  Mesh::Range range = quad.Bind(0);
  auto shader = Shader::Find(name);
  // The program is set below without Use, so the cached material is dropped here, and again at the
  // end because culling, depth test and blending have changed too.
  Begin();
  program = &shader->For(Surface::Solid, false);
  glUseProgram(program->object.Id());
  SetValues(*shader, plain);
  glActiveTexture(GL_TEXTURE0);
  // Replaces what SetValues bound to unit 0, which is the shader's first texture value.
  glBindTexture(GL_TEXTURE_2D, picture);
  glDisable(GL_CULL_FACE);
  glDisable(GL_DEPTH_TEST);
  SetEnabled(GL_BLEND, multiplied);
  glBlendFuncSeparate(GL_ZERO, GL_SRC_COLOR, GL_ZERO, GL_ONE);
  Draw(range);
  Begin();
}

void DrawBehind(bool on) {
  behind = on;
  // Makes the next Use set the blending again even if the material stays the same.
  Begin();
}

void MakeOpaque() {
  glColorMask(false, false, false, true);
  glClearColor(0, 0, 0, 1);
  // glClear ignores the viewport but obeys the colour mask and the scissor rectangle, so only
  // alpha changes, and only inside that rectangle while the scissor test is on.
  glClear(GL_COLOR_BUFFER_BIT);
  glColorMask(true, true, true, true);
}

void SetGlobal(const std::string& name, float value) { globals[name] = value; }
float GetGlobal(const std::string& name) {
  auto found = globals.find(name);
  return found == globals.end() ? 0 : found->second;
}

void ListenForErrors() {
  auto listen = reinterpret_cast<PFNGLDEBUGMESSAGECALLBACKKHRPROC>(
      SDL_GL_GetProcAddress("glDebugMessageCallbackKHR"));
  if (!listen) return;
  glEnable(GL_DEBUG_OUTPUT_KHR);
  listen(
      [](GLenum source, GLenum type, GLuint, GLenum, GLsizei, const GLchar* text, const void*) {
        // Shader::Build reports shader errors itself, with file names.
        if (type == GL_DEBUG_TYPE_ERROR_KHR && source != GL_DEBUG_SOURCE_SHADER_COMPILER_KHR)
          Log::Error("Graphics card: ", text);
      },
      nullptr);
}

}  // namespace engine::Gpu
