#pragma once
#include <optional>
#include <string>

#include "server/Call.hpp"

// A request that changes something may arrive twice: networks and libraries send it again when an answer gets lost.
// Clients give each of them a number, by which it is known again: it happens once, and is answered as before.
namespace Gushmere::Server {

// What was answered to it; none: it is new. Whoever sends it a second time meanwhile waits until it is answered.
// Refuses one without a number, except from who isn't logged in.
std::optional<std::string> FindGivenAnswer(Call& call);

// Within the transaction that does what was asked: both are stored, or neither. Where nothing has changed, nothing is:
// who asks again is answered the same, and on a full disk as well.
void KeepAnswer(Call& call, const std::string& text);

}  // namespace Gushmere::Server
