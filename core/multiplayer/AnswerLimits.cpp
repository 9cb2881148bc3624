#include "core/multiplayer/AnswerLimits.hpp"

namespace Gushmere::Multiplayer {

void RequireWithin(const AnswerLimits& limits, const std::string& answer) {
    constexpr size_t Deepest = 20;
    const auto refuse = [](const char* what) { throw JsonError(std::string("the server's answer has ") + what); };
    if (answer.size() > limits.Bytes) refuse("too many bytes");
    std::vector<size_t> entries;  // the number of entries so far, for each open list or object
    for (size_t i = 0; i < answer.size(); ++i) {
        const char letter = answer[i];
        if (letter == '"') {
            const size_t begin = i++;
            while (i < answer.size() && answer[i] != '"') i += answer[i] == '\\' ? 2 : 1;
            if (i - begin > limits.TextBytes + 1) refuse("a text that is too long");
        } else if (letter == '[' || letter == '{') {
            entries.push_back(1);
            if (entries.size() > Deepest) refuse("lists that lie too deep in each other");
        } else if (letter == ']' || letter == '}') {
            if (!entries.empty()) entries.pop_back();
        } else if (letter == ',' && !entries.empty() && ++entries.back() > limits.Entries) {
            refuse("a list with too many entries");
        } else if (letter == '/' && !entries.empty()) {
            refuse("a comment");  // comments could hide quotation marks, and no server sends them
        }
    }
}

}  // namespace Gushmere::Multiplayer
