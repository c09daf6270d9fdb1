// The developers' scene "Services": a button for each of the publisher's services, and a line that says what it
// answers.
#pragma once

namespace engine {
class World;
}

namespace app {

void AddServiceDesk(engine::World& world);

}  // namespace app
