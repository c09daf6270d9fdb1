// Lists all that can be worn, as the tables by which the game knows it, and makes what they name: an object template
// for each model, a material for each colour. All paths follow from the names of the recipes.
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

  std::string Needs(const std::string& model) const;  // all that its template and icons depend on, as one text

  const std::vector<engine::Json>& Categories() const { return categories_; }
  std::vector<Job> Jobs() const;  // the tables and the materials

 private:
  std::vector<std::string> Items() const;
  engine::Json Describe(const std::string& item, const std::string& category, const std::string& covers) const;
  int PartsOf(const std::string& item) const;
  std::vector<Job> MaterialJobs() const;
  engine::Json Material(const std::string& item, int number) const;
  const engine::Json& Colour(const std::string& item, int number) const;

  engine::Json colours_, fabrics_, garments_, hairs_, extras_, kinds_;
  std::vector<engine::Json> categories_;
  std::map<std::string, std::string> models_;                  // from the last part of a model's path to the whole
  std::map<std::string, std::vector<std::string>> materials_;  // of each item, by their paths
  std::map<std::string, std::vector<std::string>> items_;      // of each model
  std::map<std::string, std::string> icons_;                   // of each item
};

}  // namespace press::cast
