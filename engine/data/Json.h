// A JSON value as a tree: what all files, settings and saves are read into and written from. Objects keep the order
// of their members, and every value that was parsed knows its line, so that messages can name it.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

class Json {
 public:
  enum class Kind : std::uint8_t { Null, Bool, Integer, Unsigned, Single, Double, Text, List, Object };
  enum class Layout { Compact, Indented };
  // Settings may hold comments, texts in single quotes and anything at all behind their value.
  enum class Grammar { Strict, Settings };
  using Member = std::pair<std::string, Json>;

  // Malformed text, with the line where reading stopped.
  struct Fault : std::runtime_error {
    Fault(int line, const std::string& what) : std::runtime_error(what), line(line) {}
    int line;
  };

  Json() = default;
  Json(std::nullptr_t) {}
  Json(bool value) : kind_(Kind::Bool), integer_(value) {}
  Json(int value) : kind_(Kind::Integer), integer_(value) {}
  Json(std::int64_t value) : kind_(Kind::Integer), integer_(value) {}
  Json(std::uint64_t value);
  Json(float value) : kind_(Kind::Single), number_(value) {}  // written with as few digits as a float needs
  Json(double value) : kind_(Kind::Double), number_(value) {}
  Json(std::string value) : kind_(Kind::Text), text_(std::move(value)) {}
  Json(std::string_view value) : Json(std::string(value)) {}
  Json(const char* value) : Json(std::string(value)) {}
  static Json MakeList(std::vector<Json> items = {});
  static Json MakeObject(std::vector<Member> members = {});

  static Json Parse(std::string_view text, Grammar grammar = Grammar::Strict);  // throws Fault

  Kind kind() const { return kind_; }
  bool IsNull() const { return kind_ == Kind::Null; }
  bool IsBool() const { return kind_ == Kind::Bool; }
  bool IsInteger() const { return kind_ == Kind::Integer; }
  bool IsUnsigned() const { return kind_ == Kind::Unsigned; }  // a whole number that only 64 bits without a sign hold
  bool IsNumber() const { return kind_ >= Kind::Integer && kind_ <= Kind::Double; }
  bool IsText() const { return kind_ == Kind::Text; }
  bool IsList() const { return kind_ == Kind::List; }
  bool IsObject() const { return kind_ == Kind::Object; }
  int Line() const { return line_; }  // 0 when the value was not parsed

  // Each answers the neutral value when the kind is another.
  bool AsBool() const { return kind_ == Kind::Bool && integer_ != 0; }
  std::int64_t AsInteger() const;
  std::uint64_t AsUnsigned() const { return IsUnsigned() ? static_cast<std::uint64_t>(integer_) : 0; }
  double AsNumber() const { return kind_ == Kind::Integer ? static_cast<double>(integer_) : number_; }
  const std::string& AsText() const { return text_; }
  const std::vector<Json>& Items() const { return items_; }
  const std::vector<Member>& Members() const { return members_; }

  const Json* Find(std::string_view key) const;
  const Json& operator[](std::string_view key) const;  // a shared null when absent
  void Set(std::string_view key, Json value);          // replaces in place, else appends
  void Add(Json item);

  std::string Write(Layout layout = Layout::Compact) const;
  bool operator==(const Json& other) const;

 private:
  friend class JsonParser;
  void WriteTo(std::string& out, Layout layout, int depth) const;

  Kind kind_ = Kind::Null;
  int line_ = 0;
  std::int64_t integer_ = 0;
  double number_ = 0;
  std::string text_;
  std::vector<Json> items_;
  std::vector<Member> members_;
};

void AppendQuoted(std::string& out, std::string_view text);

}  // namespace engine
