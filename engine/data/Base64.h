// Bytes as plain letters, as servers send them inside texts.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

std::string EncodeBase64(std::string_view bytes);
std::optional<std::string> DecodeBase64(std::string_view text);  // nothing when it is malformed

}  // namespace engine
