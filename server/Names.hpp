#pragma once
#include <string>
#include <string_view>

namespace Gushmere::Server {

// By which names are compared, whatever the case, and whatever blanks and hyphens nobody can see in them. Throws
// UnstorableText on what isn't text.
std::string NameKey(std::string_view name);

// Whether letters of scripts that look alike stand beside each other: with a Cyrillic A, anybody could be "Ada".
bool MixesScripts(const std::string& name);

}  // namespace Gushmere::Server
