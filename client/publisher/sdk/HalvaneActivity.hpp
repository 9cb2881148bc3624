#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// Simulates the phone's part of the publisher's SDK on desktop systems: players are logged in automatically with this
// installation's account, pages appear as popups, and reports are counted and discarded.
class HalvaneActivity : public Singleton<HalvaneActivity> {
public:
    // Executes the SDK's method with this name and returns its result.
    std::string Call(const std::string& method, const std::vector<std::string>& arguments);

    // The results that the simulated SDK returns. Tests can change them.
    struct Answers {
        std::string Status = "1", Memo;  // "1": logged in; otherwise Memo tells the player the reason
        std::string Adult = "1", IsGuest = "0";
        std::string UserId, Token;  // empty: this installation's account is used
        std::string ChannelType = "110001", Media, ExitGame = "1";
        std::string DeviceInfo =
            R"({"androidId":"","serialno":"","terminInfo":"","imei":"","osVer":"","oaid":"","mac":""})";
    };
    Answers Says;
    std::map<std::string, int> Reports;  // the number of reports by event
    // Called for each report with its plugin, event and value. Used by tests.
    std::function<void(const std::vector<std::string>&)> Reported;

private:
    std::string LogIn() const;
    void ShowAccount() const;
    std::string GetProperty(const std::string& name) const;
};

}  // namespace Gushmere::Client
