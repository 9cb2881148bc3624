#pragma once
#include <exception>
#include <string>

namespace Gushmere::Client {

// Shows why a request has failed: a missing connection, the server's reason, or a general message.
//
//   server.Offer(bid).Catch(this, [](const std::exception& error) { DisplayRefusal(error); });
void DisplayRefusal(const std::exception& error);
bool HasServerAnswered(const std::exception& error);  // returns false if the error means that no server has answered
// Returns the text that DisplayRefusal shows, for screens with their own label.
std::string ExplainRefusal(const std::exception& error);

}  // namespace Gushmere::Client
