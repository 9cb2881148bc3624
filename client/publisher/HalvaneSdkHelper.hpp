#pragma once
#include <optional>
#include <string>

#include "base/Fields.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "core/level/DateTime.hpp"

namespace Gushmere::Client {

// How a login at the publisher went, as its SDK tells it.
struct HalvaneLoginCallback {
    static constexpr const char* STATUS_SUCCESS = "1";
    GUSHMERE_MEMBERS((std::string, status), (std::string, adult), (std::string, bind), (std::string, channelNo),
                     (std::string, game), (std::string, isGuest), (std::string, memo),  // for the player
                     (std::string, registTime), (std::string, token), (std::string, userId))
    bool IsAdult() const { return adult == "1"; }
    bool IsGuestAccount() const { return isGuest == "1"; }
};

struct DeviceInfo {
    GUSHMERE_MEMBERS((std::string, androidId), (std::string, serialno), (std::string, terminInfo), (std::string, imei),
                     (std::string, osVer), (std::string, oaid), (std::string, mac))
};

// Who plays here by the publisher's word, and through which channel he got the game.
class HalvaneSdkHelper : public Singleton<HalvaneSdkHelper> {
public:
    HalvaneSdkHelper();

    std::string ChannelNumber;                        // empty until it is known
    std::optional<HalvaneLoginCallback> ActiveLogin;  // none: nobody is logged in
    DateTime TokenExpiration;                         // of the active login
    std::string ExtendJson;                           // the device as the SDK describes it
    Client::DeviceInfo DeviceInfo;

    // The game's server, for reports. It names itself when it is asked for its version.
    std::string ServerName = "not set";
    int ServerID = -2;

    void TakeLogin(const HalvaneLoginCallback& login);

    bool IsOfficialChina() const;
    bool IsAppstoreChina() const;
    bool IsThirdPartyChina() const;
    bool IsAndroidOverseas() const;
    bool IsAppstoreOverseas() const;
    bool IsOverseas() const { return IsAndroidOverseas() || IsAppstoreOverseas(); }
    bool IsMainland() const { return !IsOverseas(); }
};

}  // namespace Gushmere::Client
