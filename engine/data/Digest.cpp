#include "engine/data/Digest.h"

#include <openssl/evp.h>

namespace engine {

Digest& Digest::Add(std::string_view bytes) {
  const std::string all = text_ + ':' + std::to_string(bytes.size()) + ':';
  unsigned char hash[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  EVP_MD_CTX* context = EVP_MD_CTX_new();
  EVP_DigestInit_ex(context, EVP_sha256(), nullptr);
  EVP_DigestUpdate(context, all.data(), all.size());
  EVP_DigestUpdate(context, bytes.data(), bytes.size());
  EVP_DigestFinal_ex(context, hash, &size);
  EVP_MD_CTX_free(context);
  text_.clear();
  for (int i = 0; i < 16; ++i) {
    text_ += "0123456789abcdef"[hash[i] >> 4];
    text_ += "0123456789abcdef"[hash[i] & 15];
  }
  return *this;
}

}  // namespace engine
