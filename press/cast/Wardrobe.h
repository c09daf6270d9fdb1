// What the wardrobe tables of the game ask for: an object template for each model, and a material for each colour.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "press/Press.h"
#include "press/cast/Draft.h"

namespace press::cast {

class Wardrobe {
 public:
  explicit Wardrobe(const std::filesystem::path& content);

  // The template of a model with these renderers, and where it goes; nothing if no table names such a model.
  struct Template {
    std::string place;
    engine::Json object;
  };
  Template Dress(const std::string& model, const std::vector<Draft>& renderers) const;

  std::string Names() const;  // all that templates depend on, as one text

  std::vector<Job> MaterialJobs() const;

 private:
  engine::Json Material(const std::string& item, int number) const;

  engine::Json colours_, fabrics_, garments_;
  std::map<std::string, std::string> models_;                  // from the last part of a model's path to the whole
  std::map<std::string, std::vector<std::string>> materials_;  // of each item, by their paths
  std::map<std::string, std::string> firstItems_;              // of each model
};

}  // namespace press::cast
