// Who wears what at a show, as rules without a scene. A slot is a garment that the show asks for; the last may be a
// bonus, which can stay empty.
#pragma once

#include "game/foundation/ShowData.h"
#include "studio/wardrobe/Catalogue.h"

namespace game {

constexpr int rentCost = 25;  // of one garment

bool IsBonusSlot(const FashionShowData& show, int slot);
bool IsReadyToCast(const FashionShowData& show);  // all is designed but for the bonus

// Only so many designs are kept. A slot whose design has gone is open again.
void ForgetLostDesigns(FashionShowData& show, const std::function<bool(const std::string& design)>& exists);
// Models stay with the show when their design is replaced: they wear the new one, or another that nobody wears.
void KeepModels(FashionShowData& show);

// What can be rented to go with it.
using Categories = std::vector<const studio::PavoDressCategoryHolder*>;
Categories CategoriesToRent(const studio::PavoAssetConfigHolder& wardrobe, const std::string& design);

int RentCost(const FashionShowData& show, const CharacterModelsData& model);  // of what is not paid for yet
void MarkAsRented(FashionShowData& show, const CharacterModelsData& model);

}  // namespace game
