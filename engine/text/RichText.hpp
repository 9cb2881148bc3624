#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths/Geometry.hpp"

// Tags that a rich text may hold. They may stay open to the end, quotes may be left out, and what is no tag of these is
// shown as it stands:
//
//   <color=#8D5A2D> <color=red> </color>          a number, a name of the palette or a plain English colour
//   <size=36> <size=-5> <size=120%> </size>       in units, by units, of the label's size
//   <align=right> </align>                        left, center, right; from this line on
//   <line-height=40> <line-height=1em> <line-height=50%> </line-height>    down to the next line
//   <link=id> </link>                             see Label::GetLink
//   <s> </s>                                      struck through
//   <br>                                          a new line
namespace Engine {

enum class TextSide { Left, Centre, Right };

// Marks what players or servers wrote, so that a rich text shows its tags instead of obeying them:
//   label.Text = "<color=red>" + PlainText(player.Name) + "</color> has left";
std::string PlainText(std::string_view foreign);

// Letters that look alike.
struct TextRun {
    size_t First = 0;  // up to the next run
    std::optional<Engine::Color> Color;
    float Size = 1;                   // of the label's size
    std::optional<float> LineHeight;  // of the label's size
    std::optional<TextSide> Align;
    int Link = -1;
    bool Struck = false;
    bool LooksLike(const TextRun& other) const;
};

struct RichText {
    std::u32string Letters;  // lines end with '\n'
    std::vector<TextRun> Runs;
    std::vector<std::string> Links;

    // `fontSize` is the label's; `named` answers a colour for a name or "#" and digits, or nothing.
    using NamedColor = std::function<std::optional<Color>(std::string_view)>;
    void Read(std::string_view text, bool hasTags, float fontSize, const NamedColor& named);
};

}  // namespace Engine
