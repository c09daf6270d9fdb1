/*
 * Pins down the text and byte formats of the data layer: JSON, records, digests, Base64 and the
 * ordered map. Several tests compare whole texts, so a change in key order, number format or
 * wording of a fault shows up here. The records Item and Design are shared by the two record tests
 * and rely on their default values.
 */
#include <gtest/gtest.h>

#include "engine/data/Base64.h"
#include "engine/data/Digest.h"
#include "engine/data/Record.h"

namespace engine {
namespace {

TEST(JsonTest, MalformedTextsNameTheirLine) {
  struct Case {
    const char* text;
    int line;
    const char* what;
  };
  const Case cases[] = {
      {"{\n\"a\": 1\n\"b\": 2}", 3, "expected ',' or '}'"},
      {"[1,\n2", 2, "expected ',' or ']'"},
      {"{\"a\" 1}", 1, "expected ':' after \"a\""},
      {"\n\nnope", 3, "unknown word 'nope'"},
      {"[1.2.3]", 1, "not a number: '1.2.3'"},
      {"\"open\n\"", 1, "a text ends with its line; write \\n for a new line"},
      {"{} {}", 1, "expected the end of the text"},
      {"", 1, "the text ends too early"},
      {"\"\\x\"", 1, "unknown escape in a text"},
  };
  for (const Case& c : cases) {
    try {
      Json::Parse(c.text);
      ADD_FAILURE() << c.text;
    } catch (const Json::Fault& fault) {
      EXPECT_EQ(fault.line, c.line) << c.text;
      EXPECT_STREQ(fault.what(), c.what);
    }
  }
  EXPECT_THROW(Json::Parse(std::string(100'000, '[')), Json::Fault);  // no stack to overflow
}

TEST(JsonTest, TextsNumbersAndOrderSurviveWritingAndReading) {
  const char* text =
      R"({"z":"Mia \"ünï\" \u00e9\ud83d\ude00\n","a":[1,-2,9007199254740993,0.1,1e+300,true,null],"m":{}})";
  const Json json = Json::Parse(text);
  EXPECT_EQ(json["z"].AsText(), "Mia \"ünï\" é😀\n");
  const std::string again = json.Write();
  EXPECT_EQ(Json::Parse(again), json);
  EXPECT_EQ(again.find("\"z\""), 1u);
  // This number is 2^53 + 1, which a double cannot hold, so it survives only if whole numbers are
  // kept as such.
  EXPECT_NE(again.find("9007199254740993"), std::string::npos);
  // The float is written in its own shortest form; widened to double first, it would show more
  // digits.
  EXPECT_EQ(Json(0.1f).Write(), "0.1");
}

// With a gap in the values, an index into the names cannot pass for a value.
enum class Slot { Hat = 1, Shoes = 4 };
ENUM_NAMES(Slot, Hat, Shoes)

struct Item {
  std::string Id = "none";
  // The underscore at the end is dropped in the key, which is "price".
  float price_ = 2.5f;
  FIELDS(Item, Id, price_)
};
struct Design : Item {
  Slot slot = Slot::Hat;
  std::vector<Item> parts = {{}};
  OrderedMap<Slot, int> worn;
  std::optional<glm::vec3> place;
  Color tint;
  bool sold = true;
  FIELDS_AFTER(Item, Design, slot, parts, worn, place, tint, sold)
};

TEST(RecordTest, EverythingSurvivesARoundTrip) {
  Design design;
  design.Id = "d1";
  design.slot = Slot::Shoes;
  design.parts = {{"a", 1}, {"b", 0.1f}};
  // Shoes go in before Hat although their value is higher, so the expected text shows that the map
  // keeps the order of insertion. As a key the enum is written by name, as a field by number.
  design.worn[Slot::Shoes] = 2;
  design.worn[Slot::Hat] = 1;
  design.place = {1, 2, 3};
  design.tint = {0.5f, 0.25f, 0, 1};
  const std::string text = ToText(design);
  EXPECT_EQ(
      text,
      R"({"Id":"d1","price":2.5,"slot":4,"parts":[{"Id":"a","price":1},{"Id":"b","price":0.1}],)"
      R"("worn":{"Shoes":2,"Hat":1},"place":{"x":1,"y":2,"z":3},"tint":{"r":0.5,"g":0.25,"b":0,"a":1},"sold":true})");
  const auto back = FromText<Design>(text);
  ASSERT_TRUE(back);
  EXPECT_EQ(ToText(*back), text);
}

TEST(RecordTest, WhatIsAbsentUnknownOrNullKeepsTheDefaultAndFaultsAreToldWithTheirLine) {
  Design design;
  Reading reading;
  reading.unknownKeys = true;
  // The faults do not stop the reading: the tint after the bad price still arrives. A null is no
  // fault, and the absent parts keep their one default item.
  Read(design, Json::Parse(R"({"slot": "Shoes", "sold": null,
    "colour": 1,
    "price": "much",
    "tint": "#FF000080", "place": [1, 2]})"),
       reading);
  EXPECT_EQ(design.slot, Slot::Shoes);
  EXPECT_TRUE(design.sold);
  EXPECT_EQ(design.parts.size(), 1u);
  EXPECT_EQ(design.price_, 2.5f);
  EXPECT_EQ(design.tint.r, 1);
  // The indexing below needs all three, so a wrong count ends the test here.
  ASSERT_EQ(reading.problems.size(), 3u);
  EXPECT_EQ(reading.problems[0].line, 2);
  EXPECT_EQ(reading.problems[0].what, "unknown key \"colour\"");
  EXPECT_EQ(reading.problems[1].what, "expected a number");
  EXPECT_EQ(reading.problems[2].what, "expected 3 numbers");
  EXPECT_FALSE(FromText<Design>("{\"slot\":"));
}

TEST(DigestTest, NamesWhatWasAddedAndHowItWasDivided) {
  EXPECT_EQ(Digest().Add("spool").Text(), Digest().Add("spool").Text());
  // The borders between the pieces count, so "a" and "b" do not give the digest of "ab".
  EXPECT_NE(Digest().Add("a").Add("b").Text(), Digest().Add("ab").Text());
  EXPECT_EQ(Digest().Add("https://there/../mia.png").Text().find_first_not_of("0123456789abcdef"), std::string::npos);
}

TEST(Base64Test, BytesComeBackAndMalformedTextsAreRefused) {
  // The length is given for the second text because it begins with a zero byte, which would
  // otherwise end it.
  for (const std::string& bytes : {std::string(), std::string("a"), std::string("\0\xff", 2), std::string("Zoë")})
    EXPECT_EQ(DecodeBase64(EncodeBase64(bytes)), bytes);
  EXPECT_EQ(EncodeBase64("{\"a\":1}"), "eyJhIjoxfQ==");
  // In turn: a lone character, one padding sign too few, a foreign character, padding in front, a
  // space, and text after the padding.
  for (const char* text : {"a", "eyJhIjoxfQ=", "eyJ!", "=AAA", "AA A", "AA==AAAA"})
    EXPECT_FALSE(DecodeBase64(text)) << text;
}

TEST(OrderedMapTest, OrderStaysThroughErasingAndCopying) {
  OrderedMap<std::string, int> map{{"b", 1}, {"a", 2}, {"c", 3}};
  map.Erase("a");
  // An erased key that comes back goes to the end, while setting "b" below leaves it in its place:
  // b, c, a.
  map["a"] = 4;
  map["b"] = 5;
  const OrderedMap<std::string, int> copy = map;
  // The copy must hold its own entries and find keys by itself once the first map is empty.
  map.Clear();
  std::string order;
  for (const auto& [key, value] : copy) order += key + std::to_string(value);
  EXPECT_EQ(order, "b5c3a4");
  EXPECT_EQ(*copy.Find("c"), 3);
}

}  // namespace
}  // namespace engine
