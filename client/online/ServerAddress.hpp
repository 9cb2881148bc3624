#pragma once
#include <string>

#include "client/foundation/popups/GlobalPopup.hpp"

namespace Gushmere::Client {

inline constexpr const char* ServerInside = "local://server";  // the one that lives in the game

// As requests need it: "https://" where no scheme stands or two do, no slash at the end.
std::string TidyServerAddress(std::string address);
// What goes there is secret: over the internet only https will do. Plain http leads to this machine and to those of a
// private network.
bool IsValidUrl(const std::string& address);

// Whether a server is the one that the player knows by a former address: any server could say so.
GlobalPopupConfig MakeMovedQuestion(const std::string& former);

}  // namespace Gushmere::Client
