#pragma once
#include <string>

// What a login is for. Whoever signs one names the connection that it goes through, and a server takes only what names
// itself: so nothing is won by passing a question on. A connection is named
//
//   sha256//...                 by the server's own key, where the game knows it by that: see Base::GetPin
//   https://play.example.org    by the address, where a recognised certificate vouches for it, and without TLS
namespace Gushmere::Multiplayer {

// An address as all write it who mean the same one: no path, no usual port, in small letters.
std::string NameSite(const std::string& address);

// "play.example.org" of it, "::1" of "http://[::1]:8190".
std::string NameHost(const std::string& address);

// Signed by the server, to show who it is, and by the player.
inline std::string WriteLogin(const std::string& site, const std::string& question) { return site + " " + question; }

}  // namespace Gushmere::Multiplayer
