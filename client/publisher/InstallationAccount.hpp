#pragma once
#include <string>

#include "core/multiplayer/AccountMessages.hpp"

namespace Gushmere::Client {

struct HalvaneLoginCallback;

// The account that this installation has made for itself: players log in without a word. It has one key, from which
// each server gets a public one of its own, by the key that the server is known by: so the player is the same at all
// its addresses and on each device that has this folder, and no server can log in at another. Only its owner can read
// it.
struct InstallationAccount {
    // The preference that names whose saves lie open here. A new account finds those of the one that was lost.
    static constexpr const char* OwnerOfSaves = "saves_owner";
    std::string UserId, Token;  // a number that everybody may know; the token opens nothing, and never leaves the game

    static InstallationAccount Open();                    // made at the first call
    static bool Owns(const HalvaneLoginCallback& login);  // else it is a publisher's
    // A key that only the devices of the player whose saves are open have. Empty for a publisher's account.
    static std::string GetSealKey();
    static Multiplayer::Models::KeyLogin Answer(const std::string& question, const std::string& serverKey,
                                                const std::string& site);
    // A server is the one whose key it has, wherever it stands. Where a new one answers at the address of one that he
    // knows, the player has to hear of it.
    static bool KnowsAnother(const std::string& serverKey, const std::string& address);
    static void KeepServer(const std::string& serverKey, const std::string& address);
    // Games with others belong to the account that they were begun with. So this device keeps each that it has been:
    // who brings another one along can be the former again. The next one in turn; the next login is his.
    static bool HasFormer();
    static void ChangeToFormer();
};

}  // namespace Gushmere::Client
