#pragma once
#include <exception>
#include <string>

namespace Gushmere::Client {

// Says why a request has failed: no connection, what the server answered, or only that it didn't work.
//
//   server.Offer(bid).Catch(this, [](const std::exception& error) { TellRefusal(error); });
void TellRefusal(const std::exception& error);
bool WasHeard(const std::exception& error);               // else no server has answered
std::string ExplainRefusal(const std::exception& error);  // the same for a screen's own label

}  // namespace Gushmere::Client
