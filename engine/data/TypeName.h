// The name of a type as the code writes it, without namespaces: for messages, tags and log modules.
#pragma once

#include <string>
#include <typeinfo>

namespace engine {

std::string TypeName(const std::type_info& type);

template <class T>
std::string TypeNameOf(const T& object) {  // of what it is, not of what it is seen as
  return TypeName(typeid(object));
}

}  // namespace engine
