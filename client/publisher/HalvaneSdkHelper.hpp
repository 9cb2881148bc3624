#pragma once
#include <optional>
#include <string>

#include "base/Fields.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "core/level/DateTime.hpp"

namespace Gushmere::Client {

// The result of a login at the publisher, as its SDK reports it.
struct HalvaneLoginCallback {
    static constexpr const char* STATUS_SUCCESS = "1";
    GUSHMERE_MEMBERS((std::string, status), (std::string, adult), (std::string, bind), (std::string, channelNo),
                     // memo: a message for the player.
                     (std::string, game), (std::string, isGuest), (std::string, memo), (std::string, registTime),
                     (std::string, token), (std::string, userId))
    bool IsAdult() const { return adult == "1"; }
    bool IsGuestAccount() const { return isGuest == "1"; }
};

struct DeviceInfo {
    GUSHMERE_MEMBERS((std::string, androidId), (std::string, serialno), (std::string, terminInfo), (std::string, imei),
                     (std::string, osVer), (std::string, oaid), (std::string, mac))
};

// The user who is logged in at the publisher, and the distribution channel of the game.
class HalvaneSdkHelper : public Singleton<HalvaneSdkHelper> {
public:
    HalvaneSdkHelper();

    std::string ChannelNumber;                        // empty if it is unknown
    std::optional<HalvaneLoginCallback> ActiveLogin;  // empty if nobody is logged in
    DateTime TokenExpiration;                         // when the active login's token expires
    std::string ExtendJson;                           // the SDK's description of the device
    Client::DeviceInfo DeviceInfo;

    // The name of the game's server, for reports. The server sends it together with its version.
    std::string ServerName = "not set";
    int ServerID = -2;

    void TakeLogin(const HalvaneLoginCallback& login);

    bool IsOfficialChina() const { return ChannelNumber == "110001" || IsAppstoreChina(); }
    bool IsAppstoreChina() const { return ChannelNumber == "210009"; }
    bool IsThirdPartyChina() const;
    bool IsAndroidOverseas() const { return ChannelNumber == "310001"; }
    bool IsAppstoreOverseas() const { return ChannelNumber == "410001"; }
    bool IsOverseas() const { return IsAndroidOverseas() || IsAppstoreOverseas(); }
    bool IsMainland() const { return !IsOverseas(); }  // for other editions
};

}  // namespace Gushmere::Client
