// The countries of ISO 3166-1 and where the player is, as the game server sees it.
#pragma once

#include <string>
#include <vector>

#include "engine/data/Record.h"
#include "engine/frame/Task.h"
#include "framework/kernel/Fwd.h"
#include "framework/sync/ServerRequests.h"

namespace framework {

struct ISO3166Country {
  std::string Name, Alpha2, Alpha3;
  int NumericCode = 0;
  FIELDS(ISO3166Country, Name, Alpha2, Alpha3, NumericCode)
};

// The asset "countries", in the order of their names.
struct ISO3166 {
  std::vector<ISO3166Country> Collection;
  FIELDS(ISO3166, Collection)
  const ISO3166Country* FromAlpha2(std::string_view code) const;  // null when there is none
};

class RegionalService : public engine::Alive {
 public:
  engine::Task<std::string> GetCountryCode();      // asks once
  engine::Task<std::string> RefreshCountryCode();  // asks anew
  engine::Task<std::string> GetCountryName(bool limitedLength);

 private:
  Inject<GameApplication> kernel_;
  Inject<ConnectionHandler> connectionHandler_;
  std::string _countryCode;
};

}  // namespace framework
