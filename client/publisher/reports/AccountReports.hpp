#pragma once
#include <string>

#include "client/publisher/HalvaneSdkHelper.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// A player's place on a server. The publisher doesn't want it yet: it is only noted in the log.
struct DataReport {
    GUSHMERE_MEMBERS((std::string, zoneId), (std::string, zoneName), (std::string, roleId, "1"),
                     (std::string, roleName, "none"), (std::string, roleLevel, "1"),
                     (int64_t, roleCTime))  // Unix seconds
    static DataReport LoginReport(const std::string& zoneId, const std::string& zoneName);
    static DataReport CreateRoleReport(const std::string& zoneId, const std::string& zoneName);
    static DataReport LevelUpReport(const std::string& zoneId, const std::string& zoneName, DateTime roleCTime);
};

// What the publisher hears of accounts. An account's name is the channel's number and the user's id in one.
class AccountReports {
public:
    static std::string GetAccountName(const HalvaneLoginCallback& login) { return login.channelNo + login.userId; }

    static void SendLoginLogReport(const std::string& account);
    static void SendLoginDataReport();
    static void SendLogoutLogReport();  // of who is logged in
    static void SendRegistrationLogReport(const HalvaneLoginCallback& login, const std::string& account);
    static void SendCreateRoleDataReport();
    static void SendCreateRoleLogReport(const std::string& account);

    static std::string AddEncodeParameterToJson(const std::string& json);  // "encode": "1" behind the others
};

// Tells the publisher that the player went away: to another program, or for good. On a node that no change of scene
// takes away.
class HalvaneLogMinimize : public Engine::Component {
public:
    void Created() override;
};

}  // namespace Gushmere::Client
