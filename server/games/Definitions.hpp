#pragma once
#include <map>
#include <mutex>
#include <string>

#include "core/campaign/Campaign.hpp"
#include "server/store/Tables.hpp"

namespace Gushmere::Server {

class Rules;

// Online campaigns by the ids of their definitions. An id follows from the texts, so that every process knows the same
// one, and a changed rule is another definition.
class Definitions {
public:
    Definitions(const Rules& rules, Database& db);  // stores those of today

    // 0 where there is none. The difficulty, 10 to 30, is that of the machines. Campaigns for one have another form online:
    // "gushmere" is "gushmere_online" here.
    int32_t FindToday(const std::string& name, int difficulty = 20) const;
    Campaign::CampaignPtr Get(Database& db, int32_t id);
    Definition Describe(Database& db, int32_t id);  // without its texts

private:
    std::map<std::pair<std::string, int>, int32_t> today;
    std::mutex mutex;
    std::map<int32_t, Campaign::CampaignPtr> made;
    std::map<int32_t, Definition> described;
};

}  // namespace Gushmere::Server
