/*
 * Rebuilds the draw list of the app's scenes and searches it for unreadable texts and unusable
 * buttons. Look walks the sorted list once, checking buttons and reading labels on the way, and
 * then compares the collected labels in pairs. Findings go through Tell into `wrong`, which is
 * emptied at the start of each Look. The position in the list tells what is drawn on top, so the
 * indexes kept in Text are valid only until the list is rebuilt.
 */
#include "tools/gallery/game/Inspector.hpp"

#include <algorithm>
#include <cmath>
#include <regex>

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/AuctionScroll.hpp"
#include "client/hud/DepthMarks.hpp"
#include "client/mpcampaign/cinematic/EndGameCinematics.hpp"
#include "client/screens/map/Pawn.hpp"
#include "client/town/cards/InventionScroll.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/ScrollArea.hpp"

namespace Gallery {

namespace {

bool IsCutOff(const Engine::Rect& whole, const Engine::Rect& seen) {
    // Tolerance in pixels for each direction: of a text 100 wide, 97 visible pixels pass and 96
    // count as cut off.
    constexpr float Little = 3;
    return seen.Width() < whole.Width() - Little || seen.Height() < whole.Height() - Little;
}

// Walks up the parents until it meets `top` or runs out of them. A node counts as below itself.
bool IsBelow(const Engine::Node& node, const Engine::Node& top) {
    const Engine::Node* at = &node;
    while (at && at != &top) at = at->GetParent();
    return at != nullptr;
}

// Returns whether a node may extend beyond the window, as maps, shafts, rolling credits, departing figures and
// half-open scrolls do.
bool CanExceedWindow(const Engine::Node& node) {
    using namespace Gushmere::Client;
    const auto* ending = node.GetInParents<EndGameCinematics>();
    // Within the ending, this exempts just the credits. Its other texts are still checked unless a
    // parent listed below exempts them.
    if (ending && IsBelow(node, *ending->creditsRoot)) return true;
    return node.GetInParents<EndGameRide>() || node.GetInParents<ProvinceMap>() || node.GetInParents<Pawn>() ||
           node.GetInParents<DepthCheckpointDisplay>() || node.GetInParents<AuctionScroll>() ||
           node.GetInParents<InventionScroll>();
}

}  // namespace

std::map<std::string, std::string> Inspector::Look() {
    list.Clear();
    app.ForEachScene([this](Engine::Scene& scene) { list.Add(scene); });
    // Must come before the loop: CheckButton and IsCovered treat items with a higher index as
    // lying on top.
    list.Sort();
    wrong.clear();
    std::vector<Text> texts;
    for (size_t i = 0; i < list.Items.size(); ++i) {
        const auto& item = list.Items[i];
        // An item that is off screen or drawn into a target has no useful place in the window. Its
        // label is still read, but with an empty box, so the checks of wording apply and those of
        // size and position don't.
        const bool isFlat = item.OnScreen && !item.From->Target;
        if (item.Touched && isFlat) CheckButton(i);
        auto* label = dynamic_cast<Engine::Label*>(item.Drawn);
        // The two factors multiply: an opacity of 0.95 and a tint of 0.9 give 0.855, so that label
        // is skipped as too faint.
        if (!label || item.Opacity * label->Tint.A < 0.9f || label->Text.empty()) continue;
        const Engine::Rect whole = isFlat ? FindBox(item) : Engine::Rect{};
        const Engine::Rect box = item.Clipped ? whole.Intersection(item.Clip) : whole;
        // Skip labels outside the window, such as those of closed panels.
        if (isFlat && box.Intersection(GetWindow()).IsEmpty()) continue;
        Read(*label, box);
        // Compares the text before and after clipping. Scroll areas cut their texts as a matter of
        // course, so those aren't reported.
        if (IsCutOff(whole, box) && !label->GetNode().GetInParents<Engine::ScrollArea>() &&
            !CanExceedWindow(label->GetNode())) {
            Tell("a text is cut off", label->GetNode(), label->Text, box);
        }
        if (isFlat) texts.push_back({label, box, i});
    }
    for (size_t a = 0; a < texts.size(); ++a) {
        // The labels were collected in draw order and b is greater than a, so the first argument
        // is the lower one, as Compare expects.
        for (size_t b = a + 1; b < texts.size(); ++b) Compare(texts[a], texts[b]);
    }
    return wrong;
}

void Inspector::Read(Engine::Label& label, const Engine::Rect& box) {
    const auto tell = [&](const char* what) { Tell(what, label.GetNode(), label.Text, box); };
    if (label.Text.find("MISSING KEY") != std::string::npos) tell("a text is missing");
    if (label.Text.find("@{") != std::string::npos || label.Text.find("#{") != std::string::npos) {
        tell("a text has an empty place");
    }
    const bool isChinese = Gushmere::Client::Localization::LanguageName == "chinese";
    // The first pattern finds a single three-byte UTF-8 character from U+4000 to U+9FFF, which
    // includes the common Chinese ones. The second needs four words in a row, so short names in
    // Latin letters pass: "press any key" doesn't match, "press any key now" does.
    static const std::regex Chinese("[\xe4-\xe9][\x80-\xbf][\x80-\xbf]"), English("([a-z']+ ){3}[a-z']+");
    const bool isChoice = label.Text == "中文";  // the names of languages are never translated
    const bool isLicense = label.GetNode().GetId() == "licenseTextObject";
    // Searches for the language that isn't selected: English sentences in the Chinese game, and
    // Chinese characters in the others.
    if (expectsOneLanguage && !isChoice && !isLicense && std::regex_search(label.Text, isChinese ? English : Chinese)) {
        tell("a text is in another language");
    }
    if (!box.IsEmpty() && !label.Fits()) tell("a text doesn't fit");
    // The box is already clipped here, so what a clip hides isn't counted as leaving the window.
    if (IsCutOff(box, box.Intersection(GetWindow())) && !CanExceedWindow(label.GetNode()))
        tell("a text leaves the window");
}

// Checks that an enabled button is visible and can be clicked.
void Inspector::CheckButton(size_t place) {
    const auto& item = list.Items[place];
    const auto* button = dynamic_cast<const Engine::Button*>(item.Touched);
    if (!button || !button->Interactable || !item.TakesTouch || item.Opacity < 0.9f) return;
    const Engine::Transform& there = item.At->GetTransform();
    // Converts the hit rectangle from the node's own space to window pixels, where it can be
    // compared with the clip and the window.
    const Engine::Rect whole = there.Around(button->GetHitRect());
    const Engine::Rect box = item.Clipped ? whole.Intersection(item.Clip) : whole;
    const Engine::Rect seen = box.Intersection(GetWindow());
    if (seen.IsEmpty()) return;  // skips buttons outside the window, such as those of closed panels
    const auto tell = [&](const char* what, const std::string& more) { Tell(what, *item.At, more, whole); };
    constexpr float Most = 0.7f;
    // At least 70 percent must be visible in both directions: a button 200 pixels wide passes with
    // 140 in the window and fails with 139. The clipped box is the measure, so clipping alone
    // isn't reported.
    if (seen.Width() < Most * box.Width() || seen.Height() < Most * box.Height()) {
        if (!CanExceedWindow(*item.At)) tell("a button leaves the window", "");
    }
    for (size_t i = 0; i < item.At->ChildCount(); ++i) {
        const Engine::Node& child = item.At->GetChild(i);
        const auto* words = child.Get<Engine::Label>();
        if (child.GetId() == "label" && child.IsActive() && words && words->Text.empty())
            tell("a button says nothing", "");
    }
    std::string thief;
    // Starts after the button, since items before it lie underneath. The button's own children are
    // skipped because they belong to it.
    for (size_t i = place + 1; i < list.Items.size(); ++i) {
        const auto& other = list.Items[i];
        if (!other.OnScreen || IsBelow(*other.At, *item.At)) continue;
        const Engine::Transform& its = other.At->GetTransform();
        const Engine::Rect area = other.Drawn ? other.Drawn->GetBounds() : other.Touched->GetHitRect();
        // Tests just the centre of the button. Moving that point into the other node's space gives
        // an exact answer for rotated nodes too, which a box around them wouldn't.
        if (!area.Contains(its.Inverse() * whole.Centre())) continue;
        // Returns even if a thief was already found further down, because a button under something
        // visible isn't expected to react.
        if (other.Drawn && other.Opacity * other.Drawn->Tint.A > 0.05f) return;  // a visible popup covers the button
        // A wide node covers the screen to block all buttons on purpose.
        const bool isWide = its.Around(area).Width() > GetWindow().Width() / 2;
        // Touched is tested first because Drawn may be null for such an item. An item needs at
        // least one of the two, here and where its area is chosen.
        const bool takes = other.TakesTouch && (other.Touched || other.Drawn->BlocksTouch);
        // Later items replace earlier ones, so the topmost thief is named.
        if (takes && !isWide) thief = other.At->GetPath();
    }
    if (!thief.empty()) tell("something unseen lies over a button", thief);
}

void Inspector::Compare(const Text& low, const Text& high) {
    const Engine::Rect both = low.Box.Intersection(high.Box);
    // Ignores overlaps less than 4 pixels wide or 6 high, where the boxes barely touch.
    if (both.Width() < 4 || both.Height() < 6 || CanExceedWindow(low.Label->GetNode())) return;
    // With orders 3 and 8, items 4 to 7 can hide the lower text and items from 9 up can hide the
    // upper one. In either case the two aren't seen together at this spot.
    if (IsCovered(low, high.Order, both) || IsCovered(high, list.Items.size(), both)) return;
    Tell("a text lies over another", low.Label->GetNode(), low.Label->Text + " / " + high.Label->Text, both);
}

// Returns whether an item with a draw order below `end` covers the text at `where`.
bool Inspector::IsCovered(const Text& text, size_t end, const Engine::Rect& where) const {
    for (size_t i = text.Order + 1; i < end; ++i) {
        const auto& item = list.Items[i];
        // Labels don't count as covers, nor do items less than half opaque, as a text can still be
        // seen through them.
        const bool isText = dynamic_cast<const Engine::Label*>(item.Drawn) != nullptr;
        if (!item.OnScreen || !item.Drawn || isText || item.Opacity * item.Drawn->Tint.A < 0.5f) continue;
        if (item.Clipped && !item.Clip.Contains(where.Centre())) continue;
        if (item.Drawn->GetBounds().Contains(item.At->GetTransform().Inverse() * where.Centre())) return true;
    }
    return false;
}

void Inspector::Tell(const std::string& what, const Engine::Node& node, const std::string& text,
                     const Engine::Rect& box) {
    const auto name = [](const Engine::Rect& area) {
        std::string all;
        for (const float one : {area.Min.X, area.Min.Y, area.Max.X, area.Max.Y})
            all += " " + std::to_string(std::lround(one));
        return all;
    };
    // The key joins problem and path, so a repeat at the same node overwrites the earlier entry.
    // The value reads like "Drill, at 10 20 110 60 of 0 0 1920 1080", with left, bottom, right and
    // top for both rectangles.
    wrong[what + ": " + node.GetPath()] = text + ", at" + name(box) + " of" + name(GetWindow());
}

Engine::Rect Inspector::GetWindow() const {
    return {{0, 0}, {static_cast<float>(app.Screen.Width), static_cast<float>(app.Screen.Height)}};
}

// Returns the visible part of an item, in pixels.
Engine::Rect Inspector::FindBox(const Engine::DrawItem& item) {
    // Draws the item alone into a scratch frame and measures its vertices, so the box follows what
    // is really drawn and not the size of the node. Clearing first keeps the previous item's
    // vertices out of it.
    frame.Clear();
    painter.Begin(frame);
    Engine::DrawPass wide;
    // Far larger than a window, so that a text that sticks out is measured whole and Read can
    // notice it.
    wide.Viewport = {-9999, -9999, 29999, 29999};
    painter.BeginPass(wide);
    painter.BeginGraphic(item.At->GetTransform(), 1, false, {});
    item.Drawn->Draw(painter);
    painter.EndPass();
    if (frame.Vertices.empty()) return {};
    // Starts inside out, so the first vertex sets both corners. Without vertices this box would be
    // nonsense, hence the return above.
    Engine::Rect box{{1e9f, 1e9f}, {-1e9f, -1e9f}};
    for (const auto& corner : frame.Vertices) {
        box.Min = {std::min(box.Min.X, corner.X), std::min(box.Min.Y, corner.Y)};
        box.Max = {std::max(box.Max.X, corner.X), std::max(box.Max.Y, corner.Y)};
    }
    return box;
}

}  // namespace Gallery
