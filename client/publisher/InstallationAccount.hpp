#pragma once
#include <functional>
#include <stdexcept>
#include <string>

#include "core/multiplayer/AccountMessages.hpp"

namespace Gushmere::Client {

struct HalvaneLoginCallback;

// Thrown if the player has exchanged the account folder while the game is open.
struct ExchangedAccountError : std::runtime_error {
    ExchangedAccountError() : std::runtime_error("The account folder was exchanged.") {}
};

// The account that this installation creates for itself, so that players needn't log in. It has one secret key, from
// which a separate key is derived for each server, based on the server's own key. The player therefore has the same
// account at all addresses of a server and on all devices with a copy of this folder, and no server can use the login
// at another one. Only the file's owner can read it.
struct InstallationAccount {
    // The key of the preference that stores which account owns the saves.
    static constexpr const char* OwnerOfSaves = "saves_owner";
    // The key of the preference with the last of this device's own accounts that was used to log in.
    static constexpr const char* LastInstalled = "installed_account";
    std::string UserId, Token;  // UserId is public; Token is unused and never leaves the game

    static InstallationAccount Open();  // reads the account, or creates it with the first call
    // Recognises this account's own logins. Returns false if the login belongs to a publisher's account. Throws
    // ExchangedAccountError if it belongs to this device's account before the exchange, whose secret no server may get.
    static bool Owns(const HalvaneLoginCallback& login);
    // Returns the key for signing copies of the saves, which only the player's own devices know. Empty if the player
    // uses a publisher's account. Throws ExchangedAccountError if the account folder no longer belongs to the player.
    static std::string GetSealKey();
    static Multiplayer::Models::KeyLogin Answer(const std::string& question, const std::string& serverKey,
                                                const std::string& site);
    // Returns whether a known server with a different key has an address for which `isHere` returns true. The player
    // must then be asked, because servers are identified by their keys.
    static bool KnowsOtherServer(const std::string& serverKey, const std::function<bool(const std::string&)>& isHere);
    static void KeepServer(const std::string& serverKey, const std::string& address);
    // Returns whether this device has former accounts. They are kept because online games belong to the account that
    // began them. Each call of SwitchToFormerAccount selects the next one for the login.
    static bool HasFormer();
    static void SwitchToFormerAccount();
};

}  // namespace Gushmere::Client
