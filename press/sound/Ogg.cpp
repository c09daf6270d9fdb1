#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cstring>
#include <string>

#include "press/Press.h"
#include "press/sound/Mix.h"

namespace press::sound {

namespace {

// The encoder's parts, each of which has to be cleared, in the reverse order.
class Encoder {
 public:
  Encoder(float quality, const std::string& title) {
    vorbis_info_init(&info_);
    vorbis_comment_init(&comment_);
    if (vorbis_encode_init_vbr(&info_, 2, sampleRate, quality)) throw std::runtime_error("no sound of this quality");
    vorbis_comment_add_tag(&comment_, "TITLE", title.c_str());
    vorbis_analysis_init(&state_, &info_);
    vorbis_block_init(&state_, &block_);
    ogg_stream_init(&stream_, 1);

    ogg_packet head, notes, code;
    vorbis_analysis_headerout(&state_, &comment_, &head, &notes, &code);
    for (auto* packet : {&head, &notes, &code}) ogg_stream_packetin(&stream_, packet);
    Flush();
  }
  ~Encoder() {
    ogg_stream_clear(&stream_);
    vorbis_block_clear(&block_);
    vorbis_dsp_clear(&state_);
    vorbis_comment_clear(&comment_);
    vorbis_info_clear(&info_);
  }
  Encoder(const Encoder&) = delete;
  Encoder& operator=(const Encoder&) = delete;

  void Write(const float* left, const float* right, std::size_t count) {  // 0 ends the sound
    if (count > 0) {
      float** memory = vorbis_analysis_buffer(&state_, static_cast<int>(count));
      std::memcpy(memory[0], left, count * sizeof(float));
      std::memcpy(memory[1], right, count * sizeof(float));
    }
    vorbis_analysis_wrote(&state_, static_cast<int>(count));
    while (vorbis_analysis_blockout(&state_, &block_) == 1) {
      vorbis_analysis(&block_, nullptr);
      vorbis_bitrate_addblock(&block_);
      ogg_packet packet;
      while (vorbis_bitrate_flushpacket(&state_, &packet)) {
        ogg_stream_packetin(&stream_, &packet);
        ogg_page page;
        while (ogg_stream_pageout(&stream_, &page)) Put(page);
      }
    }
  }

  void Flush() {
    ogg_page page;
    while (ogg_stream_flush(&stream_, &page)) Put(page);
  }

  const std::string& Bytes() const { return bytes_; }

 private:
  void Put(const ogg_page& page) {
    bytes_.append(reinterpret_cast<const char*>(page.header), static_cast<std::size_t>(page.header_len));
    bytes_.append(reinterpret_cast<const char*>(page.body), static_cast<std::size_t>(page.body_len));
  }

  vorbis_info info_;
  vorbis_comment comment_;
  vorbis_dsp_state state_;
  vorbis_block block_;
  ogg_stream_state stream_;
  std::string bytes_;
};

}  // namespace

void WriteOgg(const Buffer& sound, const std::filesystem::path& file, float quality, const std::string& title) {
  constexpr std::size_t portion = 4096;
  Encoder encoder(quality, title);
  for (std::size_t at = 0; at < sound.Size(); at += portion)
    encoder.Write(&sound.left[at], &sound.right[at], std::min(portion, sound.Size() - at));
  encoder.Write(nullptr, nullptr, 0);
  encoder.Flush();
  WriteFile(file, encoder.Bytes());
}

}  // namespace press::sound
