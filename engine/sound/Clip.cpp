#include "engine/sound/Clip.h"

#include <vorbis/vorbisfile.h>

#include <array>
#include <cstring>
#include <stdexcept>

namespace engine {
namespace {

constexpr double decodedSeconds = 2;  // takes about 6 ms; longer sounds would be noticed as a late frame

class Vorbis {
 public:
  explicit Vorbis(std::string_view bytes) : bytes_(bytes) {
    const ov_callbacks callbacks = {Read, Seek, nullptr, Tell};
    if (ov_open_callbacks(this, &file_, nullptr, 0, callbacks) != 0) throw std::runtime_error("this is no Ogg Vorbis");
  }
  ~Vorbis() { ov_clear(&file_); }
  Vorbis(const Vorbis&) = delete;

  int Rate() { return static_cast<int>(ov_info(&file_, -1)->rate); }
  double Seconds() { return std::max(0.0, ov_time_total(&file_, -1)); }
  bool Rewind() { return ov_pcm_seek(&file_, 0) == 0; }

  // Returns how many were decoded, 0 at the end.
  std::size_t Decode(std::span<StereoSample> out) {
    float** channels = nullptr;
    long count = OV_HOLE;
    while (count == OV_HOLE) count = ov_read_float(&file_, &channels, static_cast<int>(out.size()), nullptr);
    if (count <= 0) return 0;
    const float* right = channels[ov_info(&file_, -1)->channels > 1 ? 1 : 0];
    for (long i = 0; i < count; ++i) out[static_cast<std::size_t>(i)] = {channels[0][i], right[i]};
    return static_cast<std::size_t>(count);
  }

 private:
  static std::size_t Read(void* to, std::size_t size, std::size_t count, void* self) {
    auto& from = *static_cast<Vorbis*>(self);
    const std::size_t length = std::min(size * count, from.bytes_.size() - from.at_);
    std::memcpy(to, from.bytes_.data() + from.at_, length);
    from.at_ += length;
    return length / size;
  }
  static int Seek(void* self, ogg_int64_t offset, int from) {
    auto& in = *static_cast<Vorbis*>(self);
    const auto size = static_cast<ogg_int64_t>(in.bytes_.size());
    const ogg_int64_t to = offset + (from == SEEK_SET ? 0 : from == SEEK_CUR ? Tell(self) : size);
    if (to < 0 || to > size) return -1;
    in.at_ = static_cast<std::size_t>(to);
    return 0;
  }
  static long Tell(void* self) { return static_cast<long>(static_cast<Vorbis*>(self)->at_); }

  std::string_view bytes_;
  std::size_t at_ = 0;
  OggVorbis_File file_{};
};

class DecodedReader : public SoundReader {
 public:
  explicit DecodedReader(std::span<const StereoSample> all) : all_(all) {}
  std::span<const StereoSample> Next(bool loop) override {
    const bool first = !std::exchange(begun_, true);
    return first || loop ? all_ : std::span<const StereoSample>();
  }

 private:
  std::span<const StereoSample> all_;
  bool begun_ = false;
};

class StreamReader : public SoundReader {
 public:
  explicit StreamReader(std::string_view ogg) : vorbis_(ogg) {}
  std::span<const StereoSample> Next(bool loop) override {
    std::size_t count = vorbis_.Decode(buffer_);
    if (count == 0 && loop && vorbis_.Rewind()) count = vorbis_.Decode(buffer_);
    return {buffer_.data(), count};
  }

 private:
  Vorbis vorbis_;
  std::array<StereoSample, 1024> buffer_;
};

}  // namespace

SoundClip::SoundClip(std::string ogg) : ogg_(std::move(ogg)) {
  Vorbis vorbis(ogg_);
  rate_ = vorbis.Rate();
  seconds_ = vorbis.Seconds();
  if (seconds_ > decodedSeconds) return;
  std::array<StereoSample, 4096> block;
  while (const std::size_t count = vorbis.Decode(block)) {
    decoded_.insert(decoded_.end(), block.begin(), block.begin() + static_cast<std::ptrdiff_t>(count));
  }
  ogg_ = {};
}

std::unique_ptr<SoundReader> SoundClip::Read() const {
  if (ogg_.empty()) return std::make_unique<DecodedReader>(decoded_);
  return std::make_unique<StreamReader>(ogg_);
}

}  // namespace engine
