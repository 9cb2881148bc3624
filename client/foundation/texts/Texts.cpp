#include "client/foundation/texts/Texts.hpp"

#include <cctype>

#include "base/Format.hpp"
#include "base/Utf8.hpp"

namespace Gushmere::Client {

static bool IsUpper(char c) { return c >= 'A' && c <= 'Z'; }

std::string SplitCamelCase(std::string_view text) {
    std::string split;
    for (const char c : text) {
        if (IsUpper(c) && !split.empty()) split += ' ';
        split += c;
    }
    return split;
}

std::string UppercaseFirst(std::string_view text) {
    std::string result;
    for (const char c : text) {
        const bool isFirst = result.empty() || result.back() == ' ';
        const char lower = IsUpper(c) ? static_cast<char>(c - 'A' + 'a') : c;
        result += isFirst && lower >= 'a' && lower <= 'z' ? static_cast<char>(lower - 'a' + 'A') : lower;
    }
    return result;
}

std::string StripHTML(std::string_view text) {
    std::string result;
    while (!text.empty()) {
        const size_t begin = text.find('<'), end = begin == text.npos ? text.npos : text.find('>', begin);
        if (end == text.npos) break;
        result += text.substr(0, begin);
        text.remove_prefix(end + 1);
    }
    return result += text;
}

std::string UnescapeCodes(std::string_view text) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        size_t end = i + 1;
        unsigned code = 0;
        for (; text[i] == '\\' && end < text.size() && std::isxdigit(static_cast<unsigned char>(text[end])); ++end) {
            const char c = text[end];
            code = (code * 16 + static_cast<unsigned>(c <= '9' ? c - '0' : (c | 0x20) - 'a' + 10)) & 0xFFFF;
        }
        if (end == i + 1) {
            result += text[i];
        } else {
            Base::AppendUtf8(result, code);
            i = end - 1;
        }
    }
    return result;
}

int64_t UnixTimeNow() {
    using namespace std::chrono;
    return duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
}

std::chrono::system_clock::time_point ConvertUnixTimeStamp(const std::string& seconds) {
    using namespace std::chrono;
    return system_clock::time_point(round<system_clock::duration>(duration<double>(std::stod(seconds))));
}

Engine::Routine FilterDoublesFromString(std::string text, std::string part, std::string replacement,
                                        std::function<void(const std::string&)> result) {
    while (text.find(part) != std::string::npos) {
        for (size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + replacement.size()))
            text.replace(at, part.size(), replacement);
        co_await Engine::NextFrame{};
    }
    result(text);
    co_await Engine::NextFrame{};
}

std::string Detail::DumpNumber(double value) {
    return Base::FormatNumber(value, Base::NumberForm{.Decimals = 6, .DropsZeros = true, .Group = {}});
}

}  // namespace Gushmere::Client
