// Shaders by name. shaders.json in the shader folder says what each is made of, its sources lie beside it; README.md
// has an example.
#pragma once

#include <filesystem>
#include <glm/mat4x4.hpp>
#include <glm/vec4.hpp>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/draw/Fwd.h"

namespace engine {

class Json;

// A parameter's name as a number: look it up once where it is set in each frame.
enum class PropertyId : int {};
PropertyId PropertyNamed(std::string_view name);

using ShaderValue = std::variant<float, glm::vec4, glm::mat4, std::shared_ptr<Texture>>;
using ShaderValues = std::vector<std::pair<PropertyId, ShaderValue>>;
const ShaderValue* FindValue(const ShaderValues& values, PropertyId id);
void SetValue(ShaderValues& values, PropertyId id, ShaderValue value);
// Numbers, colours and lists of up to four numbers, by the parameters' names; throws Shader::Fault.
void ReadValues(ShaderValues& to, const Json& from);

class Shader {
 public:
  // Names the file and the line.
  struct Fault : std::runtime_error {
    using runtime_error::runtime_error;
  };

  // One compiled form, for one set of keywords.
  class Program {
   public:
    Program(const Shader& shader, const std::vector<std::string>& defines);
    ~Program();
    Program(const Program&) = delete;
    // With the material's values and its way to blend and to test depth. A picture given here stands in for its
    // main texture.
    void Use(const Material& material, const Texture* picture = nullptr) const;
    unsigned Handle() const { return handle_; }

   private:
    struct Uniform {
      PropertyId id;
      unsigned type;
      int location, unit;
      bool tiled, dyed;
      ShaderValue fallback;  // when neither the material nor anybody else has a value
    };
    unsigned handle_ = 0;
    std::vector<Uniform> uniforms_;
  };

  Shader(std::string name, const Json& description, const std::filesystem::path& folder);

  const std::string& Name() const { return name_; }
  int Queue() const { return queue_; }
  const ShaderValues& Defaults() const { return defaults_; }
  const Program& For(const std::vector<std::string>& keywords);  // compiled when first needed

 private:
  std::string name_;
  std::filesystem::path vertex_, fragment_;
  std::vector<std::string> defines_, keywords_, tiled_, dyed_;
  int queue_ = 2000;
  ShaderValues defaults_;
  std::map<std::vector<std::string>, std::unique_ptr<Program>> programs_;
};

}  // namespace engine
