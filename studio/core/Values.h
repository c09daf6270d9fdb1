// Small values that components hold as settings: a span from one value to another, either an id or a name, and a value
// that tells of its changes. One that may be left out is a std::optional.
#pragma once

#include <functional>
#include <variant>

#include "engine/data/Record.h"

namespace studio {

template <class T>
struct PavoRange {
  T From{}, To{};
  FIELDS(PavoRange, From, To)
};
using PavoIntRange = PavoRange<int>;
using PavoFloatRange = PavoRange<float>;
using PavoVector3Range = PavoRange<glm::vec3>;
using PavoColorRange = PavoRange<engine::Color>;

// Content writes the name of an id, or any other text.
template <class Id>
using PavoAlternativeProperty = std::variant<Id, std::string>;

// Compared is always with the value that was told last, so that many small steps count, too.
template <class T>
class PavoDetectableValue {
 public:
  explicit PavoDetectableValue(T value, float errorRange = 0)
      : value_(value), recorded_(value), m_ErrorRange(std::abs(errorRange)) {}

  std::function<void(const T&)> onValueChanged;

  const T& Value() const { return value_; }
  void SetValue(const T& value) {
    value_ = value;
    if (!IsDifferent()) return;
    recorded_ = value;
    if (onValueChanged) onValueChanged(value);
  }

 private:
  bool IsDifferent() const {
    if constexpr (std::is_same_v<T, float>) {
      return std::abs(value_ - recorded_) > m_ErrorRange;
    } else if constexpr (std::is_same_v<T, glm::vec3>) {
      return glm::any(glm::greaterThan(glm::abs(value_ - recorded_), glm::vec3(m_ErrorRange)));
    } else {
      return value_ != recorded_;
    }
  }

  T value_, recorded_;
  float m_ErrorRange;
};
using PavoDetectableBoolValue = PavoDetectableValue<bool>;
using PavoDetectableIntValue = PavoDetectableValue<int>;
using PavoDetectableFloatValue = PavoDetectableValue<float>;
using PavoDetectableVector3Value = PavoDetectableValue<glm::vec3>;

}  // namespace studio

template <class Id>
  requires std::is_enum_v<Id>
struct engine::TypeOf<std::variant<Id, std::string>> {
  static void Read(std::variant<Id, std::string>& to, const Json& from, Reading& reading) {
    const auto names = NamesOf(Id{});
    if (from.IsText() && std::ranges::find(names, from.AsText(), &EnumName::name) == names.end()) {
      to = from.AsText();
      // Ids come in families such as DIY_StepNext: a text that only begins like one of them is a slip.
      const std::string family = from.AsText().substr(0, from.AsText().find('_') + 1);
      const auto isKin = [&](const EnumName& each) { return each.name.starts_with(family); };
      if (!family.empty() && std::ranges::any_of(names, isKin))
        reading.Report(from, "there is no id \"" + from.AsText() + "\"");
    } else {
      engine::Read(to.template emplace<Id>(), from, reading);
    }
  }
  static Json Write(const std::variant<Id, std::string>& from) {
    return std::visit([](const auto& value) { return ToJson(value); }, from);
  }
};
