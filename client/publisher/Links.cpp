#include "client/publisher/Links.hpp"

#include <algorithm>
#include <cctype>
#include <nlohmann/json.hpp>

#include "base/Log.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ContactUs);

namespace {

std::string GetSetting(const char* name) {
    return nlohmann::json::parse(GetRunningApp().Resources.GetText("links")).value(name, "");
}

}  // namespace

void HalvaneOpenUrlHelper::OpenUrl(const std::string& url) {
    Base::Log("HalvaneOpenUrlHelper").Info("[HalvaneOpenUrlHelper] Opening URL: {}", url);
    GetRunningApp().Device.OpenUrl(url);
}

void ContactUs::Created() {
    GetNode().SetActive(!GetSetting("contactPage").empty());
    Listen(GetNode().Require<Engine::Button>().Clicked, [] { OpenContactPage(); });
}

void ContactUs::OpenContactPage() { GetRunningApp().Device.OpenUrl(GetSetting("contactPage")); }

void RateUs::Preload() { Base::Log("RateUs").Info("Preload rate us"); }

void RateUs::Show(bool) {
    Base::Log("RateUs").Info("Show rate us");
    const HalvaneWrapper* publisher = HalvaneWrapper::Instance();
    std::string media = publisher ? publisher->GetProperties(PropEnum::media) : "";
    std::transform(media.begin(), media.end(), media.begin(), [](unsigned char c) { return std::toupper(c); });
    if (media.empty() || media != GetSetting("ratingChannel")) return;
    GlobalPopupConfig config;
    config.BodyText = Localization::GetString("rate_us");
    config.HasOkButton = config.HasCancelButton = true;
    config.OkButtonText = Localization::GetString("rate_button");
    config.CancelButtonText = Localization::GetString("cancel");
    config.OkButtonCallback = {Engine::NoOwner, [] { GetRunningApp().Device.OpenUrl(GetSetting("ratingPage")); }};
    GlobalPopup::Display(std::move(config));
}

}  // namespace Gushmere::Client
