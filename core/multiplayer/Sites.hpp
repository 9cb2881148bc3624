#pragma once
#include <string>

// Names that identify servers in logins. The player signs the name of the server they are connected to, and a server
// only accepts signatures of its own name. Nobody can therefore reuse a signature elsewhere. A server is named
//
//   sha256//...                 by its own key, if the game recognises the server by it: see Base::GetPin
//   https://play.example.org    by its address, if a recognised certificate vouches for it or the connection has no TLS
namespace Gushmere::Multiplayer {

// Normalises a server's address: no path, no default port, lower case.
std::string NormalizeAddress(const std::string& address);

// Returns the host part of an address: "play.example.org", or "::1" for "http://[::1]:8190".
std::string GetHostName(const std::string& address);

// Returns the text that the server signs to prove its identity, and that the player signs to log in.
inline std::string MakeLoginText(const std::string& site, const std::string& question) { return site + " " + question; }

}  // namespace Gushmere::Multiplayer
