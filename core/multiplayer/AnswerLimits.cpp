#include "core/multiplayer/AnswerLimits.hpp"

namespace Gushmere::Multiplayer {

void RequireWithin(const AnswerLimits& limits, const std::string& answer) {
    constexpr size_t Deepest = 20;
    const auto refuse = [](const char* what) { throw JsonError(std::string("the server's answer has ") + what); };
    size_t entries = 0, depth = 0;
    for (size_t i = 0; i < answer.size(); ++i) {
        const char letter = answer[i];
        if (letter == '"') {
            const size_t begin = i++;
            while (i < answer.size() && answer[i] != '"') i += answer[i] == '\\' ? 2 : 1;
            if (i - begin > limits.TextBytes + 1) refuse("a text that is too long");
        } else if (letter == '[' || letter == '{' || letter == ',') {
            if (++entries > limits.Entries) refuse("too many entries");
            if (letter != ',' && ++depth > Deepest) refuse("lists that lie too deep in each other");
        } else if (letter == ']' || letter == '}') {
            depth -= depth > 0;
        } else if (letter == '/' && depth > 0) {
            refuse("a comment");  // comments could hide quotation marks, and no server sends them
        }
    }
}

}  // namespace Gushmere::Multiplayer
