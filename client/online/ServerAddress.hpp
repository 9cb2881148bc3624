#pragma once
#include <string>

#include "client/foundation/popups/GlobalPopup.hpp"

namespace Gushmere::Client {

// The address of the internal server, which is part of the game.
inline constexpr const char* InternalServerAddress = "local://server";

// Completes an address: adds "https://" if the scheme is missing or repeated, and removes a slash at the end. Use
// IsValidUrl to check the result.
std::string NormalizeServerAddress(std::string address);
// Returns whether data sent to this address is protected. On the internet that requires https. Unencrypted http is
// allowed for this machine and private networks, if the address begins with "http://".
bool IsValidUrl(const std::string& address);

// Returns a popup for the case that an unknown server answers at a known server's address. It asks whether the player
// wants to use that server.
GlobalPopupConfig MakeUnknownServerQuestion(const std::string& address);

}  // namespace Gushmere::Client
