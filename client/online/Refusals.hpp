#pragma once
#include <exception>

namespace Gushmere::Client {

// Says why a request has failed: no connection, what the server answered, or only that it didn't work.
//
//   server.Offer(bid).Catch(this, [](const std::exception& error) { TellRefusal(error); });
void TellRefusal(const std::exception& error);

}  // namespace Gushmere::Client
