/*
 * Reduces names to keys for comparison and uses ICU's spoof detection to catch look-alikes and
 * mixed scripts. NameLook lets ICU replace look-alike characters and passes the result through
 * NameKey. It and MixesScripts open a checker per call, so calls share no state.
 */
#include "server/Names.hpp"

#include <unicode/uchar.h>
#include <unicode/uspoof.h>

#include <algorithm>
#include <array>
#include <memory>
#include <stdexcept>

#include "base/Utf8.hpp"
#include "server/store/Database.hpp"

namespace Gushmere::Server {
namespace {

constexpr char32_t SoftHyphen = 0xAD;
constexpr std::array<char32_t, 3> Blanks{' ', 0xA0, 0x3000};

using SpoofChecker = std::unique_ptr<USpoofChecker, decltype(&uspoof_close)>;

SpoofChecker MakeSpoofChecker() {
    UErrorCode error = U_ZERO_ERROR;
    SpoofChecker checker(uspoof_open(&error), uspoof_close);
    if (U_FAILURE(error)) throw std::runtime_error(std::string("names can't be compared: ") + u_errorName(error));
    return checker;
}

}  // namespace

std::string NameKey(std::string_view name) {
    const auto letters = Base::ReadUtf8(name);
    if (!letters) throw UnstorableText();
    std::string key;
    for (const char32_t letter : *letters) {
        if (letter == SoftHyphen) continue;
        const bool isBlank = std::ranges::find(Blanks, letter) != Blanks.end();
        // Looking at the key instead of the input also joins blanks around a skipped soft hyphen.
        // A blank at either end stays as one space.
        if (isBlank && key.ends_with(' ')) continue;
        Base::AppendUtf8(key, isBlank ? U' ' : static_cast<char32_t>(u_tolower(static_cast<UChar32>(letter))));
    }
    return key;
}

std::string NameLook(const std::string& name) {
    constexpr size_t MostForLetter = 100;  // the longest replacement for a single character, in bytes
    const SpoofChecker checker = MakeSpoofChecker();
    std::string look(name.size() * MostForLetter, '\0');
    UErrorCode error = U_ZERO_ERROR;
    const int32_t size = uspoof_getSkeletonUTF8(checker.get(), 0, name.data(), static_cast<int32_t>(name.size()),
                                                look.data(), static_cast<int32_t>(look.size()), &error);
    // A skeleton that doesn't fit the buffer is an error too, so it is never cut off.
    if (U_FAILURE(error)) throw UnstorableText();
    look.resize(static_cast<size_t>(size));
    return NameKey(look);
}

bool MixesScripts(const std::string& name) {
    UErrorCode error = U_ZERO_ERROR;
    const SpoofChecker checker = MakeSpoofChecker();
    uspoof_setChecks(checker.get(), USPOOF_RESTRICTION_LEVEL, &error);
    // Allows names that mix Latin with Chinese, but not with Cyrillic.
    uspoof_setRestrictionLevel(checker.get(), USPOOF_MODERATELY_RESTRICTIVE);
    const int32_t found =
        uspoof_check2UTF8(checker.get(), name.data(), static_cast<int32_t>(name.size()), nullptr, &error);
    // An ICU error counts as mixing, so a name that can't be checked is reported as mixed.
    return U_FAILURE(error) || found != 0;
}

}  // namespace Gushmere::Server
