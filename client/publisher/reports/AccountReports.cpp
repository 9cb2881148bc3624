#include "client/publisher/reports/AccountReports.hpp"

#include <algorithm>
#include <cctype>

#include "base/Log.hpp"
#include "client/foundation/running/Edition.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "client/publisher/reports/HalvaneLogger.hpp"
#include "core/level/DateTime.hpp"
#include "core/records/JsonFields.hpp"
#include "engine/app/App.hpp"
#include "engine/app/Guard.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(HalvaneLogMinimize);

namespace {

// The data of a login report, with the fields in the order that the publisher requires.
struct LoginParameterEventValueReport {
    static constexpr const char* Key = "4";
    GUSHMERE_MEMBERS((std::string, accountName), (int32_t, loginMode, 1), (int32_t, loginType, 1),
                     (int32_t, newAccount, 1), (int32_t, creditAccount, 2), (std::string, serverName),
                     (std::string, serverId), (std::string, lastLoginDate), (std::string, extend),
                     (std::string, clientVer), (std::string, media))
};

struct RegistrationReport {
    static constexpr const char* Key = "2";
    GUSHMERE_MEMBERS((std::string, accountName), (std::string, accountId), (std::string, extend),
                     (std::string, serverName), (std::string, serverId), (std::string, clientVer), (std::string, media))
};

struct RoleCreationReport {
    static constexpr const char* Key = "3";
    GUSHMERE_MEMBERS((std::string, accountName), (std::string, serverName), (std::string, serverId),
                     (std::string, extend), (std::string, clientVer), (std::string, media))
};

template <class Report>
Report MakeReport(const std::string& account) {
    const HalvaneSdkHelper& publisher = *HalvaneSdkHelper::Instance();
    Report report;
    report.accountName = account;
    report.serverName = publisher.ServerName;
    report.serverId = std::to_string(publisher.ServerID);
    report.extend = publisher.ExtendJson;
    report.clientVer = ApplicationVersion;
    report.media = HalvaneWrapper::Instance()->GetProperties(PropEnum::media);
    std::ranges::transform(report.media, report.media.begin(), [](unsigned char c) { return std::toupper(c); });
    return report;
}

// Sends a report to the publisher. Errors are only logged, because a failed report must not affect the game.
template <class Report>
void Send(const Report& report) {
    Engine::CallGuarded("a report", [&] { HalvaneLogger::Instance()->LogEvent(Report::Key, ToJson(report)); });
}

// Logs only the length of the report, because players may share their logs.
void Note(const char* name, DataReport (*make)(const std::string&, const std::string&)) {
    const HalvaneSdkHelper& publisher = *HalvaneSdkHelper::Instance();
    const std::string json = ToJson(make(std::to_string(publisher.ServerID), publisher.ServerName));
    Base::Log("HalvaneHelper").Info("[HalvaneHelper] {} with json ({} bytes)", name, json.size());
}

std::string GetTime() {
    // The time (UTC) without fractions, such as 2026-03-01 12:30:00.
    std::string text = DateTime::Now().ToText().substr(0, 19);
    text[10] = ' ';
    return text;
}

}  // namespace

DataReport DataReport::LoginReport(const std::string& zoneId, const std::string& zoneName) {
    return {.zoneId = zoneId, .zoneName = zoneName};
}
DataReport DataReport::CreateRoleReport(const std::string& zoneId, const std::string& zoneName) {
    return LoginReport(zoneId, zoneName);
}
DataReport DataReport::LevelUpReport(const std::string& zoneId, const std::string& zoneName, DateTime roleCTime) {
    DataReport report = LoginReport(zoneId, zoneName);
    report.roleCTime = roleCTime.UnixSeconds();
    return report;
}

void AccountReports::SendLoginDataReport() { Note("Send LoginReport", DataReport::LoginReport); }
void AccountReports::SendCreateRoleDataReport() { Note("SendCreateRoleReport", DataReport::CreateRoleReport); }

std::string AccountReports::AddEncodeParameterToJson(const std::string& json) {
    if (json.empty()) return json;
    auto object = nlohmann::ordered_json::parse(json, nullptr, false);
    if (!object.is_object()) return json;
    object["encode"] = "1";
    return object.dump();
}

void AccountReports::SendLoginLogReport(const std::string& account) {
    auto report = MakeReport<LoginParameterEventValueReport>(account);
    report.extend = AddEncodeParameterToJson(report.extend);
    report.lastLoginDate = GetTime();
    Send(report);
}

void AccountReports::SendLogoutLogReport() {
    const auto& login = HalvaneSdkHelper::Instance()->ActiveLogin;
    if (!login) return;
    auto report = MakeReport<LoginParameterEventValueReport>(GetAccountName(*login));
    report.loginMode = 2;
    report.lastLoginDate = GetTime();
    report.media.clear();
    Send(report);
}

void AccountReports::SendRegistrationLogReport(const HalvaneLoginCallback& login, const std::string& account) {
    auto report = MakeReport<RegistrationReport>(account);
    report.accountId = login.userId;
    report.extend = AddEncodeParameterToJson(report.extend);
    Send(report);
}

void AccountReports::SendCreateRoleLogReport(const std::string& account) {
    Send(MakeReport<RoleCreationReport>(account));
}

void HalvaneLogMinimize::Created() {
    Listen(GetApp().FocusLost, [] { AccountReports::SendLogoutLogReport(); });
}

}  // namespace Gushmere::Client
