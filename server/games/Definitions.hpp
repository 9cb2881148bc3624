#pragma once
#include <map>
#include <mutex>
#include <string>

#include "core/campaign/Campaign.hpp"
#include "server/store/Tables.hpp"

namespace Gushmere::Server {

class Rules;

// The definitions of online campaigns, by id. The id is computed from the texts, so that all processes use the same
// one, and a changed rule results in a new definition.
class Definitions {
public:
    Definitions(const Rules& rules, Database& db);  // stores the current definitions

    // Returns 0 if there is none. The difficulty, from 10 to 30, is that of the AIs. Single-player campaigns have
    // separate online versions: for "gushmere" it returns "gushmere_online".
    int32_t FindToday(const std::string& name, int difficulty = 20) const;
    Campaign::CampaignPtr Get(Database& db, int32_t id);
    Definition Describe(Database& db, int32_t id);  // leaves out the texts

private:
    std::map<std::pair<std::string, int>, int32_t> today;
    std::mutex mutex;
    std::map<int32_t, Campaign::CampaignPtr> made;
    std::map<int32_t, Definition> described;
};

}  // namespace Gushmere::Server
