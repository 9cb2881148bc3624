#pragma once
#include <optional>
#include <string>

#include "server/Call.hpp"

// Recognises repeated requests. Networks and libraries may repeat a request if its answer was lost. Clients therefore
// give every request that changes something a number. The server performs the request only once and repeats its answer.
namespace Gushmere::Server {

// Returns the earlier answer to this request, or nothing if the request is new. If the same request is being processed
// at the moment, waits until it is answered. Refuses requests without a number, unless the user isn't logged in.
std::optional<std::string> FindGivenAnswer(Call& call);

// Stores the answer in the same transaction as the request's changes, so that either both take effect or neither does.
// If the request changed nothing, no answer is stored: repeating the request has the same result, and this way it also
// works while the disk is full.
void StoreAnswer(Call& call, const std::string& text);

}  // namespace Gushmere::Server
