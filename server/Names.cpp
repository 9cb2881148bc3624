#include "server/Names.hpp"

#include <wctype.h>

#include <clocale>

#include "core/multiplayer/UserNames.hpp"
#include "server/store/Database.hpp"

namespace Gushmere::Server {
namespace {

char32_t ToLower(char32_t letter) {
    static const locale_t anyLanguage = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return anyLanguage ? static_cast<char32_t>(towlower_l(static_cast<wint_t>(letter), anyLanguage)) : letter;
}

void AppendUtf8(std::string& text, char32_t letter) {
    const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    if (letter < 0x80) return add(letter);
    if (letter < 0x800) {
        add(0xC0 | letter >> 6);
    } else {
        if (letter < 0x10000) {
            add(0xE0 | letter >> 12);
        } else {
            add(0xF0 | letter >> 18);
            add(0x80 | (letter >> 12 & 0x3F));
        }
        add(0x80 | (letter >> 6 & 0x3F));
    }
    add(0x80 | (letter & 0x3F));
}

}  // namespace

std::string NameKey(std::string_view name) {
    const auto letters = Multiplayer::ReadUtf8(name);
    if (!letters) throw UnstorableText();
    std::string key;
    for (const char32_t letter : *letters) AppendUtf8(key, ToLower(letter));
    return key;
}

}  // namespace Gushmere::Server
