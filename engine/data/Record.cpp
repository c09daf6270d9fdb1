#include "engine/data/Record.h"

#include <algorithm>
#include <charconv>

namespace engine {

void ReadFields(void* record, std::span<const Field> fields, const Json& from, Reading& reading) {
  if (!ExpectObject(from, reading)) return;
  std::size_t next = 0;  // files mostly keep the order of the fields: look at the next one first
  for (const Json::Member& member : from.Members()) {
    std::size_t tried = 0;
    while (tried < fields.size() && fields[next % fields.size()].name != member.first) ++next, ++tried;
    if (tried == fields.size()) {
      if (reading.unknownKeys) reading.Report(member.second, "unknown key \"" + member.first + "\"");
      continue;
    }
    const Field& field = fields[next++ % fields.size()];
    if (!member.second.IsNull()) field.type->read(static_cast<char*>(record) + field.offset, member.second, reading);
  }
}

Json WriteFields(const void* record, std::span<const Field> fields) {
  std::vector<Json::Member> members;
  members.reserve(fields.size());
  for (const Field& field : fields)
    members.emplace_back(field.name, field.type->write(static_cast<const char*>(record) + field.offset));
  return Json::MakeObject(std::move(members));
}

void RedirectFields(void* record, std::span<const Field> fields, const CopyMap& copies) {
  for (const Field& field : fields)
    if (field.type->redirect) field.type->redirect(static_cast<char*>(record) + field.offset, copies);
}

std::optional<std::int64_t> EnumValue(std::span<const EnumName> names, std::string_view text) {
  for (const EnumName& name : names)
    if (name.name == text) return name.value;
  std::int64_t value = 0;
  const char* end = text.data() + text.size();
  const auto read = std::from_chars(text.data(), end, value);
  return !text.empty() && read.ec == std::errc() && read.ptr == end ? std::optional(value) : std::nullopt;
}

std::string EnumText(std::span<const EnumName> names, std::int64_t value) {
  for (const EnumName& name : names)
    if (name.value == value) return std::string(name.name);
  return std::to_string(value);
}

void TypeOf<bool>::Read(bool& to, const Json& from, Reading& reading) {
  if (from.IsBool()) {
    to = from.AsBool();
  } else {
    reading.Report(from, "expected true or false");
  }
}

void TypeOf<std::string>::Read(std::string& to, const Json& from, Reading& reading) {
  if (from.IsText()) {
    to = from.AsText();
  } else {
    reading.Report(from, "expected a text");
  }
}

void TypeOf<Color>::Read(Color& to, const Json& from, Reading& reading) {
  if (!from.IsText()) {
    ReadParts(&to.r, "r g b a", from, reading);
  } else if (!ReadColor(from.AsText(), to)) {
    reading.Report(from, "expected a colour like \"#RRGGBB\"");
  }
}
Json TypeOf<Color>::Write(const Color& from) {
  return WriteParts(&from.r, "r g b a");
}

bool ReadInteger(std::int64_t& to, const Json& from, std::int64_t least, std::int64_t most, Reading& reading) {
  const std::int64_t value = from.AsInteger();
  const bool whole = from.IsInteger() || (from.IsNumber() && static_cast<double>(value) == from.AsNumber());
  if (!whole || value < least || value > most) {
    reading.Report(from, "expected a whole number from " + std::to_string(least) + " to " + std::to_string(most));
    return false;
  }
  to = value;
  return true;
}

bool ReadNumber(double& to, const Json& from, Reading& reading) {
  if (!from.IsNumber()) {
    reading.Report(from, "expected a number");
    return false;
  }
  to = from.AsNumber();
  return true;
}

void ReadParts(float* parts, std::string_view names, const Json& from, Reading& reading) {
  const std::size_t count = static_cast<std::size_t>(std::ranges::count(names, ' ')) + 1;
  if (from.IsList() && from.Items().size() != count) {
    reading.Report(from, "expected " + std::to_string(count) + " numbers");
  } else if (from.IsList() || ExpectObject(from, reading)) {
    for (std::size_t i = 0; i < count; ++i) {
      const Json& part = from.IsList() ? from.Items()[i] : from[names.substr(0, names.find(' '))];
      names.remove_prefix(std::min(names.size(), names.find(' ') + 1));
      double value = 0;
      if (!part.IsNull() && ReadNumber(value, part, reading)) parts[i] = static_cast<float>(value);
    }
  }
}

Json WriteParts(const float* parts, std::string_view names) {
  Json all = Json::MakeObject();
  for (;; names.remove_prefix(names.find(' ') + 1)) {
    all.Set(names.substr(0, names.find(' ')), *parts++);
    if (names.find(' ') == names.npos) return all;
  }
}

void TypeOf<glm::quat>::Read(glm::quat& to, const Json& from, Reading& reading) {
  float parts[] = {to.x, to.y, to.z, to.w};
  ReadParts(parts, "x y z w", from, reading);
  to = glm::quat(parts[3], parts[0], parts[1], parts[2]);
}
Json TypeOf<glm::quat>::Write(const glm::quat& from) {
  const float parts[] = {from.x, from.y, from.z, from.w};
  return WriteParts(parts, "x y z w");
}

bool ExpectList(const Json& from, Reading& reading) {
  if (!from.IsList()) reading.Report(from, "expected a list [...]");
  return from.IsList();
}

bool ExpectObject(const Json& from, Reading& reading) {
  if (!from.IsObject()) reading.Report(from, "expected an object {...}");
  return from.IsObject();
}

}  // namespace engine
