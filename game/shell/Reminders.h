// What a device may say to bring a player back. Nothing sends them yet.
#pragma once

#include "engine/device/Random.h"
#include "game/Fwd.h"
#include "studio/core/Localization.h"

namespace game {

enum class LocalNotificationType { None, OrderNotification, SevenDaysNotification, NextDayNotification };

namespace LocalNotificationHelper {

// Any of its texts; empty for a kind that has none.
std::string GetRandomNotificationText(LocalNotificationType kind, const studio::PavoLocalization& texts,
                                      engine::Random& random);

}  // namespace LocalNotificationHelper

}  // namespace game
