#pragma once
#include <string>
#include <vector>

#include "engine/render/Image.hpp"

// Components that change a layout for players of certain distribution channels. They choose pictures and templates only
// once, for the user who is logged in at that time. Without a login, or for other channels, the layout stays as it is.
// For other editions.
namespace Gushmere::Client {

class ChannelImageSelector : public Engine::Component {
public:
    struct ImageOverride {
        // channelNumber and MediaNumber identify the store. An empty MediaNumber matches all, an empty channelNumber
        // none.
        GUSHMERE_MEMBERS((std::string, channelNumber), (std::string, MediaNumber), (const Engine::Sprite*, image))
    };
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Image>, targetImage), (std::vector<ImageOverride>, imageOverrides))
    void Created() override;
};

struct ChannelAsset {
    GUSHMERE_MEMBERS((std::string, channelNumber), (std::string, path))
};

class HalvaneChannelImageSelector : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::vector<ChannelAsset>, assetMapping), (Engine::Handle<Engine::Image>, dstImage))
    void Start() override;
};

class HalvaneChannelTemplateSelector : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::vector<ChannelAsset>, assetMapping), (Engine::Handle<Engine::Node>, parent))
    void Start() override;
};

// Hides its node permanently if the player's channel isn't in the list. While the channel is unknown, the node is
// visible.
class HalvaneChannelObjectDeactivator : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, keepEnabledInOverseas), (bool, keepEnabledInOfficialChina),
                     (bool, keepEnabledInThirdPartyChina), (std::vector<std::string>, channelNumbers))
    void Update() override;
};

}  // namespace Gushmere::Client
