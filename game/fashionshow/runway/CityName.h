// The show's city, in the sky above the stage.
#pragma once

#include "engine/object/Template.h"
#include "game/fashionshow/shows/ShowList.h"

namespace game {

class TShowCityName : public framework::GameView {
 public:
  std::shared_ptr<engine::Template> letters;  // a canvas with a text
  FIELDS(TShowCityName, letters)

 protected:
  void OnStart() override;

 private:
  Inject<FashionShowDataManager> FashionShowManager;
};

}  // namespace game
