#include "engine/ui/Stack.hpp"

#include <algorithm>

#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Engine {

ENGINE_COMPONENT(Stack);
ENGINE_COMPONENT(FitText);

void Stack::Layout() {
    Node& node = GetNode();
    placed.clear();
    for (size_t i = 0; i < node.ChildCount(); ++i) {
        Node& child = node.GetChild(i);
        if (child.IsActive() && child.GetAnchorMin() == child.GetAnchorMax()) placed.push_back(&child);
    }
    // "Along" is the axis in which the children follow one another, "across" the axis at right angles to it.
    const bool isColumn = Direction == Way::Down || Direction == Way::Up;
    const auto along = [&](Vec2 size) { return isColumn ? size.Y : size.X; };
    const auto across = [&](Vec2 size) { return isColumn ? size.X : size.Y; };
    const auto vec = [&](float a, float b) { return isColumn ? Vec2{b, a} : Vec2{a, b}; };
    const auto sizeOf = [](const Node& child) { return child.GetSize() * child.GetScale(); };

    const size_t perLine = static_cast<size_t>(std::max(1, PerLine));
    const size_t lines = (placed.size() + perLine - 1) / perLine;
    Vec2 cell;  // the size of all cells, which is that of the largest child
    float length = 0;
    for (const Node* child : placed) {
        const Vec2 size = sizeOf(*child);
        cell = {std::max(cell.X, size.X), std::max(cell.Y, size.Y)};
        length += along(size);
    }
    if (PerLine > 0) length = along(cell) * static_cast<float>(lines);
    if (lines > 1) length += Gap * static_cast<float>(lines - 1);
    const float width = across(cell) * static_cast<float>(perLine) + Gap * static_cast<float>(perLine - 1);
    const Vec2 margin = Padding.Min + Padding.Max;
    const Vec2 wanted = vec(length, width) + margin;
    const Vec2 now = node.GetRect().Size();
    const bool fitsX = isColumn ? FitsWidth : FitsLength, fitsY = isColumn ? FitsLength : FitsWidth;
    node.SetSize(node.GetSize() + Vec2{fitsX ? wanted.X - now.X : 0, fitsY ? wanted.Y - now.Y : 0});

    const Rect inner{node.GetRect().Min + Padding.Min, node.GetRect().Max - Padding.Max};
    const float room = along(inner.Size()), breadth = across(inner.Size());
    const auto share = [](Side side) { return side == Side::Middle ? 0.5f : side == Side::End ? 1.f : 0.f; };
    const bool isForward = Direction == Way::Right || Direction == Way::Up;
    float start = (room - length) * share(Along);
    for (size_t i = 0; i < placed.size(); ++i) {
        Node& child = *placed[i];
        if (Across == Side::Stretch && PerLine <= 0) {
            const Vec2 size = child.GetSize();
            child.SetSize(isColumn ? Vec2{breadth / child.GetScale().X, size.Y}
                                   : Vec2{size.X, breadth / child.GetScale().Y});
        }
        const Vec2 size = sizeOf(child);
        float from = start, over = (breadth - across(size)) * share(Across);
        float taken = along(size);
        if (PerLine > 0) {
            const float column = static_cast<float>(i % perLine) * (across(cell) + Gap);
            // Columns count from the left, rows from the top.
            const float left = (breadth - width) * share(Across) + column;
            over = (isColumn ? left : breadth - left - across(cell)) + (across(cell) - across(size)) / 2;
            taken = along(cell);
            from += (taken - along(size)) / 2;
        }
        const float low = isForward ? from : room - from - along(size);
        const Vec2 corner = vec(low, over) + Padding.Min;
        child.SetAnchors({0, 0}, {0, 0});
        child.SetPosition(corner + size * child.GetPivot());
        if (PerLine <= 0 || i % perLine == perLine - 1) start += taken + Gap;
    }
}

void FitText::Layout() {
    Node& node = GetNode();
    Label* label = Text ? Text.Get() : node.Get<Label>();
    if (!label) return;
    Vec2 size = label->GetPreferredSize(0);
    const float widest = Width ? MaxWidth : label->GetNode().GetRect().Width();
    if (widest > 0 && size.X > widest) size = label->GetPreferredSize(widest);
    size.X = std::max(size.X, MinWidth);
    const Vec2 change = Vec2{std::ceil(size.X), std::ceil(size.Y)} + Margin - node.GetRect().Size();
    node.SetSize(node.GetSize() + Vec2{Width ? change.X : 0, Height ? change.Y : 0});
}

}  // namespace Engine
