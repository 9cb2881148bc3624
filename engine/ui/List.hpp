#pragma once
#include <functional>

#include "engine/ui/ScrollArea.hpp"

namespace Engine {

// One row of a List. Rows are reused as the list scrolls. All subscriptions of a row end before the row is filled with
// new contents.
class ListRow : public Component {
public:
    size_t Index = 0;
    // Returns a component of the node `id` inside the row, or of the row itself for ".". Throws if there is none.
    template <class T>
    T& Get(std::string_view id) const {
        const Node* node = id == "." ? &GetNode() : GetNode().Find(id);
        if (!node) throw std::runtime_error("a row has no \"" + std::string(id) + "\"");
        return node->Require<T>();
    }
};

// Shows repeated rows in a column or grid, and scrolls if there are too many. Only visible rows exist as nodes. A row's
// node is named after its index, so that a test can click "offers/2/bid".
//
//   offers->Show(auctions.size(), [this](ListRow& row, size_t i) {
//       row.Get<Label>("name").Text = auctions[i].Name;
//       row.Listen(row.Get<Button>("bid").Clicked, [this, i] { Bid(i); });
//   });
class List : public ScrollArea {
public:
    using Fill = std::function<void(ListRow& row, size_t index)>;

    GUSHMERE_DERIVED_MEMBERS(ScrollArea, (std::string, RowTemplate),  // path of a layout, such as "widgets/list_row"
                             (float, Gap), (int, PerLine, 1),  // PerLine: above 1 for a grid, with cells of fixed width
                             (bool, RowsDiffer),   // set if rows have different lengths; all rows then exist as nodes
                             (bool, FitsContent))  // makes the list as long as its rows, so that it never scrolls

    void Show(size_t count, Fill fill);
    void Refill();  // refills the visible rows after their contents have changed
    size_t GetCount() const { return count; }
    ListRow* GetRow(size_t index) const;  // null if the row isn't visible
    void ScrollToRow(size_t index, float seconds = 0);
    float GetRowsLength(size_t rows) const { return rows > 0 ? static_cast<float>(rows) * GetStep() - Gap : 0; }

    void LateUpdate() override;
    void Layout() override;

protected:
    virtual float GetMargin() const { return 0; }  // space before the first row and after the last one
    float GetStep() const { return rowLength + Gap; }

private:
    void MakeRows();
    void FillRow(ListRow& row, size_t index);
    void Place();

    Fill fill;
    size_t count = 0;
    std::vector<Handle<ListRow>> rows;  // the rows that exist as nodes, in no particular order
    float rowLength = 0;
};

}  // namespace Engine
