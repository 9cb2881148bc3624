#pragma once
#include <string>

#include "core/multiplayer/AccountMessages.hpp"

namespace Gushmere::Client {

struct HalvaneLoginCallback;

// The account that this installation has made for itself: players log in without a word. It has one key, from which
// each server gets a public one of its own, by what the server itself is known by: so the player is the same at all its
// addresses and on each device that has this folder, and no server can log in at another. Only its owner can read it.
//
// Older servers want a secret, another one for each address.
struct InstallationAccount {
    // The preference that names whose saves lie open here. A new account finds those of the one that was lost.
    static constexpr const char* OwnerOfSaves = "saves_owner";
    std::string UserId, Token;  // a number that everybody may know, and the secret for an older server

    static InstallationAccount For(const std::string& server);                       // made at the first call
    static bool Owns(const HalvaneLoginCallback& login, const std::string& server);  // else it is a publisher's
    static Multiplayer::Models::KeyLogin Answer(const Multiplayer::Models::LoginQuestion& question,
                                                const std::string& server);
    // Any server can say that it is another one, and pass on to that what a player answers. So the account keeps which
    // one it has met where. This is another address of the same; empty: there is none, or it is known here, too.
    static std::string FindFormerAddress(const std::string& serverName, const std::string& server);
    static void KeepAddress(const std::string& serverName, const std::string& server);
    // The same account, though the server has another address now. The way back leads to what was before.
    static void Move(const std::string& fromServer, const std::string& toServer);
    // Games with others belong to the account that they were begun with. So this device keeps each that it has been:
    // who brings another one along can be the former again. The next one in turn; the next login is his.
    static bool HasFormer();
    static void ChangeToFormer();
};

}  // namespace Gushmere::Client
