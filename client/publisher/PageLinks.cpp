#include "client/publisher/PageLinks.hpp"

#include "client/publisher/HalvaneWrapper.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(PageLinks);

void PageLinks::Created() {
    if (!Open) Open = [](const std::string& page) { HalvaneWrapper::Instance()->Start(page, "", ""); };
}

// Replaces the buttons when the text has changed, for example with the language.
void PageLinks::LateUpdate() {
    std::vector<Label::Link> now = GetNode().Require<Label>().GetLinks();
    if (now == links) return;
    links = std::move(now);
    for (const auto& button : buttons) button->Destroy();
    buttons.clear();
    for (const Label::Link& link : links) {
        Node& node = GetNode().AddChild(link.Id);
        node.SetSize(link.Area.Size());
        node.SetPosition(link.Area.Centre() - GetNode().GetRect().Centre());
        Listen(node.Add<Button>().Clicked, [this, page = link.Id] { Open(page); });
        buttons.emplace_back(node);
    }
}

}  // namespace Gushmere::Client
