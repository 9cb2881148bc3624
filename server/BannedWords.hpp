#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace Gushmere::Server {

// Returns the default list of words that user names may not contain, because children play the game. The host can
// change the list.
std::vector<std::string> ListDefaultBannedWords();

// Returns whether a name contains one of the words, in upper or lower case, and also in disguised forms such as
// "F.U.C.K.", "sh1t" or with letters that look alike. Only whole words count, so Scunthorpe is allowed; a "*" at the
// beginning or end of a banned word stands for any letters. Chinese words are found anywhere, since Chinese has no
// spaces. Throws UnstorableText if the name isn't valid text.
bool HasBannedWord(std::string_view name, const std::vector<std::string>& banned);

}  // namespace Gushmere::Server
