#pragma once
#include <functional>

#include "engine/ui/ScrollArea.hpp"

namespace Engine {

// One row of a List. Rows are used again as the list scrolls; what Listen began ends before a row is filled anew.
class ListRow : public Component {
public:
    size_t Index = 0;
    // A component inside the row, or of the row itself for "."; throws if it isn't there.
    template <class T>
    T& Get(std::string_view id) const {
        const Node* node = id == "." ? &GetNode() : GetNode().Find(id);
        if (!node) throw std::runtime_error("a row has no \"" + std::string(id) + "\"");
        return node->Require<T>();
    }
};

// Repeated rows, one below the other or as a grid, which scroll when there are too many. Only those in sight exist. A
// row's node is named after its number, so a test clicks "offers/2/bid".
//
//   offers->Show(auctions.size(), [this](ListRow& row, size_t i) {
//       row.Get<Label>("name").Text = auctions[i].Name;
//       row.Listen(row.Get<Button>("bid").Clicked, [this, i] { Bid(i); });
//   });
class List : public ScrollArea {
public:
    using Fill = std::function<void(ListRow& row, size_t index)>;

    GUSHMERE_DERIVED_MEMBERS(ScrollArea, (std::string, RowTemplate),  // a layout, e.g. "widgets/list_row"
                             (float, Gap), (int, PerLine, 1),  // more for a grid; each row keeps its own width then
                             (bool, RowsDiffer),               // in length: each keeps its own, and all exist
                             (bool, FitsContent))              // the list becomes as long as its rows and never scrolls

    void Show(size_t count, Fill fill);
    void Refill();  // the same rows, whose contents changed
    size_t GetCount() const { return count; }
    ListRow* GetRow(size_t index) const;  // null while it is out of sight
    void ScrollToRow(size_t index, float seconds = 0);
    float GetRowsLength(size_t rows) const { return rows > 0 ? static_cast<float>(rows) * GetStep() - Gap : 0; }

    void LateUpdate() override;
    void Layout() override;

protected:
    virtual float GetMargin() const { return 0; }  // before the first row and after the last
    float GetStep() const { return rowLength + Gap; }

private:
    void MakeRows();
    void FillRow(ListRow& row, size_t index);
    void Place();

    Fill fill;
    size_t count = 0;
    std::vector<Handle<ListRow>> rows;  // in no order
    float rowLength = 0;
};

}  // namespace Engine
