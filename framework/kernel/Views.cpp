#include "framework/kernel/Views.h"

#include "engine/data/TypeName.h"

namespace framework {

std::string Tagged::Tag() const {
  return engine::TypeNameOf(*this);
}

}  // namespace framework
