#pragma once
#include <optional>
#include <string>

#include "server/Call.hpp"

// Recognises repeated requests. Networks and libraries may send a request again when its answer was lost. Clients
// therefore give every request that changes something a number. The server performs it only once and repeats the
// answer.
namespace Gushmere::Server {

// Returns the earlier answer to this request, or nothing if the request is new. If the same request is being processed
// at the moment, waits until it is answered. Refuses requests without a number, unless the user isn't logged in.
std::optional<std::string> FindGivenAnswer(Call& call);

// Stores the answer in the transaction of the request, so that either both take effect or neither does. If the request
// changed nothing, no answer is stored: the repeated request has the same result, and a full disk doesn't matter.
void StoreAnswer(Call& call, const std::string& text);

}  // namespace Gushmere::Server
