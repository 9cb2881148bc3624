#pragma once
#include <string>

#include "client/publisher/HalvaneSdkHelper.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// A report about the player's account on a server. The publisher doesn't accept such reports yet, so they are only
// logged.
struct DataReport {
    GUSHMERE_MEMBERS((std::string, zoneId), (std::string, zoneName), (std::string, roleId, "1"),
                     (std::string, roleName, "none"), (std::string, roleLevel, "1"),
                     (int64_t, roleCTime))  // when the account was created, in Unix seconds
    static DataReport LoginReport(const std::string& zoneId, const std::string& zoneName);
    static DataReport CreateRoleReport(const std::string& zoneId, const std::string& zoneName);
    static DataReport LevelUpReport(const std::string& zoneId, const std::string& zoneName, DateTime roleCTime);
};

// Reports logins and accounts to the publisher. An account's name consists of the channel's number and the user's id.
class AccountReports {
public:
    static std::string GetAccountName(const HalvaneLoginCallback& login) { return login.channelNo + login.userId; }

    static void SendLoginLogReport(const std::string& account);
    static void SendLoginDataReport();
    static void SendLogoutLogReport();  // reports the logout of the current user
    static void SendRegistrationLogReport(const HalvaneLoginCallback& login, const std::string& account);
    static void SendCreateRoleDataReport();
    static void SendCreateRoleLogReport(const std::string& account);

    static std::string AddEncodeParameterToJson(const std::string& json);  // appends "encode": "1"
};

// Reports to the publisher when the player switches to another program or quits. Its node must survive changes of
// scenes.
class HalvaneLogMinimize : public Engine::Component {
public:
    void Created() override;
};

}  // namespace Gushmere::Client
