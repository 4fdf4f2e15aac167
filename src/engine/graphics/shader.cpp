/*
 * Turns shader text into GL programs, one for each combination of options that is asked for. Find
 * joins a file with its includes, reads the uniforms that materials can set, and caches the result
 * by name. For picks a variant and has Build compile the same text with different defines; if that
 * fails, the magenta shader takes the variant's place. Building needs a current GL context, while
 * Find only handles text.
 */
#include "engine/graphics/shader.h"

#include <GLES3/gl3.h>

#include <regex>

#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace engine {

namespace {
std::map<std::string, std::shared_ptr<Shader>> shaders;

/// Stands in for a shader that is missing or doesn't compile.
constexpr const char* Magenta = R"(
#ifdef VERTEX
layout(location = 0) in vec3 position;
uniform mat4 toClip;
void main() { gl_Position = toClip * vec4(position, 1); }
#else
out vec4 result;
void main() { result = vec4(1, 0, 1, 1); }
#endif
)";

/// Inserts the #include files into the text, with #line directives that name each line's file by
/// its index in `files`.
std::string Assemble(const std::string& name, std::vector<std::string>& files) {
  std::string file = Resources::FileOf("shaders/" + name, ".glsl");
  if (file.empty()) {
    Log::Error("There is no shader \"", name, "\" in shaders/");
    return {};
  }
  // Taken before the push, so it is this file's index in `files`, which Report later uses to turn
  // numbers back into names.
  const auto number = files.size();
  files.push_back(file);
  std::istringstream in(Resources::ReadFile(file));
  std::string text = Join("#line 1 ", number, "\n");
  std::string line;
  for (int at = 1; std::getline(in, line); ++at) {
    if (!line.starts_with("#include \"")) {
      text += line + "\n";
      continue;
    }
    std::string included = line.substr(10, line.rfind('"') - 10);
    if (files.size() > 16) return text;  // a file that includes itself
    text += Assemble(included, files) + Join("#line ", at + 1, " ", number, "\n");
  }
  return text;
}

// GLSL ES wants #version on the very first line, and gives floats in fragment shaders no default
// precision.
constexpr const char* Start =
    "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2D;\n";

/// Returns the driver's errors for a compiled shader or linked program; empty if there are none.
template <class GetValue, class GetLog>
std::string Problems(unsigned id, GLenum status, GetValue getValue, GetLog getLog) {
  GLint succeeded;
  getValue(id, status, &succeeded);
  if (succeeded) return {};
  char text[4096] = "";
  getLog(id, sizeof text, nullptr, text);
  // Callers take an empty string for success, so a failure without a log still needs some text.
  return *text ? text : "it can't be built";
}

/// Logs the driver's errors line by line, with file names instead of the indices from #line.
void Report(const std::string& problems, const std::vector<std::string>& files) {
  static const std::regex origin(
      R"(^(?:ERROR: )?(\d+):(\d+)(?:\(\d+\))?)");  // such as "1:23(4): ..."
  std::istringstream lines(problems);
  for (std::string line; std::getline(lines, line);) {
    std::smatch match;
    bool known = std::regex_search(line, match, origin) && std::stoul(match[1]) < files.size();
    if (known)
      Log::Error(files[std::stoul(match[1])], ":", match[2], match.suffix().str());
    else if (!line.empty())
      Log::Error(files.empty() ? "Shader" : files[0], ": ", line);
  }
}
}  // namespace

std::shared_ptr<Shader> Shader::Find(const std::string& name) {
  // A missing shader is cached too, with empty text, so later calls neither search for it nor log
  // it again.
  auto& shader = shaders[name];
  if (!shader) {
    shader = std::make_shared<Shader>();
    shader->text_ = Assemble(name, shader->files_);
    shader->ReadValues();
  }
  return shader;
}

void Shader::ReadValues() {
  // Finds only declarations that start a line and whose name begins with an underscore. The
  // default comes from the comment behind them: "uniform vec4 _tint; // 1 0.5" gives (1, 0.5, 0,
  // 0).
  static const std::regex declaration(
      R"((?:^|\n)uniform\s+(float|vec4|sampler2D)\s+(_\w+)\s*;[ \t]*(?://([-\d. ]*))?)");
  for (std::sregex_iterator match(text_.begin(), text_.end(), declaration), end; match != end;
       ++match) {
    std::string type = (*match)[1], name = (*match)[2];
    Value value{type == "float"  ? Value::Float
                : type == "vec4" ? Value::Color
                                 : Value::Texture,
                name, vec4(0)};
    std::istringstream numbers((*match)[3]);
    for (int i = 0; i < 4 && numbers >> value.initial[i]; ++i) {
    }
    values_.push_back(value);
  }
}

const Shader::Value* Shader::FindValue(const std::string& name) const {
  for (const auto& value : values_)
    if (value.name == name) return &value;
  return nullptr;
}

Program& Shader::For(Surface surface, bool withLights, bool withParts) {
  int look = std::min(static_cast<int>(surface), 2);
  // Three looks with four variants each fill the 12 slots: look 2 with lights and without parts is
  // 2 * 4 + 2 + 0 = 10.
  auto& program = programs_[look * 4 + withLights * 2 + withParts];
  // A program whose GL object is gone is built anew. This destroys the old Program, so references
  // from earlier calls end here.
  if (program && program->object.Made()) return *program;
  program = std::make_unique<Program>();
  std::string defines = look == 1 ? "#define CUT_OUT\n" : look == 2 ? "#define SEE_THROUGH\n" : "";
  if (withLights) defines += Join("#define LIGHTS ", Lights, "\n");
  if (withParts) defines += Join("#define PARTS ", Parts, "\n");
  if (text_.empty() || !Build(*program, defines)) {
    Shader fallback;
    fallback.text_ = Magenta;
    // The fallback declares no values, so `values` stays empty in this program, even if the shader
    // has some.
    fallback.Build(*program, "");
  }
  return *program;
}

bool Shader::Build(Program& program, const std::string& defines) const {
  program.object = GpuObject(GpuObject::Program);
  program.object.Make();
  unsigned id = program.object.Id();
  std::string problems;
  for (GLenum stage : {GL_VERTEX_SHADER, GL_FRAGMENT_SHADER}) {
    unsigned compiled = glCreateShader(stage);
    std::string start =
        Start + defines + (stage == GL_VERTEX_SHADER ? "#define VERTEX\n" : "#define FRAGMENT\n");
    const char* parts[] = {start.c_str(), text_.c_str()};
    glShaderSource(compiled, 2, parts, nullptr);
    glCompileShader(compiled);
    problems += Problems(compiled, GL_COMPILE_STATUS, glGetShaderiv, glGetShaderInfoLog);
    glAttachShader(id, compiled);
    // GL only marks the shader for deletion while it is attached; it goes away with the program.
    glDeleteShader(compiled);
  }
  if (problems.empty()) {
    glLinkProgram(id);
    problems = Problems(id, GL_LINK_STATUS, glGetProgramiv, glGetProgramInfoLog);
  }
  if (!problems.empty()) {
    Report(problems, files_);
    return false;
  }

  auto locationOf = [&](const char* name) { return glGetUniformLocation(id, name); };
  program.toClip = locationOf("toClip");
  program.toWorld = locationOf("toWorld");
  program.normalToWorld = locationOf("normalToWorld");
  program.textureArea = locationOf("textureArea");
  program.lightPositions = locationOf("lightPositions");
  program.lightColors = locationOf("lightColors");
  program.lightCount = locationOf("lightCount");
  program.partMatrices = locationOf("partMatrices");
  // glUniform1i below acts on the program in use. It stays in use after Build returns.
  glUseProgram(id);
  int unit = 0;
  for (const auto& value : values_) {
    int location = locationOf(value.name.c_str());
    // Added even if the location is -1, which GL ignores on upload, so that indices match values_.
    // Zero is what GL sets uniforms to when linking.
    program.values.push_back({location, vec4(0)});
    // Texture units count textures only, in order of declaration: a texture, a float and a texture
    // get units 0 and 1 for the two textures.
    if (value.kind == Value::Texture) glUniform1i(location, unit++);
  }
  unsigned block = glGetUniformBlockIndex(id, "Surroundings");
  if (block != GL_INVALID_INDEX) glUniformBlockBinding(id, block, 0);
  return true;
}

}  // namespace engine
