#include "framework/online/live/Realtime.h"

namespace framework {
namespace {

constexpr int size = 4;  // of a number, its lowest byte first

}  // namespace

void MessageWriter::Write(std::int32_t number) {
  for (int i = 0; i < size; ++i) bytes += static_cast<char>(static_cast<std::uint32_t>(number) >> (8 * i));
}

void MessageReader::Read(std::int32_t& number) {
  isTooShort_ = isTooShort_ || left_.size() < size;
  if (isTooShort_) return;
  std::uint32_t read = 0;
  for (int i = 0; i < size; ++i) read |= static_cast<std::uint32_t>(static_cast<unsigned char>(left_[i])) << (8 * i);
  number = static_cast<std::int32_t>(read);
  left_.remove_prefix(size);
}

std::string BaseDto::Serialize() const {
  MessageWriter writer;
  DoSerialize(writer);
  return writer.bytes;
}

bool BaseDto::Desserialize(std::string_view data) {
  MessageReader reader(data);
  DoDesserialize(reader);
  return !reader.IsTooShort();
}

}  // namespace framework
