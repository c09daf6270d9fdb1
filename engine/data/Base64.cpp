#include "engine/data/Base64.h"

#include <openssl/evp.h>

#include <algorithm>

namespace engine {
namespace {

unsigned char* Bytes(std::string& text) {
  return reinterpret_cast<unsigned char*>(text.data());
}
const unsigned char* Bytes(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

}  // namespace

std::string EncodeBase64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4, '\0');
  EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size()));
  return text;
}

std::optional<std::string> DecodeBase64(std::string_view text) {
  const std::size_t filling = text.size() - std::min(text.find('='), text.size());
  const bool isPlain = text.find_first_of(" \t\r\n") == std::string_view::npos;
  if (text.size() % 4 != 0 || filling > 2 || !isPlain) return std::nullopt;
  std::string bytes(text.size() / 4 * 3, '\0');
  if (EVP_DecodeBlock(Bytes(bytes), Bytes(text), static_cast<int>(text.size())) < 0) return std::nullopt;
  bytes.resize(bytes.size() - filling);
  return bytes;
}

}  // namespace engine
