#include "server/BannedWords.hpp"

#include <algorithm>

#include "base/Utf8.hpp"
#include "server/Names.hpp"

namespace Gushmere::Server {
namespace {

constexpr char32_t FirstBeyondLatin = 0x2E80;  // in scripts from this character on, words have no spaces between them

bool IsUpper(char32_t letter) { return letter >= U'A' && letter <= U'Z'; }
bool IsLetter(char32_t letter) {
    const bool isPlain = IsUpper(letter) || (letter >= U'a' && letter <= U'z');
    return isPlain || (letter >= 0xC0 && letter != 0xD7 && letter != 0xF7 && (letter < 0x2000 || letter >= 0x3040));
}

// Returns the letter that a character is probably meant to be. Umlauts stay as they are, because of honest names such
// as Fücks.
char32_t Undisguise(char32_t letter) {
    constexpr std::u32string_view Disguises = U"013457$@!|ĸſ", Letters = U"oieastsaiiks";
    const size_t which = Disguises.find(letter);
    if (which != std::u32string_view::npos) return Letters[which];
    if (letter < 0x80) return letter;
    constexpr char32_t Grave = 0x300, Acute = 0x301;
    std::u32string look = Base::ToLetters(NameLook(Base::ToUtf8(std::u32string{letter})));
    if (look.ends_with(Grave) || look.ends_with(Acute)) look.pop_back();
    if (look == U"l") return U'i';  // other alphabets have a capital I that looks like an l
    return look.size() == 1 ? look.front() : letter;
}

// Returns the words of a name in lower case, separated at spaces and before capital letters, and finally all letters of
// the name as a single word.
std::vector<std::string> FindWords(const std::u32string& name) {
    std::u32string all, word, part;
    std::vector<std::string> words;
    const auto end = [&words](std::u32string& one) {
        if (!one.empty()) words.push_back(NameKey(Base::ToUtf8(one)));
        one.clear();
    };
    for (const char32_t letter : name) {
        if (!IsLetter(letter)) {
            end(word);
            end(part);
            continue;
        }
        if (IsUpper(letter) && !part.empty() && !IsUpper(part.back())) end(part);
        for (auto* one : {&all, &word, &part}) *one += letter;
    }
    for (auto* one : {&word, &part, &all}) end(*one);
    return words;
}

bool MatchesPattern(std::string_view word, std::string_view banned) {
    const bool mayBegin = banned.starts_with('*'), mayEnd = banned.ends_with('*');
    if (mayBegin) banned.remove_prefix(1);
    if (mayEnd && !banned.empty()) banned.remove_suffix(1);
    if (banned.empty()) return false;
    const bool isWithoutGaps = Base::ToLetters(banned).front() >= FirstBeyondLatin;
    if (isWithoutGaps || (mayBegin && mayEnd)) return word.find(banned) != std::string_view::npos;
    return mayBegin ? word.ends_with(banned) : mayEnd ? word.starts_with(banned) : word == banned;
}

}  // namespace

std::vector<std::string> ListDefaultBannedWords() {
    return {"*fuck*",    "shit",      "shits",   "shitty",  "bullshit", "cunt",    "cunts",  "bitch*",  "asshole*",
            "arsehole*", "dickhead*", "wanker*", "whore",   "whores",   "slut",    "sluts",  "pussy",   "penis",
            "vagina",    "boobs",     "tits",    "sex",     "porn",     "porno*",  "rape",   "rapist*", "nigger*",
            "nigga",     "niggas",    "niggaz",  "faggot*", "retard",   "retards", "nazi",   "nazis",   "hitler*",
            "傻逼",      "傻屄",      "操你妈",  "草泥马",  "他妈的",   "狗日的",  "王八蛋", "婊子",    "妓女",
            "鸡巴",      "强奸",      "卖淫",    "去死",    "纳粹",     "希特勒"};
}

bool HasBannedWord(std::string_view name, const std::vector<std::string>& banned) {
    constexpr char32_t SoftHyphen = 0xAD;  // invisible in the game
    std::u32string written = Base::ToLetters(name);
    std::erase(written, SoftHyphen);
    std::u32string plain = written;
    std::ranges::transform(plain, plain.begin(), Undisguise);
    std::vector<std::string> words = FindWords(written);
    std::ranges::copy(FindWords(plain), std::back_inserter(words));
    return std::ranges::any_of(banned, [&](const std::string& one) {
        const std::string key = NameKey(one);
        return std::ranges::any_of(words, [&](const std::string& word) { return MatchesPattern(word, key); });
    });
}

}  // namespace Gushmere::Server
