#include "server/Names.hpp"

#include <wctype.h>

#include <clocale>

#include "base/Utf8.hpp"
#include "server/store/Database.hpp"

namespace Gushmere::Server {
namespace {

char32_t ToLower(char32_t letter) {
    static const locale_t anyLanguage = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return anyLanguage ? static_cast<char32_t>(towlower_l(static_cast<wint_t>(letter), anyLanguage)) : letter;
}

}  // namespace

std::string NameKey(std::string_view name) {
    const auto letters = Base::ReadUtf8(name);
    if (!letters) throw UnstorableText();
    std::string key;
    for (const char32_t letter : *letters) Base::AppendUtf8(key, ToLower(letter));
    return key;
}

}  // namespace Gushmere::Server
