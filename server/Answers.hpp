#pragma once
#include <optional>
#include <string>

#include "server/Call.hpp"

// Recognises repeated requests. Networks and libraries may repeat a request if its answer was lost. Clients therefore
// number all requests that change something. The server performs each request only once and repeats its answer.
namespace Gushmere::Server {

// Returns the earlier answer to this request, or nothing if the request is new. If the same request is being processed
// at the moment, waits until it is answered. Refuses requests of logged-in users that have no number.
std::optional<std::string> FindStoredAnswer(Call& call);

// Stores the answer in the same transaction as the request's changes, so that either both take effect or neither does.
// Answers to requests that changed nothing aren't stored, because such requests can simply be repeated.
void StoreAnswer(Call& call, const std::string& text);

}  // namespace Gushmere::Server
