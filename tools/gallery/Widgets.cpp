/*
 * Places widgets from layout templates on a page and can hold a control in a chosen state without
 * a pointer.
 */
#include "tools/gallery/Widgets.hpp"

#include "engine/text/Label.hpp"

using namespace Engine;

namespace {

class Posed : public Component {
public:
    int State = 0;
    void Start() override {
        Control& control = GetNode().Require<Control>();
        // State is an index into StateNames. States 1 and 2 raise the control's own events, and 0
        // leaves it as it is.
        control.Interactable = State != 3;
        if (State == 1) control.Entered.Raise(control, {});
        if (State == 2) control.Pressed.Raise(control, {});
    }
};

}  // namespace

Node& Gallery::AddWidget(Node& page, std::string_view layout, Vec2 place, std::string_view text) {
    Node& node = page.AddTemplate("widgets/" + std::string(layout));
    node.SetAnchors({0, 0}, {0, 0});
    // The pivot is at half height, so widgets of different heights line up along one y.
    node.SetPivot({0, 0.5f});
    node.SetPosition(place);
    if (!text.empty()) node.Find<Label>("label")->Text = text;
    return node;
}

Node& Gallery::AddPanel(Node& page, const Rect& area) {
    Node& panel = AddWidget(page, "panel", {});
    // Replaces the placement from AddWidget, so that area.Min is the lower left corner.
    panel.SetPivot({0, 0});
    panel.SetPosition(area.Min);
    panel.SetSize(area.Size());
    return panel;
}

void Gallery::Pose(Node& widget, int state) {
    widget.Add<Posed>([&](Posed& posed) { posed.State = state; });
}
