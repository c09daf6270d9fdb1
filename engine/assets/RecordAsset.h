// Settings and other records that are assets: resources/<path>.json is read into one shared object.
#pragma once

#include <string>

#include "engine/assets/Assets.h"

namespace engine {

// The file with every fault told as "file:line: what"; null when there is none or it is malformed.
std::optional<Json> ReadJsonAsset(const Assets& assets, const std::string& file,
                                  Json::Grammar grammar = Json::Grammar::Strict);
void WarnOf(const std::string& file, const Reading& reading);

template <Record T>
void AddRecordLoader(Assets& assets) {
  assets.AddLoader<T>([&assets](const std::string& path) -> std::shared_ptr<T> {
    const std::string file = "resources/" + path + ".json";
    const auto json = ReadJsonAsset(assets, file);
    if (!json) return nullptr;
    Reading reading;
    reading.unknownKeys = true;
    reading.assets = &assets;
    auto record = std::make_shared<T>();
    Read(*record, *json, reading);
    WarnOf(file, reading);
    return record;
  });
}

}  // namespace engine
