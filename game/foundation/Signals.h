// What all parts of the game tell each other.
#pragma once

#include "engine/inject/Command.h"
#include "game/Fwd.h"

namespace game {

// What a newcomer does until her second show, in this order. Saved records and reports know the numbers.
enum class TutorialStep {
  SelectDress = 1,  // in the opening
  SelectShoes,
  CompleteDressUp,
  SelectDesign1,
  SelectDesign2,
  TakePicture1,
  TakePicture2,
  TakePicture3,
  TakePicture4,
  CloseScore,
  CollectReward,
  UnlockStudio,  // in the street
  OpenOrders,
  StartProduction,
  RushOrder,
  CollectOrder,
  OpenMap,
  SelectLondon,
  RegisterLondon,
  CloseTrend,  // before the first show
  DesignDress,
  SelectCotton,
  LeaveFabric,
  ApplyPattern,
  LeavePattern,
  ApplySticker,
  LeaveSticker,
  ApplyAddon,
  LeaveAddon,
  GoToHire,
  HireModel,
  GoToLondonShow,
  LondonPicture1,
  LondonPicture2,
  LondonPicture3,
  LondonPicture4,
  CloseLondonScore,
  CollectLondonReward,
  OpenMapAgain,  // for the second one
  SelectBarcelona,
  UnlockShop,
  RegisterBarcelona,
  DesignBonus,
  DesignSecondDress,
  HireModel1,
  HireModel2,
  GoToSecondShow,
};

// For those who watch how the game is played; what the values mean depends on the event.
enum class DDNAType { tutorialStepCompleted = 1, levelup, showCompleted, NewTutorialStepComplete };
struct GameDDNASingle : engine::Signal<DDNAType, const std::vector<engine::Json>&> {
  void Report(TutorialStep step) const;  // counts once
};

namespace GameDDNADefineExtention {

std::string StepName(int stepID);  // empty when there is no such step

}  // namespace GameDDNADefineExtention

// To the bars with coins and level: whether they lie above popups, and whether they are seen at all.
struct SetTopActiveSignal : engine::Signal<bool> {};
struct SetTopEnableSignal : engine::Signal<bool> {};

}  // namespace game
