#include "engine/device/Webcam.h"

#include <fcntl.h>
#include <linux/videodev2.h>
#include <sys/ioctl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>

namespace engine {
namespace {

class OpenFile {
 public:
  explicit OpenFile(const std::string& name) : file_(open(name.c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC)) {}
  OpenFile(const OpenFile&) = delete;
  ~OpenFile() {
    if (file_ >= 0) close(file_);
  }
  explicit operator bool() const { return file_ >= 0; }
  int Number() const { return file_; }
  bool Ask(unsigned long what, void* about) const {
    int answer = 0;
    do answer = ioctl(file_, what, about);
    while (answer < 0 && errno == EINTR);
    return answer >= 0;
  }

 private:
  int file_;
};

// Many cameras have a second file that gives none.
bool GivesPictures(const OpenFile& file) {
  v4l2_capability about{};
  if (!file || !file.Ask(VIDIOC_QUERYCAP, &about)) return false;
  const unsigned can = about.capabilities & V4L2_CAP_DEVICE_CAPS ? about.device_caps : about.capabilities;
  return (can & V4L2_CAP_VIDEO_CAPTURE) && (can & V4L2_CAP_STREAMING);
}

void Check(bool well, const char* what) {
  if (!well) throw Webcam::Fault(std::string(what) + ": " + std::strerror(errno));
}

// Memory that the camera writes into, in turns.
class SharedPart {
 public:
  SharedPart(const OpenFile& file, const v4l2_buffer& part)
      : length_(part.length), start_(mmap(nullptr, part.length, PROT_READ, MAP_SHARED, file.Number(), part.m.offset)) {
    Check(start_ != MAP_FAILED, "the camera gives no memory");
  }
  SharedPart(const SharedPart&) = delete;
  ~SharedPart() { munmap(start_, length_); }
  const unsigned char* Bytes() const { return static_cast<const unsigned char*>(start_); }
  std::size_t Length() const { return length_; }

 private:
  std::size_t length_;
  void* start_;
};

class SystemWebcam : public Webcam {
 public:
  explicit SystemWebcam(const std::string& name) : file_(name) {
    Check(static_cast<bool>(file_), "the camera cannot be opened");
    ChooseForm();
    ShareMemory();
    int type = V4L2_BUF_TYPE_VIDEO_CAPTURE;
    Check(file_.Ask(VIDIOC_STREAMON, &type), "the camera does not start");
  }
  ~SystemWebcam() override {
    int type = V4L2_BUF_TYPE_VIDEO_CAPTURE;
    file_.Ask(VIDIOC_STREAMOFF, &type);
  }

  std::optional<Image> Newest() override {
    std::optional<v4l2_buffer> last;
    for (v4l2_buffer buffer = Empty(); file_.Ask(VIDIOC_DQBUF, &buffer); buffer = Empty()) {
      if (last) file_.Ask(VIDIOC_QBUF, &*last);
      last = buffer;
    }
    Check(errno == EAGAIN, "the camera was taken away");
    if (!last) return std::nullopt;
    std::optional<Image> picture = Read(*last);
    file_.Ask(VIDIOC_QBUF, &*last);
    return picture;
  }

 private:
  static v4l2_buffer Empty() {
    v4l2_buffer buffer{};
    buffer.type = V4L2_BUF_TYPE_VIDEO_CAPTURE;
    buffer.memory = V4L2_MEMORY_MMAP;
    return buffer;
  }

  // Plain pictures need no decoding. Many cameras have them only up to 640 x 480, which is all a pattern needs.
  void ChooseForm() {
    for (const unsigned kind : {V4L2_PIX_FMT_YUYV, V4L2_PIX_FMT_MJPEG}) {
      v4l2_format form{};
      form.type = V4L2_BUF_TYPE_VIDEO_CAPTURE;
      form.fmt.pix.width = 640;
      form.fmt.pix.height = 480;
      form.fmt.pix.pixelformat = kind;
      form.fmt.pix.field = V4L2_FIELD_ANY;
      Check(file_.Ask(VIDIOC_S_FMT, &form), "the camera is in use");
      form_ = form.fmt.pix;
      if (form_.pixelformat == kind) return;
    }
    throw Fault("the camera speaks no format that is known here");
  }

  void ShareMemory() {
    v4l2_requestbuffers wish{};
    wish.count = 3;
    wish.type = V4L2_BUF_TYPE_VIDEO_CAPTURE;
    wish.memory = V4L2_MEMORY_MMAP;
    Check(file_.Ask(VIDIOC_REQBUFS, &wish), "the camera is in use");
    for (unsigned i = 0; i < wish.count; ++i) {
      v4l2_buffer part = Empty();
      part.index = i;
      Check(file_.Ask(VIDIOC_QUERYBUF, &part), "the camera gives no memory");
      parts_.push_back(std::make_unique<SharedPart>(file_, part));
      Check(file_.Ask(VIDIOC_QBUF, &part), "the camera takes no memory");
    }
  }

  std::optional<Image> Read(const v4l2_buffer& buffer) const {
    const SharedPart& part = *parts_.at(buffer.index);
    const std::size_t length = std::min<std::size_t>(buffer.bytesused, part.Length());
    const int width = static_cast<int>(form_.width), height = static_cast<int>(form_.height);
    if (form_.pixelformat == V4L2_PIX_FMT_YUYV) {
      const bool isWhole = form_.bytesperline >= 2 * form_.width &&
                           length >= static_cast<std::size_t>(form_.bytesperline) * form_.height;
      if (!isWhole) return std::nullopt;
      return FromYuyv(part.Bytes(), width, height, static_cast<int>(form_.bytesperline));
    }
    try {
      return Image::Decode({reinterpret_cast<const char*>(part.Bytes()), length});
    } catch (const Image::Fault&) {  // the first pictures of many cameras are torn
      return std::nullopt;
    }
  }

  OpenFile file_;
  v4l2_pix_format form_{};
  std::vector<std::unique_ptr<SharedPart>> parts_;
};

}  // namespace

std::vector<std::string> SystemWebcams::List() const {
  std::vector<std::string> found;
  std::error_code none;
  for (const auto& entry : std::filesystem::directory_iterator("/dev", none))
    if (entry.path().filename().string().starts_with("video") && GivesPictures(OpenFile(entry.path())))
      found.push_back(entry.path());
  std::ranges::sort(found);
  return found;
}

std::unique_ptr<Webcam> SystemWebcams::Open(const std::string& name) const {
  return std::make_unique<SystemWebcam>(name);
}

Image FromYuyv(const unsigned char* bytes, int width, int height, int stride) {
  Image image(width, height);
  const auto part = [](int value) { return static_cast<std::uint8_t>(std::clamp(value >> 8, 0, 255)); };
  for (int y = 0; y < height; ++y) {
    const unsigned char* from = bytes + static_cast<std::ptrdiff_t>(y) * stride;
    Pixel* to = &image.At(0, height - 1 - y);
    for (int x = 0; x + 1 < width; x += 2, from += 4) {
      const int u = from[1] - 128, v = from[3] - 128;
      const int red = 409 * v + 128, green = -100 * u - 208 * v + 128, blue = 516 * u + 128;
      for (const int light : {298 * (from[0] - 16), 298 * (from[2] - 16)})
        *to++ = {part(light + red), part(light + green), part(light + blue), 255};
    }
  }
  return image;
}

}  // namespace engine
