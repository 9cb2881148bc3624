#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace Gushmere::Server {

// None where it isn't sound UTF-8.
std::optional<std::u32string> ReadUtf8(std::string_view text);

// By which names are compared, whatever the case. Throws UnstorableText on what isn't text.
std::string NameKey(std::string_view name);

// The key of the text that says what is wrong with a name, or empty.
std::string FindNameFault(std::string_view name);

}  // namespace Gushmere::Server
