#include "client/publisher/HalvaneChannelDisplay.hpp"

#include "client/publisher/HalvaneSdkHelper.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(HalvaneChannelDisplay);

void HalvaneChannelDisplay::Update() {
    if (auto* label = GetNode().Get<Engine::Label>()) label->Text = HalvaneSdkHelper::Instance()->ChannelNumber;
}

}  // namespace Gushmere::Client
