#pragma once
#include <exception>
#include <string>

namespace Gushmere::Client {

// Shows why a request has failed: a missing connection, the server's reason, or a general message.
//
//   server.Offer(bid).Catch(this, [](const std::exception& error) { TellRefusal(error); });
void TellRefusal(const std::exception& error);
bool HasServerAnswered(const std::exception& error);      // whether a server has answered at all
std::string ExplainRefusal(const std::exception& error);  // returns the text, for screens with a label of their own

}  // namespace Gushmere::Client
