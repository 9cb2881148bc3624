#pragma once
#include <string>

namespace Gushmere::Client {

// The account that this installation has made for itself: players log in without a word. Each server gets a secret of
// its own, or one server could log in at another. They lie in a folder that only its owner can read.
struct InstallationAccount {
    // The preference that names whose saves lie open here. A new account finds those of the one that was lost.
    static constexpr const char* OwnerOfSaves = "saves_owner";
    std::string UserId, Token;

    static InstallationAccount For(const std::string& server);  // made at the first call
    // The same account, though the server has another address now. The way back leads to what was before.
    static void Move(const std::string& fromServer, const std::string& toServer);
};

}  // namespace Gushmere::Client
