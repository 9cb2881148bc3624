#include "client/publisher/PageLinks.hpp"

#include "client/publisher/HalvaneWrapper.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(PageLinks);

void PageLinks::Created() {
    Listen(GetNode().Require<Engine::Touchable>().Clicked, [this](auto&, const Engine::PointerEvent& event) {
        const std::string page(GetNode().Require<Engine::Label>().GetLink(GetNode().FromPixels(event.Position)));
        if (!page.empty()) HalvaneWrapper::Instance()->Start(page, "", "");
    });
}

}  // namespace Gushmere::Client
