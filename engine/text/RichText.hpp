#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths/Geometry.hpp"

// The tags of rich texts. A tag needn't be closed, and quotes around values are optional. Unknown tags are shown as
// plain text.
//
//   <color=#8D5A2D> <color=red> </color>          hexadecimal, a name of the palette, or an English colour name
//   <size=36> <size=-5> <size=120%> </size>       in units, relative in units, relative to the label's size
//   <align=right> </align>                        left, center or right, from this line on
//   <line-height=40> <line-height=1em> <line-height=50%> </line-height>    distance to the next line
//   <link=id> </link>                             see Label::GetLinks
//   <s> </s>                                      strikethrough
//   <br>                                          line break
namespace Engine {

enum class TextSide { Left, Centre, Right };

// Escapes a text written by players or servers, so that its tags are shown instead of interpreted:
//   label.Text = "<color=red>" + PlainText(player.Name) + "</color> has left";
std::string PlainText(std::string_view foreign);

// A sequence of letters with the same formatting.
struct TextRun {
    size_t First = 0;  // index of the first letter; the run ends where the next one begins
    std::optional<Engine::Color> Color;
    float Size = 1;                   // font size relative to the label's
    std::optional<float> LineHeight;  // line height relative to the label's font size
    std::optional<TextSide> Align;
    int Link = -1;
    bool Struck = false;
    bool LooksLike(const TextRun& other) const;
};

struct RichText {
    std::u32string Letters;  // the text without tags; '\n' separates lines
    std::vector<TextRun> Runs;
    std::vector<std::string> Links;

    // Returns the colour for a name or hexadecimal code, or nothing if there is no such colour.
    using NamedColor = std::function<std::optional<Color>(std::string_view)>;
    void Read(std::string_view text, bool hasTags, float fontSize, const NamedColor& named);
};

}  // namespace Engine
