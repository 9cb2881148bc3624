#pragma once
#include <string>
#include <string_view>

namespace Gushmere::Server {

// By which names are compared, whatever the case, and whatever blanks and hyphens nobody can see in them. Throws
// UnstorableText on what isn't text.
std::string NameKey(std::string_view name);

// By which names are compared that look the same, as "Ada" and one in Cyrillic letters alone, or "Ali" and "AIi".
std::string NameLook(const std::string& name);

// Whether letters of scripts that look alike stand beside each other: with a Cyrillic A, anybody could be "Ada".
bool MixesScripts(const std::string& name);

}  // namespace Gushmere::Server
