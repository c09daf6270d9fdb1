// All that is loaded from the shipped data, by type and path: shared, counted and kept until FreeUnused(). A path is
// the file's place below resources/, without its ending. Whoever wants to change an asset asks it for a copy.
#pragma once

#include <any>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/data/Record.h"

namespace engine {

// A text of the data by its path, whatever its ending: tables, lists, records that somebody reads for himself.
struct TextAsset {
  std::string text;
};

class Assets {
 public:
  explicit Assets(std::filesystem::path data);

  const std::filesystem::path& Folder() const { return data_; }

  // How a type is read. Gets the path as it stands in the data; answers null when there is no such file, and throws
  // when the file is broken.
  template <class T>
  void AddLoader(std::function<std::shared_ptr<T>(const std::string& path)> load) {
    loaders_[typeid(T)] = [load = std::move(load)](const std::string& path) -> std::shared_ptr<void> {
      return load(path);
    };
  }

  // Null and one warning when it is missing or broken.
  template <class T>
  std::shared_ptr<T> Load(const std::string& path) {
    return std::static_pointer_cast<T>(Load(typeid(T), path, true));
  }
  // The same without the warning, for those who look in several places.
  template <class T>
  std::shared_ptr<T> Find(const std::string& path) {
    return std::static_pointer_cast<T>(Load(typeid(T), path, false));
  }
  // Whether content may name it: it exists, or is marked as not made yet.
  template <class T>
  bool IsKnown(const std::string& path) {
    return IsLater(path) || Find<T>(path) != nullptr;
  }

  // Files below the data folder, read whole; nothing when missing.
  std::optional<std::string> ReadFile(const std::string& path) const;
  // Paths of all files with this ending below a folder of resources/, sorted.
  std::vector<std::string> List(const std::string& folder, const std::string& ending) const;

  // Grows whenever somebody asks for what is missing or broken, or for what needs such a thing.
  int Faults() const { return faults_; }
  void AddFault() { ++faults_; }

  void FreeUnused();
  void Clear() { loaded_.clear(); }  // whoever holds an asset keeps it

  // names.json: names that the code uses to paths of the art; "later" marks what is not made yet.
  std::string Place(const std::string& name) const;
  bool IsLater(const std::string& name) const { return Place(name) == "later"; }

 private:
  struct Key {
    std::type_index type;
    std::string path;
    bool operator==(const Key&) const = default;
  };
  struct HashKey {
    std::size_t operator()(const Key& key) const { return key.type.hash_code() ^ std::hash<std::string>()(key.path); }
  };
  std::shared_ptr<void> Load(std::type_index type, const std::string& name, bool warn);

  std::filesystem::path data_;
  std::unordered_map<std::string, std::string> names_;
  std::unordered_map<std::type_index, std::function<std::shared_ptr<void>(const std::string&)>> loaders_;
  std::unordered_map<Key, std::shared_ptr<void>, HashKey> loaded_;
  std::unordered_set<std::string> missing_;  // warned of
  std::unordered_set<Key, HashKey> faulty_;  // loaded, but not all that they need
  int faults_ = 0;
  std::vector<Key> loading_;  // each needs the next
};

// A field that holds an asset is written as its path.
template <class T>
struct TypeOf<std::shared_ptr<T>> {
  static void Read(std::shared_ptr<T>& to, const Json& from, Reading& reading) {
    if (!from.IsText()) {
      reading.Report(from, "expected the path of an asset");
    } else if (reading.assets && !from.AsText().empty()) {
      to = reading.assets->Find<T>(from.AsText());
      if (to || reading.assets->IsLater(from.AsText())) return;
      reading.assets->AddFault();
      reading.Report(from, "there is no \"" + from.AsText() + "\"");
    }
  }
  static Json Write(const std::shared_ptr<T>&) { return {}; }
};

}  // namespace engine
