#pragma once
#include <fmt/format.h>

#include <cmath>
#include <optional>
#include <string>
#include <string_view>

#include "base/ParseNumber.hpp"
#include "core/multiplayer/Endpoints.hpp"
#include "core/records/Json.hpp"

// Converts the contents of requests and answers to and from text: records and lists become JSON, numbers and Booleans
// plain text, and Nothing an empty text. Client and server share these functions.
namespace Gushmere::Multiplayer {

template <class Content>
struct EndpointText {
    static std::string Write(const Content& content) { return ToJson(content); }
    static Content Read(const std::string& text) { return FromJson<Content>(text); }
};

template <class Record>
struct EndpointText<std::optional<Record>> {
    static std::string Write(const std::optional<Record>& content) { return content ? ToJson(*content) : ""; }
    static std::optional<Record> Read(const std::string& text) {
        return text.empty() || text == "null" ? std::nullopt : std::optional(FromJson<Record>(text));
    }
};

template <>
struct EndpointText<Nothing> {
    static std::string Write(Nothing) { return ""; }
    // Accepts any text except HTML: some servers answer with a word, whereas an HTML page is probably the login page of
    // a public network.
    static Nothing Read(const std::string& text) {
        const size_t first = text.find_first_not_of(" \t\r\n\xEF\xBB\xBF");
        if (first != std::string::npos && text[first] == '<')
            throw JsonError("the answer is a web page instead of JSON");
        return {};
    }
};

template <>
struct EndpointText<RawBytes> {
    static std::string Write(const RawBytes& content) { return content.Bytes; }
    static RawBytes Read(const std::string& text) { return {text}; }
};

template <>
struct EndpointText<bool> {
    static std::string Write(bool content) { return content ? "true" : "false"; }
    static bool Read(const std::string& text) {
        if (text != "true" && text != "false") throw JsonError("true or false was expected");
        return text == "true";
    }
};

template <>
struct EndpointText<double> {
    static std::string Write(double content) { return fmt::format("{}", content); }
    static double Read(const std::string& text) {
        constexpr double Most = 1e9;  // callers convert the number to an int
        const auto content = Base::ParseNumber<double>({text.data(), text.find_last_not_of(" \t\r\n") + 1});
        if (!content || !(std::abs(*content) <= Most)) throw JsonError("a number was expected");
        return *content;
    }
};

}  // namespace Gushmere::Multiplayer
