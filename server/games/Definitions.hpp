#pragma once
#include <map>
#include <mutex>
#include <string>

#include "core/campaign/Campaign.hpp"
#include "server/store/Tables.hpp"

namespace Gushmere::Server {

class Rules;

// The definitions of online campaigns, by ID. The ID is computed from the definition's texts, so that all processes use
// the same ID, and a changed rule results in a new definition.
class Definitions {
public:
    Definitions(const Rules& rules, Database& db);  // stores the current definitions

    // Returns the ID of the current definition with this name, or 0 if there is none. `difficulty`, from 10 to 30,
    // applies to the AIs. Single-player campaigns have separate online versions: for "gushmere", returns the ID of
    // "gushmere_online".
    int32_t FindCurrentID(const std::string& name, int difficulty = 20) const;
    Campaign::CampaignPtr Get(Database& db, int32_t id);
    Definition Describe(Database& db, int32_t id);  // returns the definition's row without its texts

private:
    std::map<std::pair<std::string, int>, int32_t> today;
    std::mutex mutex;
    std::map<int32_t, Campaign::CampaignPtr> made;
    std::map<int32_t, Definition> described;
};

}  // namespace Gushmere::Server
