#include "engine/ui/List.hpp"

#include <algorithm>

#include "engine/app/Guard.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(List);

void List::Show(size_t newCount, Fill newFill) {
    count = newCount;
    fill = std::move(newFill);
    Refill();
}

void List::Refill() {
    for (const auto& row : rows) {
        if (row && row->GetNode().IsActive() && row->Index < count) FillRow(*row, row->Index);
    }
    MakeRows();
    Place();
    MoveTo(GetOffset());
}

ListRow* List::GetRow(size_t index) const {
    for (const auto& row : rows) {
        if (row && row->Index == index && row->GetNode().IsActive()) return row.Get();
    }
    return nullptr;
}

void List::ScrollToRow(size_t index, float seconds) {
    const auto line = static_cast<float>(index / static_cast<size_t>(std::max(1, PerLine)));
    if (const ListRow* row = GetRow(index); row && RowsDiffer) {
        return ScrollTo(-Along(row->GetNode().GetPosition()) * (Sideways ? -1.f : 1.f), seconds);
    }
    ScrollTo(line * GetStep(), seconds);
}

void List::FillRow(ListRow& row, size_t index) {
    row.StopListening();
    if (row.Index != index || row.GetNode().GetId().empty()) row.GetNode().SetId(std::to_string(index));
    row.Index = index;
    row.GetNode().SetActive(true);
    CallGuarded("filling a row", [&] { fill(row, index); });
}

// Creates and fills a row for each visible index. Rows that are no longer visible are reused.
void List::MakeRows() {
    if (!content) return;
    const size_t perLine = static_cast<size_t>(std::max(1, PerLine));
    const size_t shown = fill ? count : 0;
    size_t first = 0, end = shown;
    if (!RowsDiffer && !FitsContent && rowLength > 0) {
        const float from = GetOffset() - GetMargin(), view = Along(GetNode().GetRect().Size());
        first = std::min(shown, static_cast<size_t>(std::max(0.f, std::floor(from / GetStep()))) * perLine);
        end = std::min(shown, static_cast<size_t>(std::max(0.f, std::ceil((from + view) / GetStep()))) * perLine);
    }
    std::erase_if(rows, [](const auto& row) { return !row; });
    size_t there = 0;
    for (const auto& row : rows) {
        Node& node = row->GetNode();
        if (!node.IsActive()) continue;
        const bool isSeen = row->Index >= first && row->Index < end;
        if (!isSeen) node.SetActive(false);
        there += isSeen;
    }
    if (there == end - first) return;
    for (size_t index = first; index < end; ++index) {
        if (GetRow(index)) continue;
        const auto spare = std::find_if(rows.begin(), rows.end(), [&](const auto& row) {
            return !row->GetNode().IsActive() && row->GetNode().GetParent() == content.Get();
        });
        if (spare != rows.end()) {
            FillRow(**spare, index);
            continue;
        }
        Node& node = content->AddTemplate(RowTemplate);
        rows.emplace_back(node.Add<ListRow>());
        const bool isFirst = rowLength == 0;
        if (isFirst) rowLength = std::max(1.f, Along(node.GetSize()));
        FillRow(*rows.back(), index);
        // The length of a row is only known once a row exists. After creating the first one, lays out the list again.
        if (isFirst && !RowsDiffer && !FitsContent) return MakeRows();
    }
}

void List::Place() {
    if (!content) return;
    const size_t perLine = static_cast<size_t>(std::max(1, PerLine));
    const auto lines = static_cast<float>((count + perLine - 1) / perLine);
    float length = lines > 0 ? lines * GetStep() - Gap : 0;
    if (RowsDiffer) {
        std::sort(rows.begin(), rows.end(),
                  [](const auto& a, const auto& b) { return (a ? a->Index : SIZE_MAX) < (b ? b->Index : SIZE_MAX); });
        length = 0;
    }
    for (const auto& row : rows) {
        if (!row || !row->GetNode().IsActive() || row->GetNode().GetParent() != content.Get()) continue;
        Node& node = row->GetNode();
        float from = GetMargin() + static_cast<float>(row->Index / perLine) * GetStep();
        const Vec2 size = node.GetSize();
        if (RowsDiffer) {
            from = length + (length > 0 ? Gap : 0);
            length = from + Along(size);
        }
        node.SetPivot(Sideways ? Vec2{0, 0.5f} : Vec2{0.5f, 1});
        if (perLine == 1) {
            node.SetAnchors(Sideways ? Vec2{0, 0} : Vec2{0, 1}, Sideways ? Vec2{0, 1} : Vec2{1, 1});
            node.SetSize(Sideways ? Vec2{size.X, 0} : Vec2{0, size.Y});
            node.SetPosition(Sideways ? Vec2{from, 0} : Vec2{0, -from});
        } else {
            const float side = Sideways ? size.Y : size.X;
            const float over =
                (static_cast<float>(row->Index % perLine) - static_cast<float>(perLine - 1) / 2) * (side + Gap);
            node.SetAnchors(Sideways ? Vec2{0, 0.5f} : Vec2{0.5f, 1}, Sideways ? Vec2{0, 0.5f} : Vec2{0.5f, 1});
            node.SetPosition(Sideways ? Vec2{from, -over} : Vec2{over, -from});
        }
    }
    length += 2 * GetMargin();
    const Vec2 size = content->GetSize();
    content->SetSize(Sideways ? Vec2{length, size.Y} : Vec2{size.X, length});
    if (!FitsContent) return;
    const float missing = length - Along(GetNode().GetRect().Size());
    GetNode().SetSize(GetNode().GetSize() + (Sideways ? Vec2{missing, 0} : Vec2{0, missing}));
}

void List::LateUpdate() {
    ScrollArea::LateUpdate();
    MakeRows();
}

void List::Layout() { Place(); }

}  // namespace Engine
