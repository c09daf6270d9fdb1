// Pages of the developers' scene "Services" that show what players do together.
#pragma once

namespace engine {
class World;
}

namespace app {

void AddEventPage(engine::World& world);    // an event from its beginning to its prizes
void AddFriendsPage(engine::World& world);  // what friends send each other, and how far they have come
void AddGiftDesk(engine::World& world);     // gifts and boxes in the shop
void AddMatchPage(engine::World& world);    // a match, from its start to its end
void AddTeamPage(engine::World& world);     // teams, and who is in that of the player

}  // namespace app
