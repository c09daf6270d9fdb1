#include "framework/data/DataElement.h"

#include <fmt/format.h>

#include <cmath>
#include <ostream>

#include "framework/data/Parse.h"

namespace framework {

using engine::Json;

struct DataElement::Node {
  DataType type = DataType::Null;
  Json value;       // of a primitive
  Special special;  // what that stands for
  Pairs members;
  std::vector<DataElement> elements;
  std::string text;
  bool isSynced = false;  // whether the text is that of the node as it is
};

namespace {

DataType TypeOfPrimitive(const Json& value) {
  if (value.IsNull()) return DataType::Null;
  return value.IsText() ? DataType::String : value.IsBool() ? DataType::Boolean : DataType::Number;
}

Json Written(std::monostate) {
  return {};
}
Json Written(engine::DateTime time) {
  return engine::ToIso(time);
}
Json Written(const engine::IsoTime& time) {
  return engine::ToIso(time.time, time.zone);
}
Json Written(engine::Ticks span) {  // -1.02:03:04.5000000 is more than a day ago
  using std::chrono::days;
  const auto whole = std::chrono::floor<days>(std::chrono::abs(span));
  const std::chrono::hh_mm_ss rest(std::chrono::abs(span) - whole);
  std::string text = span < engine::Ticks(0) ? "-" : "";
  if (whole > days(0)) text += fmt::format("{}.", whole.count());
  text += fmt::format("{:02}:{:02}:{:02}", rest.hours().count(), rest.minutes().count(), rest.seconds().count());
  return rest.subseconds().count() ? text + fmt::format(".{:07}", rest.subseconds().count()) : text;
}
Json Written(const Decimal& number) {
  return Json::Parse(number.text);
}
template <class T>
Json Written(const T& value) {
  return value.text;
}

}  // namespace

DataElement DataElement::FromJson(const Json& json) {
  if (json.IsNull()) return {};
  if (json.IsObject()) {
    DataObject object;
    for (const auto& [key, value] : json.Members()) object.Set(key, FromJson(value));
    return object;
  }
  if (!json.IsList()) return DataPrimitve(json);
  DataArray array;
  for (const Json& item : json.Items()) array.Add(FromJson(item));
  return array;
}

DataElement DataElement::FromSpecial(Special value) {
  DataPrimitve primitive(std::visit([](const auto& held) { return Written(held); }, value));
  primitive.node_->special = std::move(value);
  return primitive;
}

const DataElement::Special& DataElement::Held() const {
  return node_->special;
}

DataElement DataElement::Parse(std::string_view text) {
  const Json json = Json::Parse(text, Json::Grammar::Settings);
  if (json.IsNull()) throw Json::Fault(json.Line(), "expected a value other than null");
  DataElement root = FromJson(json);
  root.node_->text = text;
  root.node_->isSynced = true;
  return root;
}

const DataElement& DataElement::Null() {
  static const DataElement null(std::make_shared<Node>());
  return null;
}

DataType DataElement::Type() const {
  return node_ ? node_->type : DataType::Null;
}

int DataElement::Count() const {
  return node_ ? static_cast<int>(node_->members.Size() + node_->elements.size()) : 0;
}

const DataElement& DataElement::operator[](std::string_view key) const {
  const DataElement* found = GetDataPairs().Find(std::string(key));
  return found ? *found : Null();
}

const DataElement& DataElement::operator[](int index) const {
  if (Type() != DataType::Array) return Null();
  if (index < 0 || index >= Count()) throw Fault(fmt::format("There is no element {} among {}", index, Count()));
  return node_->elements[static_cast<std::size_t>(index)];
}

bool DataElement::ContainsKey(std::string_view key) const {
  return GetDataPairs().Has(std::string(key));
}

const DataElement::Pairs& DataElement::GetDataPairs() const {
  return (node_ ? node_ : Null().node_)->members;
}

const std::vector<DataElement>& DataElement::Elements() const {
  return (node_ ? node_ : Null().node_)->elements;
}

void DataElement::Expect(DataType type) const {
  if (Type() != type) FailCast(engine::NameOf(type));
}

DataElement::Node& DataElement::Change() const {
  node_->isSynced = false;
  return *node_;
}

void DataElement::Set(std::string_view key, DataElement element) const {
  if (Type() == DataType::Object) Change().members[std::string(key)] = std::move(element);
}

void DataElement::Set(int index, DataElement element) const {
  if (Type() != DataType::Array) return;
  (*this)[index];  // the place must exist
  Change().elements[static_cast<std::size_t>(index)] = std::move(element);
}

void DataElement::Merge(const DataElement& other) const {
  if (Type() != DataType::Object || other.Type() != DataType::Object) return;
  Pairs& members = Change().members;
  for (const auto& [key, element] : other.GetDataPairs())
    if (!members.Has(key)) members[key] = element;
}

// ---------------------------------------------------------------- conversions

void DataElement::FailCast(std::string_view wanted) const {
  throw Fault(fmt::format("Expected {}, found {} {}", wanted, engine::NameOf(Type()), ToString()));
}

bool DataElement::ToBool() const {
  if (HasNoValue()) return false;
  if (Type() == DataType::Number) return node_->value.AsNumber() != 0;
  if (Type() == DataType::Boolean) return node_->value.AsBool();
  if (const auto value = ParseBool(node_->value.AsText())) return *value;
  FailCast("true or false");
}

char DataElement::ToCharacter() const {
  if (Type() == DataType::String && node_->value.AsText().size() == 1) return node_->value.AsText().front();
  if (HasNoValue() || Type() == DataType::Number) return static_cast<char>(ToNumber<std::uint8_t>());
  FailCast("a character");
}

Json DataElement::Number() const {
  if (Type() == DataType::Boolean) return node_->value.AsBool() ? 1 : 0;
  if (Type() == DataType::Number) return node_->value;
  try {
    if (const Json parsed = Json::Parse(node_->value.AsText()); parsed.IsNumber()) return parsed;
  } catch (const Json::Fault&) {
  }
  FailCast("a number");
}

Json DataElement::WholeNumber() const {
  const Json number = Number();
  if (number.IsInteger() || number.IsUnsigned()) return number;
  if (!(std::abs(number.AsNumber()) < 9.2e18)) FailCast("a number in range");
  return number.AsInteger();
}

// ---------------------------------------------------------------- writing

std::string DataElement::EscapeString(std::string_view text) {
  std::string escaped;
  escaped.reserve(text.size());
  for (const char c : text) {
    if (c == '"' || c == '\\') escaped += '\\';
    escaped += c;
  }
  return escaped;
}

void DataElement::Write(std::string& out) const {
  auto separate = [&, first = true]() mutable { out += std::exchange(first, false) ? "" : ", "; };
  switch (Type()) {
    case DataType::Object:
      out += '{';
      for (const auto& [key, element] : node_->members) {
        separate();
        out.append("\"").append(EscapeString(key)).append("\": ");
        element ? element.Write(out) : void(out += "null");
      }
      out += '}';
      break;
    case DataType::Array:
      out += '[';
      for (const DataElement& element : node_->elements) {
        separate();
        element ? element.Write(out) : void(out += "null");
      }
      out += ']';
      break;
    case DataType::String:
      out.append("\"").append(EscapeString(node_->value.AsText())).append("\"");
      break;
    case DataType::Number:
      if (std::isfinite(node_->value.AsNumber())) {
        out += ToString();
      } else {
        out.append("\"").append(ToString()).append("\"");
      }
      break;
    case DataType::Boolean:
      out += node_->value.Write();
      break;
    case DataType::Null:
      throw Fault("What has no value cannot be written");
  }
}

std::string DataElement::ToString() const {
  switch (Type()) {
    case DataType::Null:
      return "";
    case DataType::String:
      return node_->value.AsText();
    case DataType::Boolean:
      return node_->value.AsBool() ? "True" : "False";
    case DataType::Number:
      if (const double number = node_->value.AsNumber(); !std::isfinite(number))
        return std::isnan(number) ? "NaN" : number > 0 ? "Infinity" : "-Infinity";
      if (const auto* decimal = std::get_if<Decimal>(&node_->special)) return decimal->text;
      return node_->value.Write();
    case DataType::Object:
    case DataType::Array:
      break;
  }
  if (!node_->isSynced) {
    std::string text;
    Write(text);
    node_->text = std::move(text);
    node_->isSynced = true;
  }
  return node_->text;
}

void DataElement::Save(std::ostream& to) const {
  std::string text;
  Write(text);
  to << text;
}

// ---------------------------------------------------------------- the kinds

DataObject::DataObject(std::initializer_list<std::pair<std::string, DataElement>> pairs)
    : DataElement(std::make_shared<Node>(Node{.type = DataType::Object})) {
  for (const auto& [key, element] : pairs) Add(key, element);
}

DataObject::DataObject(const DataElement& object) : DataElement(object) {
  Expect(DataType::Object);
}

void DataObject::Add(std::string_view key, DataElement element) {
  if (ContainsKey(key)) throw Fault(fmt::format("The key \"{}\" is there already", key));
  Set(key, std::move(element));
}

bool DataObject::Remove(std::string_view key) {
  return Change().members.Erase(std::string(key));
}

void DataObject::Clear() {
  Change().members.Clear();
}

DataArray::DataArray(std::initializer_list<DataElement> elements)
    : DataElement(std::make_shared<Node>(Node{.type = DataType::Array})) {
  for (const DataElement& element : elements) Add(element);
}

DataArray::DataArray(const DataElement& array) : DataElement(array) {
  Expect(DataType::Array);
}

void DataArray::Add(DataElement element) {
  if (element) Change().elements.push_back(std::move(element));
}

void DataArray::Insert(int index, DataElement element) {
  if (index < 0 || index > Count()) throw Fault(fmt::format("There is no place {} among {}", index, Count()));
  auto& elements = Change().elements;
  elements.insert(elements.begin() + index, std::move(element));
}

void DataArray::RemoveAt(int index) {
  (*this)[index];
  auto& elements = Change().elements;
  elements.erase(elements.begin() + index);
}

void DataArray::Clear() {
  Change().elements.clear();
}

DataPrimitve::DataPrimitve(Json value) : DataElement(std::make_shared<Node>()) {
  node_->type = TypeOfPrimitive(value);
  node_->value = std::move(value);
}

const Json& DataPrimitve::Value() const {
  return node_->value;
}

}  // namespace framework
