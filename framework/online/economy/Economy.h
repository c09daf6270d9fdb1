// The player's balances, what can be owned, and what is owned.
#pragma once

#include "framework/kernel/Fwd.h"

namespace framework {

void AddEconomyTypes(ComponentTypes& types);
void BindEconomy(Context& main);

}  // namespace framework
