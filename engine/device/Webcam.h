// Cameras at this computer. Whoever opens one has it until he lets go of it, and its light is on as long.
//
//   const auto camera = webcams->Open(webcams->List().front());
//   if (const auto picture = camera->Newest()) Show(*picture);      // once a frame
#pragma once

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/draw/Image.h"

namespace engine {

class Webcam {
 public:
  // It is taken, or was pulled out.
  struct Fault : std::runtime_error {
    using runtime_error::runtime_error;
  };
  virtual ~Webcam() = default;
  virtual std::optional<Image> Newest() = 0;  // none since the last call; it never waits
};

// A machine without any.
class Webcams {
 public:
  virtual ~Webcams() = default;
  virtual std::vector<std::string> List() const { return {}; }
  // May take a moment, so it can be called on any thread. Throws Webcam::Fault.
  virtual std::unique_ptr<Webcam> Open(const std::string& name) const { throw Webcam::Fault("there is no camera"); }
};

// Those that the system knows, without a further library.
class SystemWebcams : public Webcams {
 public:
  std::vector<std::string> List() const override;
  std::unique_ptr<Webcam> Open(const std::string& name) const override;
};

// Light and colour in turns, as most cameras send their pictures.
Image FromYuyv(const unsigned char* bytes, int width, int height, int stride);

}  // namespace engine
