// All texts against content/texts/keys.md, which says where each shows and how much room there is.
#include <gtest/gtest.h>

#include "engine/device/Files.h"
#include "engine/ui/TextLayout.h"
#include "engine/ui/Unicode.h"
#include "studio/core/ByteReader.h"

namespace studio {
namespace {

struct Room {
  std::string name;
  float width;
  int lines;
  float size;
  engine::FontRole font;
};

class Rooms {
 public:
  Rooms() {
    const std::string page = *engine::ReadFile("content/texts/keys.md");
    GameByteReader reader(page);
    while (const auto line = reader.ReadLine()) Read(Cells(*line));
  }

  // Null for a key that has no row there. The most exact one counts: "txt_name", then "txt_nam*".
  const Room* Of(const std::string& key) {
    auto row = rows_.find(key);
    for (std::string begin = key; row == rows_.end() && !begin.empty(); begin.pop_back()) row = rows_.find(begin + '*');
    if (row == rows_.end()) return nullptr;
    unused_.erase(row->first);
    return &rooms_.at(row->second);
  }
  const std::set<std::string>& Unused() const { return unused_; }

 private:
  static std::vector<std::string> Cells(std::string_view line) {
    std::vector<std::string> cells;
    for (std::size_t begin = 2, end; (end = line.find(" |", begin - 1)) != line.npos; begin = end + 3)
      cells.emplace_back(begin < end ? line.substr(begin, end - begin) : "");
    return cells;
  }

  void Read(const std::vector<std::string>& cells) {
    if (cells.size() == 5 && std::isdigit(cells[1][0]))
      rooms_[cells[0]] = {cells[0], std::stof(cells[1]), std::stoi(cells[2]), std::stof(cells[3]),
                          cells[3].ends_with("serif") ? engine::FontRole::Title : engine::FontRole::Plain};
    if (cells.size() != 4 || !rooms_.contains(cells[2])) return;
    for (const std::string& key : Series(cells[0])) rows_[key] = cells[2], unused_.insert(key);
  }

  // "name01..03" has three.
  static std::vector<std::string> Series(const std::string& name) {
    const std::size_t dots = name.find("..");
    if (dots == name.npos) return {name};
    const std::size_t begin = name.find_last_not_of("0123456789", dots - 1) + 1;
    std::vector<std::string> all;
    for (int i = std::stoi(name.substr(begin)); i <= std::stoi(name.substr(dots + 2)); ++i)
      all.push_back(fmt::format("{}{:0{}}", name.substr(0, begin), i, dots - begin));
    return all;
  }

  std::map<std::string, Room> rooms_;
  std::map<std::string, std::string> rows_;  // a room for each key
  std::set<std::string> unused_;
};

bool Fits(engine::Fonts& fonts, const std::string& text, const Room& room) {
  if (room.name == "name" && engine::DecodeUtf8(text).size() > 11) return false;  // it would move the speaker's tag
  const bool isOneLine = room.lines == 1;
  const engine::TextStyle style{.font = room.font, .size = room.size, .wrap = !isOneLine, .smallest = .8f};
  engine::TextLayout layout;
  layout.Arrange(fonts, text, style, {room.width, room.size * style.lineHeight * static_cast<float>(room.lines)});
  return isOneLine ? layout.Lines().size() == 1 : layout.Share() == 1;  // only single lines may shrink
}

TEST(Texts, FitTheirRoomsInEveryLanguage) {
  const std::string file = *engine::ReadFile("content/texts/GameLocalization.csv");
  GameByteReader reader(file);
  std::vector<std::vector<std::string>> rows;
  while (const auto* row = reader.ReadCSV()) rows.emplace_back(row->buffer.begin(), row->buffer.begin() + row->size);
  ASSERT_GT(rows.size(), 400u);

  Rooms rooms;
  engine::Fonts fonts("build/data/fonts");
  for (std::size_t language = 1; language < rows[0].size(); ++language) {
    fonts.SetLanguage(rows[0][language].substr(std::string_view("language_").size()));
    std::vector<std::string> cities;
    for (const auto& row : rows)
      if (row[0].starts_with("txt_city_")) cities.push_back(row[language]);
    for (const auto& row : std::span(rows).subspan(1)) {
      const Room* room = rooms.Of(row[0]);
      if (!room) {
        ADD_FAILURE() << row[0] << " is missing in keys.md";
        continue;
      }
      for (const std::string& filling :
           row[0].starts_with("txt_show_cityname") ? cities : std::vector<std::string>{"1200"}) {
        std::string text = row[language];
        if (const std::size_t at = text.find("{0}"); at != text.npos) text.replace(at, 3, filling);
        EXPECT_TRUE(Fits(fonts, text, *room)) << row[0] << ' ' << rows[0][language] << ": " << text;
      }
    }
  }
  EXPECT_EQ(rooms.Unused(), std::set<std::string>()) << "these are in keys.md only";
}

}  // namespace
}  // namespace studio
