#include "framework/online/people/Countries.h"

#include "engine/device/Log.h"
#include "framework/kernel/GameApplication.h"
#include "framework/util/Collections.h"

namespace framework {

using Text = engine::Task<std::string>;

const ISO3166Country* ISO3166::FromAlpha2(std::string_view code) const {
  const auto found = std::ranges::find(Collection, code, &ISO3166Country::Alpha2);
  return found == Collection.end() ? nullptr : &*found;
}

Text RegionalService::GetCountryCode() {
  return _countryCode.empty() ? RefreshCountryCode() : Text::Resolved(_countryCode);
}

Text RegionalService::RefreshCountryCode() {
  const Text code;
  connectionHandler_->SendRequest(RequestType::GetCountry).Then(this, [this, code](const ServerReply& reply) {
    if (reply.IsOk()) _countryCode = reply.Body()["country"].AsText();
    reply.IsOk() && !_countryCode.empty() ? code.Resolve(_countryCode) : code.Reject(reply.text);
  });
  return code;
}

Text RegionalService::GetCountryName(bool limitedLength) {
  constexpr std::size_t longest = 12;
  const Text name;
  const auto onCode = [this, name, limitedLength](const std::string& code) {
    const auto countries = kernel_->GetWorld().assets->Load<ISO3166>("countries");
    const ISO3166Country* country = countries ? countries->FromAlpha2(code) : nullptr;
    if (!country) return name.Reject("no country has the code " + code);
    engine::Log("Code :{}", country->Name);
    name.Resolve(limitedLength ? SSubstring(country->Name, longest) : country->Name);
  };
  GetCountryCode().Then(this, onCode).Catch(this, [name](const std::string& why) { name.Reject(why); });
  return name;
}

}  // namespace framework
