#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace Gushmere::Server {

// What nobody may be called where children play, unless the host chooses otherwise.
std::vector<std::string> ListUsualBannedWords();

// Whether a name says one of these words: "Fuck 1", "F.U.C.K." or "sh1t", whatever the case. A word is met only as a
// whole, so that Scunthorpe may play; with a "*" at its beginning or end more may stand there. Chinese has no gaps
// between words: those are found anywhere. Throws UnstorableText on what isn't text.
bool HasBannedWord(std::string_view name, const std::vector<std::string>& banned);

}  // namespace Gushmere::Server
