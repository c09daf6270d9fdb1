#include "game/shell/Reminders.h"

namespace game {

std::string LocalNotificationHelper::GetRandomNotificationText(LocalNotificationType kind,
                                                               const studio::PavoLocalization& texts,
                                                               engine::Random& random) {
  static const std::vector<std::string> keys[] = {
      {},
      {"txt_push_orders1", "txt_push_orders2"},
      {"txt_push_daily004", "txt_push_daily005"},
      {"txt_push_daily001", "txt_push_daily002", "txt_push_daily003"},
  };
  const auto& choice = keys[static_cast<std::size_t>(kind)];
  return choice.empty() ? "" : texts.Get(choice[random.Integer(0, static_cast<int>(choice.size()))]);
}

}  // namespace game
