#pragma once
#include <string>

#include "client/foundation/popups/GlobalPopup.hpp"

namespace Gushmere::Client {

inline constexpr const char* ServerInside = "local://server";  // the server inside the game

// Returns a valid address: adds "https://" if the scheme is missing or repeated, and removes a slash at the end.
std::string TidyServerAddress(std::string address);
// Returns whether data sent to this address is protected. On the internet that requires https. Unencrypted http is
// allowed for this machine and private networks, if the address says so explicitly.
bool IsValidUrl(const std::string& address);

// Returns the question whether the player wants to use an unknown server that answers at a known server's address.
GlobalPopupConfig MakeStrangerQuestion(const std::string& address);

}  // namespace Gushmere::Client
