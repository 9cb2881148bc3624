#include "client/publisher/HalvaneSdkHelper.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows the distribution channel in the Label on the same node.
class HalvaneChannelDisplay : public Engine::Component {
public:
    void Update() override {
        if (auto* label = GetNode().Get<Engine::Label>()) label->Text = HalvaneSdkHelper::Instance()->ChannelNumber;
    }
};
ENGINE_COMPONENT(HalvaneChannelDisplay);

}  // namespace Gushmere::Client
