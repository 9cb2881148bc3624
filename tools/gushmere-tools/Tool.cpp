#include "tools/gushmere-tools/Tool.hpp"

#include <algorithm>

#include "base/Binary.hpp"
#include "base/Files.hpp"
#include "base/ParseNumber.hpp"

namespace Gushmere::Tools {

Arguments::Arguments(std::span<const char* const> words, std::initializer_list<std::string_view> known) {
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string word = words[i];
        if (!word.starts_with("--")) {
            plain.push_back(word);
            continue;
        }
        if (std::ranges::find(known, word) == known.end()) throw UsageError("Unknown option " + word);
        if (i + 1 == words.size()) throw UsageError(word + " needs a value");
        options.emplace_back(word, words[++i]);
    }
}

std::optional<std::string> Arguments::Text(std::string_view option) const {
    for (const auto& [name, value] : options) {
        if (name == option) return value;
    }
    return std::nullopt;
}

std::optional<int> Arguments::Number(std::string_view option) const {
    const auto text = Text(option);
    if (!text) return std::nullopt;
    const auto number = Base::ParseNumber<int>(*text);
    if (!number) throw UsageError(std::string(option) + " needs a whole number");
    return number;
}

std::string ReadFile(const std::string& path) {
    std::string text = Base::ReadText(path);
    if (!text.starts_with("\x1f\x8b")) return text;
    const Base::Bytes bytes = Base::GzipDecompress({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
    return {bytes.begin(), bytes.end()};
}

}  // namespace Gushmere::Tools
