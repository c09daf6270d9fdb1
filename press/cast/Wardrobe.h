// What the wardrobe tables of the game ask for: an object template for each model, and a material for each colour.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "press/Press.h"
#include "press/cast/Draft.h"
#include "press/cast/Icon.h"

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

  // The pictures of all items that wear this model.
  struct Icon {
    std::string place;
    IconStyle style;
  };
  std::vector<Icon> Icons(const std::string& model) const;

  std::string Names() const;  // all that templates and icons depend on, as one text

  std::vector<Job> MaterialJobs() const;

 private:
  engine::Json Material(const std::string& item, int number) const;
  const engine::Json& Colour(const std::string& item, int number) const;

  engine::Json colours_, fabrics_, garments_;
  std::map<std::string, std::string> models_;                  // from the last part of a model's path to the whole
  std::map<std::string, std::vector<std::string>> materials_;  // of each item, by their paths
  std::map<std::string, std::vector<std::string>> items_;      // of each model
  std::map<std::string, std::string> icons_;                   // of each item
};

}  // namespace press::cast
