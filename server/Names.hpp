#pragma once
#include <string>
#include <string_view>

namespace Gushmere::Server {

// Returns the form in which names are compared, regardless of case, invisible spaces and hyphens. Throws UnstorableText
// if the name isn't valid text.
std::string NameKey(std::string_view name);

// Returns the same key for names that look alike, such as "Ali" and "AIi", or "Ada" and its Cyrillic imitation.
std::string NameLook(const std::string& name);

// Returns whether the name mixes letters of similar scripts. Otherwise, anybody could imitate "Ada" with a Cyrillic A.
bool MixesScripts(const std::string& name);

}  // namespace Gushmere::Server
