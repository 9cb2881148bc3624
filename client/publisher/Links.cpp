#include "client/publisher/Links.hpp"

#include <algorithm>
#include <cctype>
#include <nlohmann/json.hpp>

#include "base/Log.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "client/publisher/PageLinks.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ContactUs);

std::string GetSetting(const char* name) {
    return nlohmann::json::parse(GetRunningApp().Resources.GetText("links")).value(name, "");
}

bool IsFromStore(const char* setting) {
    const HalvaneWrapper* publisher = HalvaneWrapper::Instance();
    std::string media = publisher ? publisher->GetProperties(PropEnum::media) : "";
    std::transform(media.begin(), media.end(), media.begin(), [](unsigned char c) { return std::toupper(c); });
    return !media.empty() && media == GetSetting(setting);
}

void HalvaneOpenUrlHelper::OpenUrl(const std::string& url) {
    Base::Log("HalvaneOpenUrlHelper").Info("[HalvaneOpenUrlHelper] Opening URL: {}", url);
    GetRunningApp().Device.OpenUrl(url);
}

void ContactUs::Created() {
    GetNode().SetActive(!GetSetting("contactPage").empty());
    Listen(GetNode().Require<Engine::Button>().Clicked, [] { OpenContactPage(); });
}

void ContactUs::OpenContactPage() { GetRunningApp().Device.OpenUrl(GetSetting("contactPage")); }

// Shows the names of the developer and the publisher on the node's Label. If the settings contain a page about the
// game's official registration, the text also links to that page.
class PublishingInfo : public Engine::Component {
public:
    void Created() override {
        ShowNames();
        Listen(Localization::LanguageChanged, &PublishingInfo::ShowNames);
        if (page.empty()) return;
        GetNode().Add<PageLinks>([page = page](PageLinks& links) {
            links.Open = [page](const std::string&) { GetRunningApp().Device.OpenUrl(page); };
        });
    }

private:
    void ShowNames() {
        auto& label = GetNode().Require<Engine::Label>();
        label.Text = Localization::GetString("publishing_info");
        if (page.empty()) return;
        label.Text += " <link=record><color=gold>" + Localization::GetString("publishing_record") + "</color></link>";
    }
    const std::string page = GetSetting("registrationPage");
};
ENGINE_COMPONENT(PublishingInfo);

void RateUs::Preload() { Base::Log("RateUs").Info("Preload rate us"); }

void RateUs::PressRateUs() {
    RateUs prompt;
    prompt.Preload();
    prompt.Show(true);
}

void RateUs::Show(bool) {
    Base::Log("RateUs").Info("Show rate us");
    if (!IsAvailable()) return;
    GlobalPopupConfig config = GlobalPopupConfig::Question(Localization::GetString("rate_us"), "rate_button", "cancel");
    config.OkButtonCallback = {Engine::NoOwner, [] { GetRunningApp().Device.OpenUrl(GetSetting("ratingPage")); }};
    GlobalPopup::Display(std::move(config));
}

}  // namespace Gushmere::Client
