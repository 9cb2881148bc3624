#pragma once
#include <functional>
#include <string>

#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

enum class PropEnum { exitGame, media, channelType };

// The publisher's services as game code sees them. Without an SDK, as here, quitting is up to the game and no channel
// is known.
class HalvaneWrapper : public Singleton<HalvaneWrapper> {
public:
    std::string GetProperties(PropEnum prop) const { return prop == PropEnum::exitGame ? "1" : ""; }
    // Calls back, on the main thread, once the game may go on quitting.
    void Quit(const std::function<void(const std::string&)>& quitEvent) { quitEvent(""); }
    void Logout(const std::function<void(const std::string&)>& logoutEvent) { logoutEvent(""); }
    // Opens one of the publisher's pages: "Protocol", "Privacy".
    void Start(const std::string& plugName, const std::string& param, const std::string& callback);
};

}  // namespace Gushmere::Client
