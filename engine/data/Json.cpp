#include "engine/data/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {

Json::Json(std::uint64_t value) : Json(static_cast<std::int64_t>(value)) {
  if (integer_ >= 0) return;
  kind_ = Kind::Unsigned;
  number_ = static_cast<double>(value);
}

Json Json::MakeList(std::vector<Json> items) {
  Json list;
  list.kind_ = Kind::List;
  list.items_ = std::move(items);
  return list;
}

Json Json::MakeObject(std::vector<Member> members) {
  Json object;
  object.kind_ = Kind::Object;
  object.members_ = std::move(members);
  return object;
}

std::int64_t Json::AsInteger() const {
  if (kind_ < Kind::Unsigned || kind_ > Kind::Double) return integer_;
  // A cast from outside the range would be undefined.
  return std::abs(number_) < 9.2e18 ? static_cast<std::int64_t>(number_) : 0;
}

const Json* Json::Find(std::string_view key) const {
  for (const Member& member : members_)
    if (member.first == key) return &member.second;
  return nullptr;
}

const Json& Json::operator[](std::string_view key) const {
  static const Json none;
  const Json* found = Find(key);
  return found ? *found : none;
}

void Json::Set(std::string_view key, Json value) {
  if (kind_ != Kind::Object) *this = MakeObject();
  for (Member& member : members_)
    if (member.first == key) {
      member.second = std::move(value);
      return;
    }
  members_.emplace_back(key, std::move(value));
}

void Json::Add(Json item) {
  if (kind_ != Kind::List) *this = MakeList();
  items_.push_back(std::move(item));
}

bool Json::operator==(const Json& other) const {
  if (IsNumber() && other.IsNumber())
    return kind_ == other.kind_ ? integer_ == other.integer_ && number_ == other.number_
                                : AsNumber() == other.AsNumber();
  return kind_ == other.kind_ && integer_ == other.integer_ && text_ == other.text_ && items_ == other.items_ &&
         members_ == other.members_;
}

// ---------------------------------------------------------------- reading

class JsonParser {
 public:
  JsonParser(std::string_view text, Json::Grammar grammar)
      : text_(text), settings_(grammar == Json::Grammar::Settings) {}

  Json Document() {
    if (text_.starts_with("\xEF\xBB\xBF")) at_ = 3;
    Json value = Value(0);
    if (!settings_ && Next() != 0) Fail("expected the end of the text");
    return value;
  }

 private:
  static constexpr int maxDepth = 200;

  [[noreturn]] void Fail(const std::string& what) const { throw Json::Fault(line_, what); }

  // The next character that is not blank; 0 at the end.
  char Next() {
    for (; at_ < text_.size(); ++at_) {
      const char c = text_[at_];
      if (c == '\n')
        ++line_;
      else if (settings_ && c == '/')
        SkipComment();
      else if (c != ' ' && c != '\t' && c != '\r')
        return c;
    }
    return 0;
  }

  // Leaves the place at the last character of the comment.
  void SkipComment() {
    const bool block = text_.substr(at_, 2) == "/*";
    if (!block && text_.substr(at_, 2) != "//") Fail("expected a value");
    const std::size_t end = text_.find(block ? "*/" : "\n", at_ + 2);
    if (block && end == text_.npos) Fail("a comment is not closed");
    const std::size_t last = end == text_.npos ? text_.size() - 1 : block ? end + 1 : end - 1;
    line_ += static_cast<int>(std::ranges::count(text_.substr(at_, last - at_), '\n'));
    at_ = last;
  }

  bool AtText() { return Next() == '"' || (settings_ && Next() == '\''); }

  bool Take(char wanted) {
    if (Next() != wanted) return false;
    ++at_;
    return true;
  }

  Json Value(int depth) {
    if (depth > maxDepth) Fail("nested too deeply");
    const char c = Next();
    const int line = line_;
    Json value = c == '{' ? Object(depth) : c == '[' ? List(depth) : AtText() ? Json(Text()) : Word();
    value.line_ = line;
    return value;
  }

  Json Object(int depth) {
    ++at_;
    std::vector<Json::Member> members;
    if (Take('}')) return Json::MakeObject();
    do {
      if (!AtText()) Fail("expected a name in quotation marks");
      std::string key = Text();
      if (!Take(':')) Fail("expected ':' after \"" + key + "\"");
      members.emplace_back(std::move(key), Value(depth + 1));
    } while (Take(','));
    if (!Take('}')) Fail("expected ',' or '}'");
    return Json::MakeObject(std::move(members));
  }

  Json List(int depth) {
    ++at_;
    std::vector<Json> items;
    if (Take(']')) return Json::MakeList();
    do items.push_back(Value(depth + 1));
    while (Take(','));
    if (!Take(']')) Fail("expected ',' or ']'");
    return Json::MakeList(std::move(items));
  }

  Json Word() {
    const std::size_t start = at_;
    while (at_ < text_.size() && (std::isalnum(static_cast<unsigned char>(text_[at_])) || text_[at_] == '-' ||
                                  text_[at_] == '+' || text_[at_] == '.'))
      ++at_;
    const std::string_view word = text_.substr(start, at_ - start);
    if (word == "true") return true;
    if (word == "false") return false;
    if (word == "null") return nullptr;
    if (word.empty()) Fail(at_ < text_.size() ? "expected a value" : "the text ends too early");
    if (word.front() != '-' && !std::isdigit(static_cast<unsigned char>(word.front())))
      Fail("unknown word '" + std::string(word) + "'");

    const char* end = word.data() + word.size();
    std::int64_t integer = 0;
    if (const auto read = std::from_chars(word.data(), end, integer); read.ec == std::errc() && read.ptr == end)
      return integer;
    std::uint64_t wide = 0;
    if (const auto read = std::from_chars(word.data(), end, wide); read.ec == std::errc() && read.ptr == end)
      return wide;
    double number = 0;
    if (const auto read = std::from_chars(word.data(), end, number); read.ec != std::errc() || read.ptr != end)
      Fail("not a number: '" + std::string(word) + "'");
    Json value(number);
    if (word.find_first_of(".eE") == word.npos) value.text_ = word;  // a whole number too long for any kind
    return value;
  }

  std::string Text() {
    std::string out;
    const char quote = text_[at_];
    for (++at_; at_ < text_.size(); ++at_) {
      const char c = text_[at_];
      if (c == quote) {
        ++at_;
        return out;
      }
      if (c == '\n' && !settings_) Fail("a text ends with its line; write \\n for a new line");
      if (c == '\n') ++line_;
      if (c == '\\')
        Escape(out);
      else
        out += c;
    }
    Fail("a text is not closed");
  }

  void Escape(std::string& out) {
    constexpr std::string_view letters = "\"\\/bfnrt", meanings = "\"\\/\b\f\n\r\t";
    const char c = ++at_ < text_.size() ? text_[at_] : '\0';
    if (const auto found = letters.find(c); c != 0 && found != std::string_view::npos) {
      out += meanings[found];
    } else if (settings_ && c == '\'') {
      out += c;
    } else if (c == 'u') {
      std::uint32_t code = Hex();
      const bool leads = code >= 0xD800 && code < 0xDC00;
      if (leads && text_.substr(at_ + 1, 2) == "\\u") {
        at_ += 2;
        const std::uint32_t second = Hex();
        code = second >= 0xDC00 && second < 0xE000 ? 0x10000 + ((code - 0xD800) << 10) + (second - 0xDC00) : 0xFFFD;
      } else if (code >= 0xD800 && code < 0xE000) {
        code = 0xFFFD;  // half a character
      }
      AppendUtf8(out, code);
    } else {
      Fail("unknown escape in a text");
    }
  }

  std::uint32_t Hex() {
    std::uint32_t code = 0;
    const std::string_view digits = text_.substr(std::min(at_ + 1, text_.size()), 4);
    const auto read = std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
    if (digits.size() != 4 || read.ptr != digits.data() + 4) Fail("\\u wants four hexadecimal digits");
    at_ += 4;
    return code;
  }

  static void AppendUtf8(std::string& out, std::uint32_t code) {
    const auto tail = [&](int shift) { out += static_cast<char>(0x80 | (code >> shift & 0x3F)); };
    if (code < 0x80) {
      out += static_cast<char>(code);
    } else if (code < 0x800) {
      out += static_cast<char>(0xC0 | code >> 6), tail(0);
    } else if (code < 0x10000) {
      out += static_cast<char>(0xE0 | code >> 12), tail(6), tail(0);
    } else {
      out += static_cast<char>(0xF0 | code >> 18), tail(12), tail(6), tail(0);
    }
  }

  std::string_view text_;
  bool settings_;
  std::size_t at_ = 0;
  int line_ = 1;
};

Json Json::Parse(std::string_view text, Grammar grammar) {
  return JsonParser(text, grammar).Document();
}

// ---------------------------------------------------------------- writing

namespace {

template <class T>
void AppendNumber(std::string& out, T value) {
  char digits[40];
  const auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
  out.append(digits, end);
}

void AppendFraction(std::string& out, double value, bool single) {
  if (!std::isfinite(value)) {
    out += "null";  // JSON has no word for it, and a reader keeps its default
  } else if (single) {
    AppendNumber(out, static_cast<float>(value));
  } else {
    AppendNumber(out, value);
  }
}

}  // namespace

void AppendQuoted(std::string& out, std::string_view text) {
  constexpr std::string_view special = "\"\\\b\f\n\r\t", letters = "\"\\bfnrt";
  out += '"';
  for (const char c : text) {
    if (const auto found = special.find(c); found != std::string_view::npos) {
      out += '\\';
      out += letters[found];
    } else if (static_cast<unsigned char>(c) < 0x20) {
      out += "\\u00";
      out += "0123456789abcdef"[c >> 4];
      out += "0123456789abcdef"[c & 15];
    } else {
      out += c;
    }
  }
  out += '"';
}

void Json::WriteTo(std::string& out, Layout layout, int depth) const {
  const auto open = [&](char bracket) { out += bracket; };
  const auto next = [&](bool first) {
    if (!first) out += ',';
    if (layout == Layout::Indented) out.append("\n").append(static_cast<std::size_t>(depth + 1) * 2, ' ');
  };
  const auto close = [&](char bracket, bool empty) {
    if (layout == Layout::Indented && !empty) out.append("\n").append(static_cast<std::size_t>(depth) * 2, ' ');
    out += bracket;
  };
  switch (kind_) {
    case Kind::Null:
      out += "null";
      break;
    case Kind::Bool:
      out += integer_ ? "true" : "false";
      break;
    case Kind::Integer:
      AppendNumber(out, integer_);
      break;
    case Kind::Unsigned:
      AppendNumber(out, AsUnsigned());
      break;
    case Kind::Single:
      AppendFraction(out, number_, true);
      break;
    case Kind::Double:
      text_.empty() ? AppendFraction(out, number_, false) : void(out += text_);
      break;
    case Kind::Text:
      AppendQuoted(out, text_);
      break;
    case Kind::List:
      open('[');
      for (const Json& item : items_) {
        next(&item == items_.data());
        item.WriteTo(out, layout, depth + 1);
      }
      close(']', items_.empty());
      break;
    case Kind::Object:
      open('{');
      for (const Member& member : members_) {
        next(&member == members_.data());
        AppendQuoted(out, member.first);
        out += layout == Layout::Indented ? ": " : ":";
        member.second.WriteTo(out, layout, depth + 1);
      }
      close('}', members_.empty());
      break;
  }
}

std::string Json::Write(Layout layout) const {
  std::string out;
  WriteTo(out, layout, 0);
  return out;
}

}  // namespace engine
