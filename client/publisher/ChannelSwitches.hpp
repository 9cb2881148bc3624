#pragma once
#include <string>
#include <vector>

#include "engine/render/Image.hpp"

// What a layout shows to players of one of the publisher's channels only. The pictures and templates are chosen once,
// by who is logged in then; without a login, or for another channel, all stays as the layout has it.
namespace Gushmere::Client {

class ChannelImageSelector : public Engine::Component {
public:
    struct ImageOverride {
        GUSHMERE_MEMBERS((std::string, channelNumber), (std::string, MediaNumber),  // of the store; empty: any
                         (const Engine::Sprite*, image))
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

// Hides its own node, for good, where the channel isn't one of these. Until the channel is known, it is shown.
class HalvaneChannelObjectDeactivator : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, keepEnabledInOverseas), (bool, keepEnabledInOfficialChina),
                     (bool, keepEnabledInThirdPartyChina), (std::vector<std::string>, channelNumbers))
    void Update() override;
};

}  // namespace Gushmere::Client
