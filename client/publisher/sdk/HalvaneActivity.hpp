#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// The phone's side of the publisher's SDK. Where there is none, as on a desk, this stands in for it: the player is
// logged in without a word, as the account of this installation; pages are popups; reports are counted and dropped.
class HalvaneActivity : public Singleton<HalvaneActivity> {
public:
    // What the SDK's own methods do, by their names.
    std::string Call(const std::string& method, const std::vector<std::string>& arguments);

    // What it says. Tests and pictures put others in their place.
    struct Answers {
        std::string Status = "1", Memo;  // "1": logged in; else the memo tells the player why not
        std::string Adult = "1", IsGuest = "0";
        std::string UserId, Token;  // empty: those of this installation
        std::string ChannelType = "110001", Media, ExitGame = "1";
        std::string DeviceInfo =
            R"({"androidId":"","serialno":"","terminInfo":"","imei":"","osVer":"","oaid":"","mac":""})";
    };
    Answers Says;
    std::map<std::string, int> Reports;  // how many of each event
    // Tests listen here: plugin, event and value.
    std::function<void(const std::vector<std::string>&)> Reported;

private:
    std::string LogIn() const;
    void ShowAccount() const;
    std::string GetProperty(const std::string& name) const;
};

}  // namespace Gushmere::Client
