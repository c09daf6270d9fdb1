// Who wears what at a show, as rules without a scene. A slot is a garment that the show asks for; the last may be a
// bonus, which can stay empty.
#pragma once

#include "game/foundation/ShowData.h"
#include "game/tables/ItemTables.h"
#include "studio/wardrobe/Catalogue.h"

namespace game {

bool IsBonusSlot(const FashionShowData& show, int slot);
bool IsReadyToCast(const FashionShowData& show);  // all is designed but for the bonus

// Only so many designs are kept. A slot whose design has gone is open again.
void ForgetLostDesigns(FashionShowData& show, const std::function<bool(const std::string& design)>& exists);
// Models stay with the show when their design is replaced: they wear the new one, or another that nobody wears.
void KeepModels(FashionShowData& show);

// What can be rented to go with it.
using Categories = std::vector<const studio::PavoDressCategoryHolder*>;
Categories CategoriesToRent(const studio::PavoAssetConfigHolder& wardrobe, const std::string& design);

// Of what is not paid for yet.
int RentCost(const FashionShowData& show, const CharacterModelsData& model, const GLD_FashionRentCostConfig& costs);
void MarkAsRented(FashionShowData& show, const CharacterModelsData& model);

}  // namespace game
