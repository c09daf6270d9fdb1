#include "studio/core/Localization.h"

#include <fmt/format.h>

#include <span>

#include "engine/assets/Assets.h"
#include "engine/device/Log.h"
#include "engine/frame/World.h"
#include "framework/kernel/GameApplication.h"
#include "studio/core/ByteReader.h"

namespace studio {

void PavoLocalization::PostConstruct() {
  const auto table = kernel_->GetWorld().assets->ReadFile("resources/GameLocalization.csv");
  if (!table) return engine::Error("The table of texts is missing");
  GameByteReader reader(*table);
  std::size_t column = 0;
  while (const auto* row = reader.ReadCSV()) {
    const std::span cells(row->buffer.data(), static_cast<std::size_t>(row->size));
    if (column == 0) {  // the first row names the languages
      const auto found = std::ranges::find(cells, preferences_->GetValue("Language", DEFAULT_LANGUAGE));
      column = found == cells.end() ? 1 : static_cast<std::size_t>(found - cells.begin());
    } else if (column < cells.size()) {
      texts_[cells.front()] = cells[column];
    }
  }
}

std::string PavoLocalization::Get(const std::string& key) const {
  for (const std::string& name : {key + " Mobile", key})
    if (const auto text = texts_.find(name); text != texts_.end()) return text->second;
  return key;
}

std::string PavoLocalization::FormatText(const std::string& text, fmt::format_args parameters) {
  try {
    return fmt::vformat(text, parameters);
  } catch (const fmt::format_error& fault) {
    engine::Error("The text \"{}\" cannot be filled: {}", text, fault.what());
    return text;
  }
}

}  // namespace studio
