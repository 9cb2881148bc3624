#pragma once
#include <string>

#include "client/foundation/popups/GlobalPopup.hpp"

namespace Gushmere::Client {

inline constexpr const char* ServerInside = "local://server";  // the one that lives in the game

// As requests need it: "https://" where no scheme stands or two do, no slash at the end.
std::string TidyServerAddress(std::string address);
// What goes there is secret: over the internet only https will do. Plain http leads to this machine and to those of a
// private network, and only for who writes it.
bool IsValidUrl(const std::string& address);

// Where another server answers than the one that the player knows there: whether he wants to play on it.
GlobalPopupConfig MakeStrangerQuestion(const std::string& address);

}  // namespace Gushmere::Client
