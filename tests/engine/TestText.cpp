#include <algorithm>

#include "base/Log.hpp"
#include "base/Utf8.hpp"
#include "engine/render/Image.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/text/Fonts.hpp"
#include "engine/text/Label.hpp"
#include "engine/text/Letters.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/Test.hpp"
#include "tests/engine/Game.hpp"
#include "tests/engine/Pictures.hpp"
#include "tests/folders/Folders.hpp"

using namespace Engine;

namespace {

std::string ToText(std::u32string_view letters) {
    std::string text;
    for (const char32_t letter : letters) {
        if (letter < 0x80) {
            text += static_cast<char>(letter);
        } else if (letter < 0x800) {
            text += {static_cast<char>(0xc0 | letter >> 6), static_cast<char>(0x80 | (letter & 63))};
        } else {
            text += {static_cast<char>(0xe0 | letter >> 12), static_cast<char>(0x80 | (letter >> 6 & 63)),
                     static_cast<char>(0x80 | (letter & 63))};
        }
    }
    return text;
}

// Returns the runs of a text as "[style]letters".
std::string Describe(std::string_view source, bool hasTags = true) {
    RichText text;
    text.Read(source, hasTags, 20, [](std::string_view name) -> std::optional<Color> {
        if (name == "lost") return {};
        return name == "red" ? Color{1, 0, 0, 1} : Color::FromHex(name);
    });
    std::string all;
    for (size_t i = 0; i < text.Runs.size(); ++i) {
        const TextRun& run = text.Runs[i];
        std::string look;
        if (run.Color) look += run.Color->R == 1 ? "red" : "coloured";
        if (run.Size != 1) look += std::to_string(std::lround(run.Size * 20));
        if (run.Struck) look += "struck";
        if (run.Align) look += *run.Align == TextSide::Right ? "right" : "left";
        if (run.Link >= 0) look += "to " + text.Links[static_cast<size_t>(run.Link)];
        const size_t end = i + 1 < text.Runs.size() ? text.Runs[i + 1].First : text.Letters.size();
        all += (look.empty() ? "" : "[" + look + "]") + ToText(text.Letters.substr(run.First, end - run.First));
    }
    return all;
}

// Returns the lines of a text as "first line|second line".
std::string Lines(Fonts& fonts, std::string_view source, float width, TextSide side = TextSide::Left) {
    RichText text;
    text.Read(source, true, 20, {});
    TextLayout layout;
    layout.Shape(fonts, "regular", text);
    layout.Flow({.Width = width, .FontSize = 20, .Align = side});
    std::string lines;
    for (const TextLayout::Line& line : layout.GetLines()) {
        const auto letterAt = [&](size_t glyph) {
            return glyph < layout.GetGlyphs().size() ? layout.GetGlyphs()[glyph].Shape.Letter : text.Letters.size();
        };
        if (!lines.empty()) lines += '|';
        lines += ToText(text.Letters.substr(letterAt(line.First), letterAt(line.End) - letterAt(line.First)));
    }
    return lines;
}

Label& AddLabel(Node& canvas, const Rect& area, std::string text) {
    Node& node = canvas.AddChild();
    node.SetAnchors({0, 0}, {0, 0});
    node.SetPivot({0, 0});
    node.SetPosition(area.Min);
    node.SetSize(area.Size());
    return node.Add<Label>([&](Label& label) { label.Text = std::move(text); });
}

}  // namespace

TEST_CASE("tags change the style, can stay open, and are displayed if they are invalid") {
    const std::pair<std::string, std::string> cases[] = {
        {"a<color=red>b</color>c", "a[red]bc"},
        {"<color=#8D5A2D><size=-5>b", "[coloured15]b"},
        {"<size=36>a</size><size=120%>b</size><size=+4>c", "[36]a[24]bc"},
        {"<size=30>a<size=50%>b</size>c</size>d", "[30]a[10]b[30]cd"},
        {"<COLOR=\"red\">a<color=lost>b", "[red]ab"},
        {"<s>9</s> <link=\"map\">here</link>.", "[struck]9 [to map]here."},
        {"a<br>b\n<align=\"right\">c</align>", "a\nb\n[right]c"},
        {"1 < 2 > 0, <3, <b>, <color=>", "1 < 2 > 0, <3, <b>, <color=>"},
        {"<size=nan>a<size=1e30>b<size=x>c", "abc"},
        {"</color></size>a<", "a<"},
        {PlainText("<size=99>Ann\x03<s>") + "<s>!", "<size=99>Ann<s>[struck]!"},
        {"<color=" + PlainText("red>"), "<color=red>"},
        {"\xff\xc0\x80 ok", "\uFFFD\uFFFD ok"},
    };
    for (const auto& [source, expected] : cases) CHECK(Describe(source) == expected);
    CHECK(Describe("<s>a", false) == "<s>a");
}

TEST_CASE("line breaks follow the rules of both languages") {
    Fonts fonts(BuiltFolder + "/fonts");
    CHECK(Lines(fonts, "Sell it dear, or keep it", 120) == "Sell it dear, |or keep it");
    CHECK(Lines(fonts, "一二三四，五", 80) == "一二三|四，五");
    CHECK(Lines(fonts, "一二三（四五）", 85) == "一二三|（四五）");
    CHECK(Lines(fonts, "售价¥12'500。", 100) == "售价|¥12'500。");
    CHECK(Lines(fonts, "(year 5, -¥13'371)", 125) == "(year 5, |−¥13'371)");
    CHECK(Lines(fonts, "Your lease ends on 31 Dec, or you give it back", 200) ==
          "Your lease ends on |31 Dec, or you |give it back");
    CHECK(Lines(fonts, "犯错也一样快", 85) == "犯错|也一样快");
    CHECK(Lines(fonts, "欢迎女士们来到第48年", 85) == "欢迎|女士们|来到|第48年");
    CHECK(Lines(fonts, "拍卖开始先想好价", 145) == "拍卖开始|先想好价");  // no line may consist of a single character
    CHECK(Lines(fonts, "Wwwwwww", 100) == "Wwwwww|w");                    // a word longer than the line is divided
    for (const auto& [text, expected] :
         {std::pair{"点一下这张单子，看看我造了什么。看是不要钱的。",
                    "点一下这张单子，看看我造了什么。|看是不要钱的。"},
          {"头一块白送。往后买地的钱，都用来造我的雕像。", "头一块白送。往后买地的钱，|都用来造我的雕像。"},
          {"来镇公所拿我的锦囊吧！是在火车上梦见的。我可从没坐过火车。",
           "来镇公所拿我的锦囊吧！|是在火车上梦见的。我可从没坐过火车。"},
          {"点井架下面的钻头，它的管道就能钻穿石头。", "点井架下面的钻头，|它的管道就能钻穿石头。"}}) {
        CHECK(Lines(fonts, text, 385) == expected);  // lines end after punctuation rather than within a clause
    }
    for (const auto& [text, width, expected] : {std::tuple{"可能低上好几个月才再涨", 180, "可能低上好几个月|才再涨"},
                                                {"马儿都赞成，我一匹一匹问过。", 240, "马儿都赞成，|我一匹一匹问过。"},
                                                {"最后总共20或22点", 120, "最后总共|20或22点"},
                                                {"抽上来的油都归镇长了", 130, "抽上来的油|都归镇长了"},
                                                {"管道也要到4月20日才够得着", 170, "管道也要到|4月20日才够得着"}}) {
        CHECK(Lines(fonts, text, static_cast<float>(width)) == expected);  // phrases stay together
    }
    const char* question = "How shall the town know you? Names are short.";
    CHECK(Lines(fonts, question, 385) == "How shall the town know you? Names |are short.");
    CHECK(Lines(fonts, question, 385, TextSide::Centre) == "How shall the town know |you? Names are short.");
    const std::string prose = "“记住我的话，”镇长说：“那片（很大的）草地下面有石油！”谁出价12'500，谁就能开钻……真的？";
    for (float width = 45; width < 900; width += 7) {
        const std::u32string lines = Base::ToLetters(Lines(fonts, prose, width));
        for (size_t end = lines.find(U'|'); end != std::u32string::npos; end = lines.find(U'|', end + 1)) {
            CAPTURE(ToText(lines.substr(end - 1, 3)));
            CHECK(MayStartLine(lines.at(end + 1)));
            CHECK(std::u32string_view(U"“（").find(lines.at(end - 1)) == std::u32string_view::npos);
        }
    }
}

TEST_CASE("labels determine their size and shrink to fit their box") {
    Game game;
    Node& canvas = game.App.OpenEmptyScene("text").GetRoot().AddChild();
    canvas.Add<Canvas>();
    const auto widthOf = [&](const char* text) { return AddLabel(canvas, {}, text).GetPreferredSize().X; };
    CHECK(widthOf("买“石油”吧") ==
          doctest::Approx(widthOf("买一石油一吧")));  // quotes have full width, like all Chinese punctuation
    CHECK(widthOf("“买，”说") == doctest::Approx(widthOf("买，一说") + widthOf("一") / 2));
    CHECK(widthOf("（油）：一") == doctest::Approx(widthOf("（油）一") + widthOf("一") / 2));
    CHECK(widthOf("“oil”") < widthOf("一oil一"));
    for (const char* text : {"Buy the <size=150%>refinery</size> now", "现在就<size=150%>购买</size>炼油厂"}) {
        Label& label = AddLabel(canvas, {{0, 0}, {600, 100}}, text);
        const Vec2 whole = label.GetPreferredSize();
        CHECK(label.Fits());
        CHECK(label.GetPreferredSize(whole.X) == whole);  // the text fits into its own preferred width
        const Vec2 narrow = label.GetPreferredSize(whole.X * 0.6f);
        CHECK(narrow.X <= whole.X * 0.6f);
        CHECK(narrow.Y > whole.Y * 1.5f);

        label.GetNode().SetSize({whole.X / 2, whole.Y});
        CHECK_FALSE(label.Fits());
        label.AutoSize = true;
        CHECK(label.Fits());
        CHECK(label.GetShownSize() > label.FontSize * 0.3f);
        CHECK(label.GetShownSize() < label.FontSize);
        label.MinFontSize = 30;
        CHECK_FALSE(label.Fits());
        label.GetNode().SetSize({2000, 500});
        label.MaxFontSize = 72;
        CHECK(label.GetShownSize() == 72);
    }
}

TEST_CASE("an outline doesn't change the spacing") {
    Game game;
    Node& canvas = game.App.OpenEmptyScene("text").GetRoot().AddChild();
    canvas.Add<Canvas>();
    for (const auto& [text, gaps] : {std::pair{"Challenge", 0}, {"Challenge of the day", 3}}) {
        Label& label = AddLabel(canvas, {}, text);
        const float plain = label.GetPreferredSize().X;
        label.Outline = 3;
        CHECK(label.GetPreferredSize().X == doctest::Approx(plain + 3 * static_cast<float>(gaps)));
    }
}

TEST_CASE("a line can have text at both ends, and links can be clicked") {
    Game game;
    Node& canvas = game.App.OpenEmptyScene("text").GetRoot().AddChild();
    canvas.Add<Canvas>();
    Label& label = AddLabel(canvas, {{0, 0}, {400, 40}},
                            "<align=\"left\"><link=size>640x360</link><line-height=0.001>\n"
                            "<align=\"right\"><link=ratio>16:9</link><line-height=1em>");
    CHECK(label.GetPreferredSize(400).Y == doctest::Approx(40).epsilon(0.01));
    const std::vector<Label::Link> links = label.GetLinks();
    REQUIRE(links.size() == 2);
    CHECK((links[0].Id == "size" && links[0].Area.Contains({20, 20}) && !links[0].Area.Contains({200, 20})));
    CHECK((links[1].Id == "ratio" && links[1].Area.Contains({390, 20}) && !links[1].Area.Contains({200, 20})));
}

TEST_CASE("all text styles, in both languages") {
    Game game(true);
    Node& canvas = game.App.OpenEmptyScene("text").GetRoot().AddChild();
    canvas.Add<Canvas>();
    float top = 1060;
    for (const char* text : {"The Land Auction", "土地拍卖会"}) {
        Label& heading = AddLabel(canvas, Rect::At({40, top - 140}, {900, 140}), text);
        heading.Font = "heading";
        heading.FontSize = 100;
        heading.Gradient = {{1, 0.9f, 0.6f, 1}, {0.9f, 0.5f, 0.1f, 1}};
        heading.Outline = 4;
        heading.OutlineColor = {0.6f, 0.2f, 0.1f, 1};
        heading.Shadow = {0, -6};
        heading.ShadowColor = {0.3f, 0.4f, 0.5f, 1};
        Label& turned = AddLabel(canvas, Rect::At({1000, top - 140}, {860, 100}), text);
        turned.Font = "readable";
        turned.GetNode().SetAngle(5);
        turned.FontSize = 60;
        top -= 160;
    }
    for (const char* text :
         {"“Mark my words,” said the mayor, “there’s <color=red>oil</color> under that "
          "<size=150%>meadow</size>.” <s>$900</s> $12'500, é Ñ ß Ж",
          "“记住我的话，”镇长说，“那片<size=150%>草地</size>下面有<color=red>石油</color>。”<s>¥900</s> ¥12'500"}) {
        Label& prose = AddLabel(canvas, Rect::At({40, top - 330}, {1840, 330}), text);
        prose.FontSize = 70;
        prose.Align = TextSide::Left;
        top -= 350;
    }
    game.Hand.Step();
    CheckPicture(game.App.Renderer.Capture(), "engine/text");
}

TEST_CASE("text is drawn correctly after a full atlas, a lost graphics context and zooming") {
    Game game(true);
    Node& canvas = game.App.OpenEmptyScene("text").GetRoot().AddChild();
    canvas.Add<Canvas>();
    Label& label = AddLabel(canvas, {{100, 300}, {1800, 800}}, "The Land Auction 土地拍卖会");
    label.FontSize = 100;
    label.Outline = 4;
    game.Hand.Step();
    const Picture sharp = game.App.Renderer.Capture();
    const Picture empty(sharp.Width, sharp.Height);
    CHECK(Picture::Difference(sharp, empty, 0.5) > 0.02);

    label.GetNode().SetScale(1.37f);
    game.Hand.Step();
    label.GetNode().SetScale(1);
    game.Hand.Step(3);
    const uint64_t drawn = game.App.Renderer.GetDevice().DrawnFrames;
    game.Hand.Step(3);
    CHECK(game.App.Renderer.GetDevice().DrawnFrames == drawn);
    CHECK(Picture::Difference(game.App.Renderer.Capture(), sharp) == 0);

    Fonts& fonts = game.App.Fonts;
    const uint32_t generation = fonts.GetGeneration();
    for (uint32_t id = 100; id < 1200 && fonts.GetGeneration() == generation; ++id) {
        fonts.GetPicture({.Face = 1, .Id = id, .Size = 1200});
        if (id % 50 == 0) game.Hand.Step();
    }
    CHECK(fonts.GetGeneration() != generation);
    CHECK(Picture::Difference(game.App.Renderer.Capture(), sharp) == 0);
    game.App.Renderer.Rebuild();
    game.Hand.Step();
    CHECK(Picture::Difference(game.App.Renderer.Capture(), sharp) == 0);
}

TEST_CASE("without fonts the game continues without text or errors") {
    AppOptions options = Game::Options(false, std::filesystem::temp_directory_path() / "gushmere-no-fonts");
    options.FontFolder = "/nowhere";
    int lines = 0;
    Base::ConfigureLogging([&](auto, auto) { ++lines; }, Base::LogLevel::Warn);
    App app(options);
    Node& canvas = app.OpenEmptyScene("text").GetRoot().AddChild();
    canvas.Add<Canvas>();
    Label& label = AddLabel(canvas, {{0, 0}, {100, 100}}, "Hello<br>世界");
    app.Step(0.02f);
    CHECK(label.GetPreferredSize().X == 0);
    Base::ConfigureLogging({}, Base::LogLevel::Warn);
    CHECK(lines == 1);
}
