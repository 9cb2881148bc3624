#pragma once
#include <string>

#include "core/multiplayer/AccountMessages.hpp"

namespace Gushmere::Client {

struct HalvaneLoginCallback;

// The account that this installation creates for itself, so that players needn't log in. It has one secret key, from
// which a separate key is derived for each server, based on the server's own key. The player therefore has the same
// account at all addresses of a server and on all devices with a copy of this folder, and no server can use the login
// at another one. Only the file's owner can read it.
struct InstallationAccount {
    // The preference that names the owner of the saves. If an account was lost, its successor finds them there.
    static constexpr const char* OwnerOfSaves = "saves_owner";
    std::string UserId, Token;  // a public number; the token has no purpose and never leaves the game

    static InstallationAccount Open();                    // creates the account with the first call
    static bool Owns(const HalvaneLoginCallback& login);  // false if the login belongs to a publisher's account
    // A key that only the devices of the player whose saves are open have. Empty for a publisher's account.
    static std::string GetSealKey();
    static Multiplayer::Models::KeyLogin Answer(const std::string& question, const std::string& serverKey,
                                                const std::string& site);
    // Returns whether this address belongs to a known server with another key. Servers are identified by their keys, so
    // the player must then be asked.
    static bool KnowsAnother(const std::string& serverKey, const std::string& address);
    static void KeepServer(const std::string& serverKey, const std::string& address);
    // Returns whether there is a former account. Online games belong to the account that began them, so this device
    // keeps all its former accounts, and the player can return to them. BecomeFormer selects the next one for the
    // following login.
    static bool HasFormer();
    static void SwitchToFormerAccount();
};

}  // namespace Gushmere::Client
