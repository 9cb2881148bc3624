#include "client/publisher/ChannelSwitches.hpp"

#include <algorithm>

#include "client/publisher/HalvaneSdkHelper.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ChannelImageSelector);
ENGINE_COMPONENT(HalvaneChannelImageSelector);
ENGINE_COMPONENT(HalvaneChannelTemplateSelector);
ENGINE_COMPONENT(HalvaneChannelObjectDeactivator);

// Returns the path of the asset for the store where the player got the game, or null if there is none.
static const std::string* FindAsset(const std::vector<ChannelAsset>& mapping) {
    const auto& login = HalvaneSdkHelper::Instance()->ActiveLogin;
    if (!login) return nullptr;
    const auto found = std::ranges::find(mapping, login->channelNo, &ChannelAsset::channelNumber);
    return found == mapping.end() ? nullptr : &found->path;
}

void ChannelImageSelector::Created() {
    const auto& login = HalvaneSdkHelper::Instance()->ActiveLogin;
    if (!login || !targetImage) return;
    const std::string media = HalvaneWrapper::Instance()->GetProperties(PropEnum::media);
    const auto find = [&](const std::string& number) {
        return std::ranges::find_if(imageOverrides, [&](const ImageOverride& one) {
            return one.channelNumber == login->channelNo && one.MediaNumber == number;
        });
    };
    auto found = find(media);
    if (found == imageOverrides.end()) found = find("");
    if (found != imageOverrides.end()) targetImage->Picture = found->image;
}

void HalvaneChannelImageSelector::Start() {
    const std::string* path = FindAsset(assetMapping);
    if (path && dstImage) dstImage->ShowSprite(*path);
}

void HalvaneChannelTemplateSelector::Start() {
    const std::string* path = FindAsset(assetMapping);
    if (path && parent) parent->AddTemplate(*path);
}

void HalvaneChannelObjectDeactivator::Update() {
    const HalvaneSdkHelper& publisher = *HalvaneSdkHelper::Instance();
    const std::string& channel = publisher.ChannelNumber;
    const bool stays = channel.empty() || std::ranges::find(channelNumbers, channel) != channelNumbers.end() ||
                       (keepEnabledInOverseas && publisher.IsOverseas()) ||
                       (keepEnabledInOfficialChina && publisher.IsOfficialChina()) ||
                       (keepEnabledInThirdPartyChina && publisher.IsThirdPartyChina());
    if (!stays) GetNode().SetActive(false);
}

}  // namespace Gushmere::Client
