/*
 * Turns marked-up text into a flat string of letters, a list of runs that give their formatting,
 * and a list of link targets. Read scans the input once and hands each possible tag to a local
 * Reader, which changes the current format and starts a run at the number of letters copied so
 * far. The letters in front of a tag must therefore be copied before the tag is applied. PlainText
 * puts foreign text between two marks, and Read looks for no tags between them.
 */
#include "engine/text/RichText.hpp"

#include <algorithm>
#include <cctype>
#include <charconv>

#include "base/Utf8.hpp"
#include "engine/text/Fonts.hpp"
#include "engine/text/Letters.hpp"

namespace Engine {
namespace {

// These control characters mark the beginning and end of plain text. Players can't type them, and no font draws them.
constexpr char PlainStart = '\x02', PlainEnd = '\x03';

// std::tolower is undefined for negative values other than EOF, so each byte is made unsigned
// first.
std::string ToLower(std::string_view text) {
    std::string lower(text);
    for (char& letter : lower) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return lower;
}

struct Amount {
    float Value = 0;
    bool IsSigned = false;
    std::string_view Unit;
};

// Splits a number from its unit: "120%" gives 120 and "%", "-5" gives -5 with IsSigned set.
// std::from_chars accepts no leading plus, so it is removed once the sign is noted. Unit is a view
// into the given text.
std::optional<Amount> ReadAmount(std::string_view text) {
    Amount amount;
    amount.IsSigned = !text.empty() && (text[0] == '+' || text[0] == '-');
    if (!text.empty() && text[0] == '+') text.remove_prefix(1);
    const auto read = std::from_chars(text.data(), text.data() + text.size(), amount.Value);
    // The negated comparison also rejects NaN, which from_chars can read.
    if (read.ec != std::errc() || !(std::abs(amount.Value) < 10000)) return {};
    amount.Unit = text.substr(static_cast<size_t>(read.ptr - text.data()));
    return amount;
}

// Interprets the tags. Each kind of tag has its own stack, since tags can be closed in any order or not at all.
class Reader {
public:
    Reader(RichText& text, float fontSize, const RichText::NamedColor& named)
        : text(text), fontSize(std::max(fontSize, 1e-6f)), named(named) {}

    // Returns false, with the format unchanged, if the tag isn't understood; Read then shows it as
    // text. A known name with an unreadable value, as in <size=abc>, still counts as understood
    // and disappears.
    bool ApplyTag(std::string_view tag) {
        const bool closes = !tag.empty() && tag[0] == '/';
        if (closes) tag.remove_prefix(1);
        const size_t equals = tag.find('=');
        const std::string name = ToLower(tag.substr(0, equals));
        std::string_view value = equals == std::string_view::npos ? std::string_view() : tag.substr(equals + 1);
        while (!value.empty() && (value.front() == '"' || value.front() == '\'' || value.front() == ' '))
            value.remove_prefix(1);
        while (!value.empty() && (value.back() == '"' || value.back() == '\'' || value.back() == ' '))
            value.remove_suffix(1);
        if (name == "br" || name == "br/" || name == "br /") {
            text.Letters += U'\n';
        } else if (name == "s" && equals == std::string_view::npos) {
            now.Struck = !closes;
        } else if (closes ? !Close(name) : value.empty() || !Open(name, value)) {
            return false;
        }
        Begin();
        return true;
    }

    // Drops a last run that has no letters yet, so that First rises strictly from run to run. In
    // "ab<s></s>cd", <s> adds a run at 2; </s> removes it, finds the run at 0 equal to the current
    // format and adds nothing.
    void Begin() {
        now.First = text.Letters.size();
        if (!text.Runs.empty() && text.Runs.back().First == now.First) text.Runs.pop_back();
        if (text.Runs.empty() || !text.Runs.back().LooksLike(now)) text.Runs.push_back(now);
    }

private:
    bool Open(const std::string& name, std::string_view value) {
        if (name == "color") {
            // The outer colour is stored even if the new one is unknown, so that the closing tag
            // removes its own entry and not that of an enclosing tag. Sizes work the same way.
            colors.push_back(now.Color);
            if (const auto color = named(value)) now.Color = color;
        } else if (name == "size") {
            sizes.push_back(now.Size);
            if (const auto amount = ReadAmount(value)) {
                const float units = amount->Value / fontSize;
                // In a label of size 32, 36 gives 1.125, -5 gives 1 - 5/32 = 0.84375 and 120%
                // gives 1.2. Percentages and ems ignore the sign and any enclosing size tag.
                now.Size = amount->Unit == "%"    ? amount->Value / 100
                           : amount->Unit == "em" ? amount->Value
                           : amount->IsSigned     ? 1 + units
                                                  : units;
                now.Size = std::clamp(now.Size, 0.01f, 20.f);
            }
        } else if (name == "line-height") {
            if (const auto amount = ReadAmount(value)) {
                now.LineHeight = amount->Unit == "%"    ? amount->Value / 100 * Fonts::LineHeight
                                 : amount->Unit == "em" ? amount->Value * Fonts::LineHeight
                                                        : amount->Value / fontSize;
            }
        } else if (name == "align") {
            const std::string side = ToLower(value);
            now.Align = side == "right" ? TextSide::Right : side == "left" ? TextSide::Left : TextSide::Centre;
        } else if (name == "link") {
            // The index is taken before the link is added, so it points to the new entry. Equal
            // links get separate entries.
            now.Link = static_cast<int>(text.Links.size());
            text.Links.emplace_back(value);
        } else {
            return false;
        }
        return true;
    }

    template <class T, class Field>
    static void Pop(std::vector<T>& outer, Field& field) {
        if (outer.empty()) return;
        field = outer.back();
        outer.pop_back();
    }

    // Colours and sizes return to the enclosing value. The other formats keep no stack, so one
    // closing tag resets them however many were opened.
    bool Close(const std::string& name) {
        if (name == "color") {
            Pop(colors, now.Color);
        } else if (name == "size") {
            Pop(sizes, now.Size);
        } else if (name == "line-height") {
            now.LineHeight.reset();
        } else if (name == "align") {
            now.Align.reset();
        } else if (name == "link") {
            now.Link = -1;
        } else {
            return false;
        }
        return true;
    }

    RichText& text;
    const float fontSize;
    const RichText::NamedColor& named;
    TextRun now;
    std::vector<std::optional<Color>> colors;
    std::vector<float> sizes;
};

}  // namespace

// First is left out on purpose, since Begin compares runs at different positions. A format missing
// here wouldn't start a new run.
bool TextRun::LooksLike(const TextRun& other) const {
    return Color == other.Color && Size == other.Size && LineHeight == other.LineHeight && Align == other.Align &&
           Link == other.Link && Struck == other.Struck;
}

std::string PlainText(std::string_view foreign) {
    std::string text(1, PlainStart);
    // Marks inside the foreign text are removed; otherwise it could end the plain part itself and
    // have its tags interpreted.
    std::copy_if(foreign.begin(), foreign.end(), std::back_inserter(text),
                 [](char letter) { return letter != PlainStart && letter != PlainEnd; });
    return text + PlainEnd;
}

void RichText::Read(std::string_view text, bool hasTags, float fontSize, const NamedColor& named) {
    Letters.clear();
    Runs.clear();
    Links.clear();
    Reader reader(*this, fontSize, named);
    reader.Begin();
    constexpr size_t LongestTag = 256;
    bool plain = !hasTags;
    size_t shown = 0;  // everything before this index was copied to Letters or interpreted as a tag
    // Copies the letters from `shown` up to `end`. It doesn't move `shown`; the caller must do
    // that.
    const auto show = [&](size_t end) {
        for (const char32_t letter : Base::ToLetters(text.substr(shown, end - shown))) {
            if (letter >= ' ' || letter == '\n' || letter == '\t') Letters += letter;
        }
    };
    for (size_t i = 0; i < text.size(); ++i) {
        if (hasTags && (text[i] == PlainStart || text[i] == PlainEnd)) {
            show(i);
            plain = text[i] == PlainStart;
            shown = i + 1;
        } else if (text[i] == '<' && !plain) {
            // Stopping at PlainStart keeps a tag from reaching into plain text, so a '<' in front
            // of it can't swallow foreign letters.
            const size_t end = text.find_first_of(">\x02", i);
            if (end == std::string_view::npos || text[end] != '>' || end - i > LongestTag) continue;
            show(i);
            shown = i;
            // After a failed tag, scanning goes on right behind the '<', so "<b<br>" shows "<b"
            // and then breaks the line.
            if (reader.ApplyTag(text.substr(i + 1, end - i - 1))) shown = (i = end) + 1;
        }
    }
    show(text.size());
    for (size_t i = 0; i < Letters.size(); ++i) {
        if (IsMinus(Letters, i)) Letters[i] = U'−';  // as wide as a digit, and never alone at the end of a line
    }
    // A closing tag at the very end leaves a run without letters. The first run stays even for an
    // empty text, since the layout reads its format.
    if (Runs.size() > 1 && Runs.back().First == Letters.size()) Runs.pop_back();
}

}  // namespace Engine
