#include "client/town/street/ShareSign.hpp"

#include <algorithm>

#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/online/Cosmetics.hpp"
#include "client/town/offers/BuildingOffers.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/MainStreet.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Clock.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ShareSign);

void ShareSign::Start() {
    const auto town = TownState::Now();
    if (!town) return;
    for (const Campaign::TenantData& tenant : town->Data.Tenants) {
        runners.push_back({.Lane = lanes->AddTemplate(lane, tenant.Name)});
    }
    Listen(GetNode().Require<Touchable>().Clicked, &ShareSign::Ask);
    Listen(MainStreet::Of(GetScene()).panel->panelOpened, [this](BuildingPanel& panel, BuildingType type) {
        if (std::exchange(isAsked, false) && type == BuildingType::TOWNHALL)
            panel.Explain(TownHall::ExplainGoal(*TownState::Now()));
    });
    Listen(TownEvents::Of(GetScene()).Changed, &ShareSign::Refresh);
    Listen(TownEvents::Of(GetScene()).TownEntered, &ShareSign::Refresh);
    Refresh();
    for (Runner& runner : runners) runner.Way = runner.Target;
}

// Lets the mayor explain the shares, unless another character is speaking.
void ShareSign::Ask() {
    isAsked = MainStreet::Of(GetScene()).BuildingClicked(BuildingType::TOWNHALL);
    if (!isAsked) GlobalPopup::Display(TownHall::ExplainGoal(*TownState::Now()));
}

void ShareSign::Refresh() {
    constexpr float Half = 51;
    const auto town = TownState::Now();
    if (!town) return;
    // The sign is hidden from new players until they have finished their first land. Then the mayor explains it.
    GetNode().SetActive(!town->IsFirstLandAhead());
    const int first = town->GetFirstShareOccasion();
    const int last = town->Definition().GetMaxOccasions();
    const bool isAhead = town->Data.Occasion < first;
    const bool isFinal = town->SellsSharesToTheEnd() || town->Data.Occasion > last;
    title->Text = isAhead   ? Localization::GetString("shares_sign_ahead", {"year", FormatYear(first)})
                  : isFinal ? Localization::GetString("shares_sign_now")
                            : Localization::GetString("shares_sign_until", {"last", FormatYear(last)});
    GetNode().Require<ButtonTip>().localizationTag = isAhead ? "tooltip_shares_sign_ahead" : "tooltip_shares_sign";
    for (size_t i = 0; i < runners.size(); ++i) {
        const Campaign::TenantData& tenant = town->Data.Tenants[i];
        runners[i].Target = std::min(1.f, static_cast<float>(tenant.Stocks) / Half);
        runners[i].Lane->SetActive(!tenant.Away);
        ShowFace(i);
    }
}

// Updates the portrait, because free seats can be taken at any time.
void ShareSign::ShowFace(size_t index) {
    Runner& runner = runners[index];
    const auto town = TownState::Now();
    const std::string& tenant = town->Data.Tenants[index].Name;
    const int user = town->GetUserOf(town->Data.Tenants[index]);
    if (std::pair(user, tenant) == runner.Shown) return;
    runner.Shown.emplace(user, tenant);
    Image& face = runner.Lane->Find("face")->Require<Image>();
    if (const TenantMap* look = TenantMapping::Get().Find(tenant)) {
        runner.Lane->Find("trail")->Require<Image>().Tint = look->tenantColor;
        runner.Lane->Find("backGround")->Require<Image>().Tint = look->tenantColor;
        face.Picture = look->portraitSprite;
    }
    FollowPortrait(face, user, [&face, &runner, user](const Cosmetic& worn) {
        if (user == runner.Shown->first) face.Picture = worn.sprite;
    });
}

void ShareSign::Update() {
    const auto& panel = MainStreet::Of(GetScene()).panel;
    // Hides the whole sign while a panel is open, since a sign that is partly covered would look broken.
    const bool isCovered = panel && panel->GetNode().IsActive();
    GetNode().SetOpacity(isCovered ? 0.f : 1.f);
    GetNode().SetTouchable(!isCovered);
    const float step = GetClock().Delta * speed;
    for (Runner& runner : runners) {
        runner.Way += std::clamp(runner.Target - runner.Way, -step, step);
        Node& head = *runner.Lane->Find("head");
        const float x = runner.Way * runner.Lane->GetSize().X;
        head.SetPosition({x, head.GetPosition().Y});
        Node& trail = *runner.Lane->Find("trail");
        trail.SetSize({x, trail.GetSize().Y});
    }
}

}  // namespace Gushmere::Client
