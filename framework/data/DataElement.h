// Settings as a tree of shared nodes. A DataElement is a handle: copies of it mean the same node, and a change through
// one is seen by all.
//
//   DataElement config = DataElement::Parse(text);
//   if (config.ContainsKey("server")) Connect(config["server"]["ip"].As<std::string>());
//
// What is absent comes in two forms. A key that is not there reads as the shared null element; a JSON null reads as no
// element at all, and that converts to the neutral value of any type.
#pragma once

#include <concepts>
#include <iosfwd>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/data/Json.h"
#include "engine/data/OrderedMap.h"
#include "engine/data/Record.h"
#include "engine/device/Clock.h"

namespace framework {

enum class DataType { String, Number, Object, Array, Boolean, Null };
ENUM_NAMES(DataType, String, Number, Object, Array, Boolean, Null)

// Values that JSON has no form of its own for: there they are texts, and a Decimal is a number that keeps its zeros. Of
// the two kinds of dates the second knows its zone.
struct Guid {
  std::string text = "00000000-0000-0000-0000-000000000000";
  bool operator==(const Guid&) const = default;
};
struct Uri {
  std::string text = "http://0.0.0.0/";
  bool operator==(const Uri&) const = default;
};
struct Decimal {
  std::string text = "0";
  bool operator==(const Decimal&) const = default;
};
template <class T, class... Kinds>
concept OneOf = (std::same_as<T, Kinds> || ...);
template <class T>
concept SpecialValue = OneOf<T, engine::DateTime, engine::IsoTime, engine::Ticks, Guid, Uri, Decimal>;

class DataElement {
 public:
  using Pairs = engine::OrderedMap<std::string, DataElement>;

  // A value that is not what was asked for, or a place that does not exist.
  struct Fault : std::runtime_error {
    using runtime_error::runtime_error;
  };

  DataElement() = default;  // no element
  // Reads the first value of the text and ignores what follows. Throws engine::Json::Fault.
  static DataElement Parse(std::string_view text);
  static const DataElement& Null();
  // Lists and maps become arrays and objects, all else a primitive.
  template <class T>
  static DataElement ToDataElement(const T& value) {
    if constexpr (SpecialValue<T>) {
      return FromSpecial(value);
    } else {
      return FromJson(ToValue(value));
    }
  }
  static DataElement FromJson(const engine::Json& json);

  explicit operator bool() const { return node_ != nullptr; }
  bool IsNull() const { return node_ == Null().node_; }
  bool operator==(const DataElement& other) const { return node_ == other.node_; }  // the same node
  DataType Type() const;
  int Count() const;  // members or elements

  const DataElement& operator[](std::string_view key) const;  // the null element when absent
  const DataElement& operator[](int index) const;
  bool ContainsKey(std::string_view key) const;
  const Pairs& GetDataPairs() const;
  const std::vector<DataElement>& Elements() const;
  // Without effect on nodes of another type.
  void Set(std::string_view key, DataElement element) const;
  void Set(int index, DataElement element) const;
  // Takes over the members that are missing here; those that exist stay as they are, objects too.
  void Merge(const DataElement& other) const;

  // Texts are parsed, numbers must fit; dates, spans of time, GUIDs and URIs must be held as such. Throws a Fault,
  // except that an int is 0 for all that is no primitive.
  template <class T>
  T As() const {
    if constexpr (std::same_as<T, std::string>) {
      return ToString();
    } else if constexpr (std::same_as<T, bool>) {
      return ToBool();
    } else if constexpr (std::same_as<T, char>) {
      return ToCharacter();
    } else if constexpr (SpecialValue<T>) {
      return ToSpecial<T>();
    } else {
      return ToNumber<T>();
    }
  }

  // Plain text of a primitive ("True", 12, a text without quotes), JSON of the others. The JSON is kept until the node
  // itself changes: a change within a child does not show in a text that was asked for before.
  std::string ToString() const;
  void Save(std::ostream& to) const;
  static std::string EscapeString(std::string_view text);  // only quotation marks and backslashes

 protected:
  struct Node;
  using Special = std::variant<std::monostate, engine::DateTime, engine::IsoTime, engine::Ticks, Guid, Uri, Decimal>;
  static DataElement FromSpecial(Special value);
  explicit DataElement(std::shared_ptr<Node> node) : node_(std::move(node)) {}
  void Expect(DataType type) const;
  Node& Change() const;  // its text is no longer that of the node

  // A character is a text, and numbers without a sign keep their whole range.
  template <class T>
  static engine::Json ToValue(const T& value) {
    if constexpr (std::same_as<T, char>) {
      return std::string(1, value);
    } else if constexpr (std::unsigned_integral<T> && !std::same_as<T, bool>) {
      return std::uint64_t{value};
    } else {
      return engine::ToJson(value);
    }
  }

  std::shared_ptr<Node> node_;

 private:
  bool HasNoValue() const { return !node_ || (Type() == DataType::Null && !IsNull()); }
  const Special& Held() const;
  bool ToBool() const;
  char ToCharacter() const;
  engine::Json Number() const;
  engine::Json WholeNumber() const;  // without its fraction
  [[noreturn]] void FailCast(std::string_view wanted) const;
  void Write(std::string& out) const;

  template <class T>
  T ToSpecial() const {
    if (HasNoValue()) return T();
    if (const T* held = std::get_if<T>(&Held())) return *held;
    if constexpr (std::same_as<T, Decimal>) return {Number().Write()};
    FailCast("a value of that kind");
  }

  template <class T>
  T ToNumber() const {
    if (HasNoValue()) return 0;
    if (std::same_as<T, int> && (IsNull() || Type() == DataType::Object || Type() == DataType::Array)) return 0;
    if constexpr (std::floating_point<T>) {
      return static_cast<T>(Number().AsNumber());
    } else {
      const engine::Json whole = WholeNumber();
      if (whole.IsInteger() && std::in_range<T>(whole.AsInteger())) return static_cast<T>(whole.AsInteger());
      if (whole.IsUnsigned() && std::in_range<T>(whole.AsUnsigned())) return static_cast<T>(whole.AsUnsigned());
      FailCast("a number in range");
    }
  }
};

class DataObject : public DataElement {
 public:
  DataObject(std::initializer_list<std::pair<std::string, DataElement>> pairs = {});
  explicit DataObject(const DataElement& object);  // the same node, which must be an object

  void Add(std::string_view key, DataElement element);  // throws when the key is there
  bool Remove(std::string_view key);
  void Clear();
};

class DataArray : public DataElement {
 public:
  DataArray(std::initializer_list<DataElement> elements = {});
  explicit DataArray(const DataElement& array);

  void Add(DataElement element);  // no element is ignored
  void Insert(int index, DataElement element);
  void RemoveAt(int index);
  void Clear();
};

class DataPrimitve : public DataElement {
 public:
  DataPrimitve(engine::Json value);
  template <class T>
    requires std::is_arithmetic_v<T>
  DataPrimitve(T value) : DataPrimitve(ToValue(value)) {}
  template <SpecialValue T>
  DataPrimitve(T value) : DataElement(FromSpecial(std::move(value))) {}
  const engine::Json& Value() const;
};

}  // namespace framework
