#include "app/StandInCamera.h"

#include <thread>

namespace app {
namespace {

using engine::Image;
using engine::Webcam;

enum class Day { Good, Taken, Silent, Hanging, Pulled };

// A ball before stripes; it comes from the left, which is the right of who looks into the mirror.
class StandIn : public Webcam {
 public:
  explicit StandIn(Day day) : day_(day) {}
  std::optional<Image> Newest() override {
    constexpr int framesUntilPulled = 20;
    ++frame_;
    if (day_ == Day::Silent) return std::nullopt;
    if (day_ == Day::Pulled && frame_ > framesUntilPulled) throw Fault("it was pulled out");
    Image picture(640, 480);
    const int middle = 120 + frame_ * 4 % 400;
    for (int y = 0; y < picture.Height(); ++y)
      for (int x = 0; x < picture.Width(); ++x) {
        const int across = x - middle, up = y - 200;
        const bool isBall = across * across + up * up < 90 * 90;
        picture.At(x, y) = isBall       ? engine::Pixel{240, 90, 140, 255}
                           : x / 40 % 2 ? engine::Pixel{120, 200, 210, 255}
                                        : engine::Pixel{250, 240, 200, 255};
      }
    return picture;
  }

 private:
  Day day_;
  int frame_ = 0;
};

class StandIns : public engine::Webcams {
 public:
  explicit StandIns(Day day) : day_(day) {}
  std::vector<std::string> List() const override { return {"stand-in"}; }
  std::unique_ptr<Webcam> Open(const std::string&) const override {
    if (day_ == Day::Taken) throw Webcam::Fault("another program has it");
    if (day_ == Day::Hanging) std::this_thread::sleep_for(std::chrono::hours(1));
    return std::make_unique<StandIn>(day_);
  }

 private:
  Day day_;
};

}  // namespace

std::shared_ptr<engine::Webcams> StandInCameras(const engine::PlayScript& script) {
  constexpr std::pair<const char*, Day> days[] = {{"camera", Day::Good},
                                                  {"camera_taken", Day::Taken},
                                                  {"camera_silent", Day::Silent},
                                                  {"camera_hanging", Day::Hanging},
                                                  {"camera_pulled", Day::Pulled}};
  for (const auto& [word, day] : days)
    if (script.Allows(word)) return std::make_shared<StandIns>(day);
  return std::make_shared<engine::Webcams>();
}

}  // namespace app
