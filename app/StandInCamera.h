// What a script has instead of a camera: none, or one that it allows. "allow camera" gives pictures; "camera_taken",
// "camera_silent", "camera_hanging" and "camera_pulled" do what cameras do on bad days.
#pragma once

#include "engine/device/Webcam.h"
#include "engine/run/PlayScript.h"

namespace app {

std::shared_ptr<engine::Webcams> StandInCameras(const engine::PlayScript& script);

}  // namespace app
