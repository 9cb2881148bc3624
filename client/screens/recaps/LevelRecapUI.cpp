#include <algorithm>
#include <vector>

#include "base/Log.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/looks/SheetAnimations.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/online/Cosmetics.hpp"
#include "client/online/FrameCosmeticData.hpp"
#include "client/online/Refusals.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/publisher/RichPresence.hpp"
#include "client/screens/recaps/LevelRecap.hpp"
#include "client/screens/recaps/RecapIntro.hpp"
#include "client/screens/recaps/RecapPurchases.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "core/multiplayer/LevelCheck.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

using namespace Engine;

// Opens the recording of a player's level.
static void OpenReplay(const Multiplayer::Models::EstateReplay& replay, const LevelRecapRow& row) {
    auto land = replay.LevelGenInput;
    const SceneSwitcher::ServerLevel level{land.ToLevelGenInput(*CampaignManager::Instance()->Campaign()),
                                           ReadLevelRules(land.LevelConfig), "", ""};
    const std::string name = MultiplayerCampaign::Instance()->GetUserName(row.Info);
    Social::IRichPresence& presence = Social::RichPresence::GetProvider();
    presence.SetDetailParameter(Social::DetailParameter::Replay);
    presence.SetUsernameParameter(name);
    SceneSwitcher::Instance()->LoadReplay({.ReplayVersion = replay.ReplayVersion,
                                           .Commands = Multiplayer::LevelCheck::Unpack(replay.ReplayCommandsBase64),
                                           .EstateCost = land.Price,
                                           .Info = ReplayInfo::CreateMultiplayerInfo(name, row.Occasion),
                                           .RecapOccasion = row.Occasion},
                                          level);
}

// A player's sheet in the recap of a year: it drops in, shows the purchases, and gets a laurel wreath for the best
// result.
class RecapTenantUI : public Component {
public:
    static constexpr size_t MAX_DISPLAYED_UPGRADES = 6;

    GUSHMERE_MEMBERS((Child<Node>, sheet),  // the player's sheet, which drops into view
                     (Child<Image>, portraitBackground), (Child<Image>, portraitGuy),
                     (Child<Node>, plain),                // visible if the player has no frame
                     (Child<FrameCosmeticData>, framed),  // visible if the player has a frame
                     (Child<Label>, nameText), (Child<Label>, profitText), (Child<Label>, refundText),
                     (Child<Node>, upgradeRoot), (std::string, upgradePrefab, "screens/recaps/purchase"),
                     (Child<WinnerLaurel>, winnerLaurelRoot), (Child<Node>, winnerBanner),
                     (Child<BadgeStamp>, stampRoot), (Child<Particles>, dustParticles), (Child<Button>, replayButton),
                     (float, sheetYStart, 1100), (float, sheetIntroDuration, 0.55f),
                     (float, upgradeAnimDuration, 0.22f), (Color, lossColor, {0.66f, 0.1f, 0.08f, 1}))

    void Setup(const LevelRecapRow& shown) {
        row = shown;
        FollowName(*this, row.Info, *nameText);
        profitText->Text = FormatMoney(row.Profit);
        if (row.Profit < 0) profitText->Tint = lossColor;
        refundText->GetNode().SetActive(row.Refund > 0);
        refundText->Text = Localization::GetString("recap_refund", {"amount", FormatMoney(row.Refund)});
        if (const TenantMap* look = TenantMapping::Get().Find(row.Info.TenantName)) {
            portraitGuy->Picture = look->portraitSprite;
            portraitBackground->Tint = look->tenantColor;
        }
        FollowPortrait(*this, row.Info.UserID, [this](const Cosmetic& worn) { portraitGuy->Picture = worn.sprite; });
        FollowFrame(*this, row.Info.UserID, [this](const Cosmetic&) {
            plain->SetActive(false);
            framed->GetNode().SetActive(true);
            framed->UpdateCosmetics(row.Info.UserID);
            framed->background->Tint = portraitBackground->Tint;
        });
        for (const RecapPurchase& one : GetRecapPurchases(row, *CampaignManager::Instance()->Campaign()))
            AddPurchase(one);
        stampRoot->SetStamp(row.Badge);
        replayButton->GetNode().SetActive(!row.Info.IsBot && row.Info.UserID != -1);
        Listen(replayButton->Clicked, &RecapTenantUI::WatchLevel);
        sheet->SetPosition({0, sheetYStart});
        winnerBanner->SetActive(false);
    }

    int GetEntry() const { return row.Entry; }
    bool IsWinner() const { return row.IsWinner; }
    bool HasStamp() const { return stampRoot->HasStamp(); }

    // Drops the sheet into view. The following animations show its purchases, its stamp and the winner's crown.
    Routine DropIn() { return DropSheet(*this, *sheet, *dustParticles, sheetYStart, sheetIntroDuration, row.Entry); }

    Routine ShowPurchases() {
        for (size_t i = 0; i < upgradeRoot->ChildCount(); ++i) {
            Node& icon = upgradeRoot->GetChild(i);
            PlaySound(*this, "interface/dot", {.Pitch = 0.9f + 0.05f * static_cast<float>(i)});
            icon.SetOpacity(1);
            for (float time = 0; time < upgradeAnimDuration; time += GetClock().Delta) {
                icon.SetScale(Ease::Back(time / upgradeAnimDuration));
                co_await NextFrame{};
            }
            icon.SetScale(1);
        }
    }

    Routine PressStamp() { return stampRoot->Press(); }
    Routine Crown() { return winnerLaurelRoot->Crown(*winnerBanner); }

    // Shows everything at once, without the animations.
    void ShowAll() {
        StopRoutines();
        sheet->SetPosition({});
        for (size_t i = 0; i < upgradeRoot->ChildCount(); ++i) {
            upgradeRoot->GetChild(i).SetScale(1);
            upgradeRoot->GetChild(i).SetOpacity(1);
        }
        stampRoot->ShowAtOnce();
        winnerLaurelRoot->ShowAtOnce(*winnerBanner, row.IsWinner);
    }

private:
    void AddPurchase(const RecapPurchase& purchase) {
        if (upgradeRoot->ChildCount() >= MAX_DISPLAYED_UPGRADES) return;
        Node& icon = upgradeRoot->AddTemplate(upgradePrefab);
        icon.Find<Image>("upgradeImage")->Picture = purchase.Picture;
        icon.Find<Label>("tip/label")->Text = purchase.Text;
        icon.Find("dealRoot")->SetActive(purchase.IsDeal);
        icon.SetOpacity(0);
    }

    // Opens the recording; afterwards the town shows the same recap again.
    void WatchLevel() {
        CampaignManager& campaigns = *CampaignManager::Instance();
        AnalyticsFactory::Instance()->CustomEvent("view_recap_replay", "occasion", std::to_string(row.Occasion));
        MultiplayerCampaign::Instance()
            ->GetEstateReplay(campaigns.MultiplayerGameID, row.Info.PlayerID, row.Occasion)
            .Then(this, [this](const Multiplayer::Models::EstateReplay& replay) { OpenReplay(replay, row); })
            .Catch(this, [](const std::exception& error) { DisplayRefusal(error); });
    }

    LevelRecapRow row;
};
ENGINE_COMPONENT(RecapTenantUI);

// Shows all players' results of a year. The lowest appears first, and the best gets a laurel wreath.
class LevelRecapUI : public RecapView {
public:
    GUSHMERE_MEMBERS((Child<Node>, tenantsRoot), (std::string, tenantPrefab, "screens/recaps/tenant"),
                     (Child<Label>, currentYearText), (Child<RecapIntro>, intro), (Child<Button>, nextButton),
                     (Child<Label>, nextText), (Child<Touchable>, skipOverlay), (float, sheetIntroItemDelay, 0.7f),
                     (float, endingDelay, 0.8f))

    void ShowRecap(const RecapOrder& order) override {
        Base::Log("LevelRecapUI").Info("Displaying level recap for occasion {}", order.Occasion);
        const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
        const std::string year = FormatYear(order.Occasion);
        currentYearText->Text = Localization::GetString("recap_year", {"year", year});
        const bool isLastYear = order.Occasion >= CampaignManager::Instance()->Campaign()->GetMaxOccasions();
        nextText->Text = Localization::GetString(!isLastYear                      ? "recap_next"
                                                 : WereSharesSold(order.Occasion) ? "recap_next_stocks"
                                                                                  : "stockauction_return");
        const auto* recap = online.FindRecap(order.Occasion);
        if (!recap) return Finish();
        CampaignManager& campaigns = *CampaignManager::Instance();
        campaigns.CampaignData()->ActivePlayer().SetMoney(recap->PlayerMoney);
        auto players = online.GetPlayersOfRecap(order.Occasion);
        std::ranges::sort(players, {}, &MultiplayerCampaign::PlayerInfo::PlayerID);  // the same order for everybody
        for (const auto& row : GetLevelRecap(*recap, players, *campaigns.Campaign())) {
            auto& added = tenantsRoot->AddTemplate<RecapTenantUI>(tenantPrefab);
            added.Setup(row);
            TenantUIs.emplace_back(added);
        }
        if (order.WasSeen) return SkipAnimations();
        intro->StartIntro(Localization::GetString("recap_intro_level_2", {"year", year}));
        StartRoutine(Display());
    }

    void Created() override {
        nextButton->GetNode().SetActive(false);
        Listen(nextButton->Clicked, [this] { Turn(Way::Next); });
        Listen(skipOverlay->Clicked, &LevelRecapUI::SkipAnimations);
        Social::RichPresence::GetProvider().SetDetailParameter(Social::DetailParameter::Recap);
    }

private:
    Routine Display() {
        co_await Until{[this] { return !intro->IsAnimating(); }};
        auto order = TenantUIs;
        std::ranges::sort(order, {}, [](const auto& row) { return row->GetEntry(); });
        for (const auto& row : order) {
            row->StartRoutine(row->DropIn());
            co_await Seconds{sheetIntroItemDelay};
        }
        for (const auto& row : TenantUIs) {
            Routine purchases = row->ShowPurchases();
            co_await purchases;
        }
        for (const auto& row : TenantUIs) {
            if (!row->HasStamp()) continue;
            Routine stamp = row->PressStamp();
            co_await stamp;
            co_await Seconds{0.3f};
        }
        for (const auto& row : TenantUIs) {
            if (row->IsWinner()) row->StartRoutine(row->Crown());
        }
        co_await Seconds{endingDelay};
        Finish();
    }

    void SkipAnimations() {
        StopRoutines();
        intro->Stop();
        for (const auto& row : TenantUIs) row->ShowAll();
        Finish();
    }

    void Finish() {
        skipOverlay->GetNode().SetActive(false);
        nextButton->GetNode().SetActive(true);
    }

    std::vector<Handle<RecapTenantUI>> TenantUIs;
};
ENGINE_COMPONENT(LevelRecapUI);

}  // namespace Gushmere::Client
