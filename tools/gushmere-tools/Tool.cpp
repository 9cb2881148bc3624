/*
 * Implements what the subcommands share for parsing their words and for reading files that may be
 * compressed.
 */
#include "tools/gushmere-tools/Tool.hpp"

#include "base/Binary.hpp"
#include "base/Files.hpp"
#include "base/Options.hpp"
#include "base/ParseNumber.hpp"

namespace Gushmere::Tools {

Arguments::Arguments(std::span<const char* const> words, std::initializer_list<std::string_view> known)
    : plain(words.begin(), words.end()) {
    // Known options are taken out first, so whatever still starts with "--" afterwards is unknown.
    // Each known option gets an entry, which is empty if it wasn't given.
    for (const std::string_view option : known) options.emplace(option, Base::TakeOption(plain, option));
    for (const std::string& word : plain) {
        if (word.starts_with("--")) throw UsageError("Unknown option " + word);
    }
}

std::optional<std::string> Arguments::Text(std::string_view option) const {
    const auto found = options.find(option);
    return found == options.end() ? std::nullopt : found->second;
}

std::optional<int> Arguments::Number(std::string_view option) const {
    const auto text = Text(option);
    // A missing option is no error, which lets callers choose a default with value_or; text that
    // isn't a number throws.
    if (!text) return std::nullopt;
    const auto number = Base::ParseNumber<int>(*text);
    if (!number) throw UsageError(std::string(option) + " needs a whole number");
    return number;
}

std::string ReadFile(const std::string& path) {
    std::string text = Base::ReadText(path);
    // Gzip data is recognised by its first two bytes, so the file's name doesn't matter.
    if (!text.starts_with("\x1f\x8b")) return text;
    const Base::Bytes bytes = Base::GzipDecompress({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
    return {bytes.begin(), bytes.end()};
}

}  // namespace Gushmere::Tools
