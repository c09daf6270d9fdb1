#include "engine/draw/Shader.h"

#include <GLES3/gl3.h>
#include <fmt/core.h>

#include <glm/gtc/type_ptr.hpp>

#include "engine/data/Color.h"
#include "engine/data/Json.h"
#include "engine/device/Files.h"
#include "engine/draw/Graphics.h"

namespace engine {
namespace {

// Textures at less than full precision would only cost conversions where the processor draws.
constexpr const char* opening =
    "#version 300 es\nprecision highp float; precision highp int; precision highp sampler2D;\n"
    "precision highp sampler2DArray;\n";

// Drivers write "0:12(5): error: ..."; people want "figure.frag:12(5): error: ...".
std::string NameTheFile(std::string_view log, const std::filesystem::path& file) {
  std::string named;
  for (std::size_t start = 0; start < log.size();) {
    const std::size_t end = std::min(log.find('\n', start), log.size());
    std::string_view line = log.substr(start, end - start);
    if (line.starts_with("0:")) {
      named += file.string();
      line.remove_prefix(1);
    }
    named.append(line) += '\n';
    start = end + 1;
  }
  while (named.ends_with('\n')) named.pop_back();
  return named;
}

unsigned Compile(GLenum kind, const std::filesystem::path& file, const std::vector<std::string>& defines) {
  std::string source = opening;
  for (const std::string& define : defines) source += "#define " + define + "\n";
  const auto text = ReadFile(file);
  if (!text) throw Shader::Fault(file.string() + ": cannot be read");
  source += "#line 1\n" + *text;
  const char* whole = source.c_str();
  const unsigned shader = glCreateShader(kind);
  glShaderSource(shader, 1, &whole, nullptr);
  glCompileShader(shader);
  GLint done = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
  if (done) return shader;
  char log[4096] = "";
  glGetShaderInfoLog(shader, sizeof log, nullptr, log);
  glDeleteShader(shader);
  throw Shader::Fault(NameTheFile(log, file));
}

std::shared_ptr<Texture> PlainTexture(std::string_view name) {
  Color color;
  if (name == "white") return Graphics::Get().White();
  if (name != "clear" && !ReadColor(name, color)) throw Shader::Fault(fmt::format("\"{}\" is no colour", name));
  return std::make_shared<Texture>(Image(1, 1, name == "clear" ? Pixel{255, 255, 255, 0} : ToPixel(color)));
}

ShaderValue ReadValue(const Json& json) {
  if (json.IsBool()) return json.AsBool() ? 1.f : 0.f;
  if (json.IsNumber()) return static_cast<float>(json.AsNumber());
  if (Color color; json.IsText() && ReadColor(json.AsText(), color))
    return glm::vec4(color.r, color.g, color.b, color.a);
  if (json.IsList() && json.Items().size() <= 4) {
    glm::vec4 value(0);
    for (int i = 0; const Json& item : json.Items()) value[i++] = static_cast<float>(item.AsNumber());
    return value;
  }
  throw Shader::Fault("expected a number, a colour or up to four numbers");
}

std::vector<std::string> ReadWords(const Json& json) {
  std::vector<std::string> words;
  for (const Json& item : json.Items()) words.push_back(item.AsText());
  return words;
}

int AsInt(const Material& material, PropertyId id, int fallback) {
  const ShaderValue* value = material.Find(id);
  return value && std::holds_alternative<float>(*value) ? static_cast<int>(std::get<float>(*value)) : fallback;
}

GLenum FactorOf(int blend) {
  switch (static_cast<Blend>(blend)) {
    case Blend::Zero:
      return GL_ZERO;
    case Blend::SourceAlpha:
      return GL_SRC_ALPHA;
    case Blend::OneMinusSourceAlpha:
      return GL_ONE_MINUS_SRC_ALPHA;
    default:
      return GL_ONE;
  }
}

void Switch(GLenum what, bool on) {
  on ? glEnable(what) : glDisable(what);
}

void ApplyState(const Material& material) {
  static const PropertyId source = PropertyNamed("_SrcBlend"), destination = PropertyNamed("_DstBlend"),
                          depthWrite = PropertyNamed("_ZWrite"), depthTest = PropertyNamed("_ZTest"),
                          cull = PropertyNamed("_Cull");
  const GLenum from = FactorOf(AsInt(material, source, 1)), to = FactorOf(AsInt(material, destination, 0));
  Switch(GL_BLEND, from != GL_ONE || to != GL_ZERO);
  // Alpha adds up on its own, or pictures drawn into a target would come out washed out.
  glBlendFuncSeparate(from, to, GL_ONE, to == GL_ONE ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
  const bool writes = AsInt(material, depthWrite, 1) != 0, tests = AsInt(material, depthTest, 1) != 0;
  Switch(GL_DEPTH_TEST, writes || tests);
  glDepthFunc(tests ? GL_LEQUAL : GL_ALWAYS);
  glDepthMask(writes);
  const auto side = static_cast<Cull>(AsInt(material, cull, static_cast<int>(Cull::Back)));
  Switch(GL_CULL_FACE, side != Cull::None);
  glCullFace(side == Cull::Front ? GL_FRONT : GL_BACK);
}

void SetUniform(unsigned type, int location, const ShaderValue& value) {
  glm::vec4 vector(0);
  if (const float* number = std::get_if<float>(&value)) vector = glm::vec4(*number);
  if (const glm::vec4* given = std::get_if<glm::vec4>(&value)) vector = *given;
  switch (type) {
    case GL_FLOAT:
      glUniform1f(location, vector.x);
      break;
    case GL_FLOAT_VEC2:
      glUniform2fv(location, 1, &vector.x);
      break;
    case GL_FLOAT_VEC3:
      glUniform3fv(location, 1, &vector.x);
      break;
    case GL_FLOAT_VEC4:
      glUniform4fv(location, 1, &vector.x);
      break;
    case GL_INT:
    case GL_BOOL:
      glUniform1i(location, static_cast<int>(vector.x));
      break;
    case GL_FLOAT_MAT4:
      if (const glm::mat4* matrix = std::get_if<glm::mat4>(&value))
        glUniformMatrix4fv(location, 1, GL_FALSE, glm::value_ptr(*matrix));
      break;
    default:
      assert(false && "a uniform of a type that materials do not hold");
  }
}

}  // namespace

PropertyId PropertyNamed(std::string_view name) {
  static std::map<std::string, PropertyId, std::less<>> ids;
  if (const auto found = ids.find(name); found != ids.end()) return found->second;
  return ids.emplace(name, static_cast<PropertyId>(ids.size())).first->second;
}

const ShaderValue* FindValue(const ShaderValues& values, PropertyId id) {
  for (const auto& [key, value] : values)
    if (key == id) return &value;
  return nullptr;
}

void SetValue(ShaderValues& values, PropertyId id, ShaderValue value) {
  for (auto& [key, old] : values)
    if (key == id) {
      old = std::move(value);
      return;
    }
  values.emplace_back(id, std::move(value));
}

void ReadValues(ShaderValues& to, const Json& from) {
  for (const auto& [key, value] : from.Members()) SetValue(to, PropertyNamed(key), ReadValue(value));
}

Shader::Shader(std::string name, const Json& description, const std::filesystem::path& folder)
    : name_(std::move(name)),
      defines_(ReadWords(description["define"])),
      keywords_(ReadWords(description["keywords"])),
      tiled_(ReadWords(description["tiled"])),
      dyed_(ReadWords(description["dyed"])) {
  const std::string source = description["source"].IsText() ? description["source"].AsText() : name_;
  const Json& vertex = description["vertex"];
  vertex_ = folder / ((vertex.IsText() ? vertex.AsText() : source) + ".vert");
  fragment_ = folder / (source + ".frag");
  if (description["queue"].IsInteger()) queue_ = static_cast<int>(description["queue"].AsInteger());
  ReadValues(defaults_, description["values"]);
  for (const auto& [key, value] : description["textures"].Members())
    SetValue(defaults_, PropertyNamed(key), PlainTexture(value.AsText()));
}

const Shader::Program& Shader::For(const std::vector<std::string>& keywords) {
  std::vector<std::string> used;
  for (const std::string& keyword : keywords)
    if (std::find(keywords_.begin(), keywords_.end(), keyword) != keywords_.end()) used.push_back(keyword);
  std::unique_ptr<Program>& program = programs_[used];
  if (!program) {
    used.insert(used.begin(), defines_.begin(), defines_.end());
    program = std::make_unique<Program>(*this, used);
  }
  return *program;
}

Shader::Program::Program(const Shader& shader, const std::vector<std::string>& defines) {
  const unsigned vertex = Compile(GL_VERTEX_SHADER, shader.vertex_, defines);
  const unsigned fragment = Compile(GL_FRAGMENT_SHADER, shader.fragment_, defines);
  handle_ = glCreateProgram();
  for (const unsigned part : {vertex, fragment}) {
    glAttachShader(handle_, part);
    glDeleteShader(part);
  }
  glLinkProgram(handle_);
  GLint done = 0, count = 0;
  glGetProgramiv(handle_, GL_LINK_STATUS, &done);
  if (!done) {
    char log[4096] = "";
    glGetProgramInfoLog(handle_, sizeof log, nullptr, log);
    glDeleteProgram(handle_);
    throw Fault(
        fmt::format("{} and {} do not fit together: {}", shader.vertex_.string(), shader.fragment_.string(), log));
  }
  glUseProgram(handle_);
  glGetProgramiv(handle_, GL_ACTIVE_UNIFORMS, &count);
  int units = 0;
  for (GLuint i = 0; i < static_cast<GLuint>(count); ++i) {
    char name[128];
    GLint size = 0;
    Uniform uniform{};
    glGetActiveUniform(handle_, i, sizeof name, nullptr, &size, &uniform.type, name);
    uniform.id = PropertyNamed(name);
    uniform.location = glGetUniformLocation(handle_, name);
    uniform.fallback = std::string_view(name).ends_with("_ST") ? glm::vec4(1, 1, 0, 0) : glm::vec4(0);
    if (uniform.type == GL_SAMPLER_2D) {
      uniform.unit = units++;
      uniform.tiled = std::ranges::find(shader.tiled_, name) != shader.tiled_.end();
      uniform.dyed = std::ranges::find(shader.dyed_, name) != shader.dyed_.end();
      glUniform1i(uniform.location, uniform.unit);
    }
    uniforms_.push_back(uniform);
  }
}

Shader::Program::~Program() {
  glDeleteProgram(handle_);
}

void Shader::Program::Use(const Material& material, const Texture* picture) const {
  static const PropertyId mainTexture = PropertyNamed("_MainTex");
  Graphics& graphics = Graphics::Get();
  glUseProgram(handle_);
  for (const Uniform& uniform : uniforms_) {
    const ShaderValue* value = material.Find(uniform.id);
    if (!value) value = graphics.FindShared(uniform.id);
    if (uniform.type == GL_SAMPLER_2D) {
      const auto* texture = value ? std::get_if<std::shared_ptr<Texture>>(value) : nullptr;
      const Texture* own = texture && *texture ? texture->get() : graphics.White().get();
      if (const auto change = uniform.dyed && texture && *texture ? HueChange::Of(material) : std::nullopt)
        own = &graphics.dyed.Dye(*texture, *change);
      const Texture& used = picture && uniform.id == mainTexture ? *picture : *own;
      glActiveTexture(GL_TEXTURE0 + uniform.unit);
      if (uniform.tiled) used.MakeSmallerCopies();
      glBindTexture(GL_TEXTURE_2D, used.Handle());
      glBindSampler(uniform.unit, uniform.tiled ? graphics.TiledSampler() : 0);
    } else {
      SetUniform(uniform.type, uniform.location, value ? *value : uniform.fallback);
    }
  }
  ApplyState(material);
}

}  // namespace engine
