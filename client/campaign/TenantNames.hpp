#pragma once
#include <string>

#include "client/foundation/texts/Localization.hpp"

namespace Gushmere::Client {

inline std::string GetTenantName(const std::string& tenant) {
    return Localization::GetString("guy_name_short_" + tenant);
}

// Returns the name for a tenant's card, such as "Daisy", or "Joshua (you)" for the player's own.
inline std::string GetCardName(const std::string& tenant, bool isPlayer) {
    std::string name = GetTenantName(tenant);
    return isPlayer ? Localization::GetString("card_you", {"name", name}) : name;
}

}  // namespace Gushmere::Client
