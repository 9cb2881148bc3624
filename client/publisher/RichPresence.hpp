#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// The status that tells friends what the player is doing. It has no effect in this edition, because no service
// publishes it, and some functions have no caller.
namespace Gushmere::Client::Social {

enum class AreaParameter { Fertile, Desert, Plains, Snow, Island, Volcano, Valley, Cliffs, DeepMode };
enum class CampaignParameter { Gushmere, GushmereExpert, Vantrel, VantrelExpert, Underground, UndergroundExpert };
enum class DetailParameter { Shares, Digging, LandAuction, StockAuction, Replay, Recap, Town, TownNoMoney, Area };

class IRichPresence {
public:
    virtual ~IRichPresence() = default;
    virtual void Clear() {}
    virtual void SetAreaParameter(AreaParameter) {}
    virtual void SetCampaignParameter(CampaignParameter) {}
    virtual void SetDetailParameter(DetailParameter) {}
    virtual void SetMonthParameter(const std::string&) {}
    virtual void SetStatusChallenge() {}
    virtual void SetStatusMainMenu() {}
    virtual void SetStatusMpCampaign() {}
    virtual void SetStatusSingleGame() {}
    virtual void SetStatusMpSingleGame() {}
    virtual void SetStatusSpCampaign() {}
    virtual void SetSharesParameter(int) {}
    virtual void SetUsernameParameter(const std::string&) {}
    virtual void SetYearParameter(int) {}
    virtual void SetMoneyParameter(int) {}
    virtual void SetSeedParameter(uint64_t) {}
    virtual void SetGroupID(const std::string&) {}
    virtual void SetGroupSize(int) {}
};

class DummyRichPresence : public IRichPresence {
public:
    void SetStatusMpCampaignReplay() {}
};

class RichPresence {
public:
    static IRichPresence& GetProvider();
    // Converts names to parameters. Unknown names are logged and converted to the first parameter.
    static CampaignParameter CampaignNameToParam(std::string_view name);
    static AreaParameter AreaNameToParam(std::string_view name);
};

}  // namespace Gushmere::Client::Social
