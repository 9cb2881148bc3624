#include "engine/text/Words.hpp"

#include <unicode/ubrk.h>

#include <algorithm>
#include <array>

#include "base/Log.hpp"
#include "base/Utf8.hpp"
#include "engine/text/Letters.hpp"

namespace Engine {

struct Words::Dictionary {
    UBreakIterator* Iterator = nullptr;
    ~Dictionary() {
        if (Iterator) ubrk_close(Iterator);
    }
};

Words::Words() : dictionary(std::make_unique<Dictionary>()) {
    UErrorCode error = U_ZERO_ERROR;
    dictionary->Iterator = ubrk_open(UBRK_WORD, "zh", nullptr, 0, &error);
    if (U_FAILURE(error)) Base::Log("Words").Warn("Chinese words may be broken: {}", u_errorName(error));
}

Words::~Words() = default;

void Words::SetUnbreakableNames(const std::vector<std::string>& names) {
    whole.clear();
    for (const std::string& name : names) {
        std::u32string letters = Base::ToLetters(name);
        if (letters.size() > 1 && std::ranges::all_of(letters, IsChinese)) whole.push_back(std::move(letters));
    }
    std::ranges::sort(whole, [](const auto& a, const auto& b) { return a.size() > b.size(); });
}

std::vector<float> Words::GetLineStartCosts(std::u32string_view letters) const {
    // Costs of a line break between two words. `Leaning` is added if the words belong together, `AfterOne` or
    // `BeforeOne` if a word of one character stands before or after the break.
    constexpr float BetweenWords = 1, Leaning = 2, AfterOne = 1.5f, BeforeOne = 0.5f;
    // The cost of a line break that cuts 0, 1 or 2 characters off a clause. A single character looks worst.
    constexpr std::array<float, 3> CutOff{0, 5, 2};
    const std::vector<bool> words = FindWordStarts(letters);
    std::vector<float> starts(letters.size(), Never);
    size_t word = 0, clause = 0;  // number of characters since the start of the word, and of the clause
    const auto count = [&](char32_t letter) {
        if (IsPause(letter) || letter == '\n') {
            word = clause = 0;
        } else if (MayStartLine(letter) && !IsBlank(letter)) {
            ++word, ++clause;
        }
    };
    const auto cutOff = [&] { return clause < CutOff.size() ? CutOff[clause] : 0; };
    for (size_t i = 0; i < letters.size(); ++i) {
        if (words[i]) {
            starts[i] = clause == 0 ? 0
                                    : BetweenWords + (word == 1 ? AfterOne : 0) +
                                          (BelongsToNextWord(letters.substr(0, i), word) ? Leaning : 0) + cutOff();
            word = 0;
        }
        count(letters[i]);
    }
    word = clause = 0;
    for (size_t i = letters.size(); i-- > 0;) {
        count(letters[i]);
        if (!words[i]) continue;
        if (starts[i] > 0) {
            const float alone = BelongsToPreviousWord(letters[i - 1], letters[i]) ? Leaning : BeforeOne;
            starts[i] += (word == 1 ? alone : 0) + cutOff();
        }
        word = 0;
    }
    return starts;
}

std::vector<bool> Words::FindWordStarts(std::u32string_view letters) const {
    std::vector<bool> starts(letters.size());
    bool hasChinese = false;
    for (size_t i = 1; i < letters.size(); ++i) {
        starts[i] = MayBreakBetween(letters[i - 1], letters[i]) && !IsInsideDateOrRepetition(letters, i) &&
                    !BelongsToNumberBefore(letters, i);
        hasChinese = hasChinese || IsChinese(letters[i]);
    }
    if (!hasChinese) return starts;
    const auto join = [&](size_t i) { starts[i] = starts[i] && !(IsChinese(letters[i - 1]) && IsChinese(letters[i])); };
    if (dictionary->Iterator) {
        std::u16string units;
        std::vector<size_t> letterOf;  // for each UTF-16 unit, the index of its letter
        for (size_t i = 0; i < letters.size(); ++i) {
            const char32_t letter = letters[i];
            if (letter >= 0x10000) units += static_cast<char16_t>(0xd7c0 + (letter >> 10));
            units += static_cast<char16_t>(letter >= 0x10000 ? 0xdc00 + (letter & 0x3ff) : letter);
            letterOf.resize(units.size(), i);
        }
        UErrorCode error = U_ZERO_ERROR;
        ubrk_setText(dictionary->Iterator, units.data(), static_cast<int32_t>(units.size()), &error);
        std::vector<bool> beginsWord(letters.size(), U_FAILURE(error));
        for (int32_t at = ubrk_first(dictionary->Iterator); at != UBRK_DONE; at = ubrk_next(dictionary->Iterator)) {
            if (static_cast<size_t>(at) < units.size()) beginsWord[letterOf[static_cast<size_t>(at)]] = true;
        }
        for (size_t i = 1; i < letters.size(); ++i) {
            if (!beginsWord[i]) join(i);
        }
    }
    for (const std::u32string& name : whole) {
        for (size_t at = letters.find(name); at != std::u32string_view::npos;
             at = letters.find(name, at + name.size())) {
            for (size_t i = at + 1; i < at + name.size(); ++i) join(i);
        }
    }
    return starts;
}

}  // namespace Engine
