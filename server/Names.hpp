#pragma once
#include <string>
#include <string_view>

namespace Gushmere::Server {

// By which names are compared, whatever the case. Throws UnstorableText on what isn't text.
std::string NameKey(std::string_view name);

}  // namespace Gushmere::Server
