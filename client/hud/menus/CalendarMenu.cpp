#include <cmath>
#include <utility>

#include "client/app/GameKind.hpp"
#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/Mappings.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/MoneyCounterDisplay.hpp"
#include "client/hud/GushmereButton.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/hud/menus/YearEndTerms.hpp"
#include "client/level/LeaseDates.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/LevelView.hpp"
#include "client/level/PlacementMode.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

using namespace Engine;

// Shows the level's date, and blinks in the last month.
class CalendarScript : public LevelComponent {
public:
    GUSHMERE_MEMBERS((bool, UseNewlineDateFormat))  // puts day and month on separate lines

    void Created() override {
        if (GetLevel().IsDeepMode()) GetNode().GetParent()->SetActive(false);  // deep mode has no months
        Listen(GetLevel().LastMonthStarted, [this] { PlaySound("level/last_month"); });
    }

    void Update() override {
        // The calendar keeps showing the last day after the level has ended.
        if (GetLevel().Data().Done && month > 0) return;
        const Date date = GetLevel().CurrentDate();
        const int before = std::exchange(month, date.Month);
        const bool isNew = before > 0 && before != month;
        if (isNew && month < GetLevel().Config().LastMonth)
            PlaySound("level/month");  // the last month has its own sound
        auto& label = GetNode().Require<Label>();
        label.Text = Localization::GetString(
            "date_" + std::to_string(date.Month) + (UseNewlineDateFormat ? "_newline" : "_short"),
            {"daynumber", std::to_string(date.Day)});
        const bool isRed = month >= GetLevel().Data().LastMonth && std::fmod(GetClock().RealTime, 1.0) < 0.5;
        label.Tint = GetApp().Resources.GetColor(isRed ? "red" : "ink");
    }

private:
    int month = 0;  // the month that was last shown
};
ENGINE_COMPONENT(CalendarScript);

// Returns whether the toolbar also has, or may get, a button for dynamite.
static bool LeavesRoomForDynamite(const Level& level) {
    const auto& campaigns = *CampaignManager::Instance();
    return level.Data().RemainingDynamite > 0 || (GameKind::Now().IsCampaign() && campaigns.CampaignInitialized() &&
                                                  campaigns.Campaign()->StartingDynamiteOfferOccasion > 0);
}

// The date on the toolbar. It opens the calendar, and shows the remaining extra time and what was found on this land.
class CalendarButton : public GushmereButton {
public:
    GUSHMERE_DERIVED_MEMBERS(GushmereButton, (Engine::Child<Engine::Label>, date), (Engine::Child<Engine::Node>, tip),
                             (Engine::Child<Engine::Node>, extraTimeRoot),
                             (Engine::Child<Engine::Image>, extraTimeFill),
                             (Engine::Child<Engine::Image>, diamondDisplay), (float, smallWidth, 116))

    void Start() override {
        Level& level = GetLevel();
        if (level.IsDeepMode()) return GetNode().SetActive(false);
        if (LeavesRoomForDynamite(level)) {
            GetNode().SetSize({smallWidth, GetNode().GetSize().Y});
            GetButton().HitSize.X = smallWidth;
            GetButton().HitOffset.X = -smallWidth / 2;
            date->GetNode().Require<CalendarScript>().UseNewlineDateFormat = true;
        }
        Resources& resources = GetApp().Resources;
        Listen(GetButton().Entered, &CalendarButton::UpdateText);
        diamondDisplay->GetNode().SetActive(false);
        if (level.Stats && level.Stats->FoundDiamond) {
            ShowFind(resources.GetSprite(level.Data().UsedDiamond ? "hud/diamond_used" : "hud/diamond"));
        } else if (level.Stats && !level.Stats->FoundArtifact.empty()) {
            ShowFind(SpriteMapping::OfArtefacts().Find(level.Stats->FoundArtifact));
        }
        Listen(level.DiamondAcquired, [this] { ShowFind(GetApp().Resources.GetSprite("hud/diamond")); });
        Listen(level.UsedDiamond, [this] { ShowFind(GetApp().Resources.GetSprite("hud/diamond_used")); });
        Listen(level.ArtifactAcquired, [this](Level&, const EventArgs::ArtifactAcquiredEventArgs& args) {
            ShowFind(SpriteMapping::OfArtefacts().Find(args.Artifact.Name));
        });
    }

    void Update() override {
        GushmereButton::Update();
        const Level& level = GetLevel();
        const LevelData& data = level.Data();
        const bool isExtra = data.ExtraTime > Fix32::Zero() && level.InExtraTime();
        extraTimeRoot->SetActive(isExtra);
        date->GetNode().SetActive(!isExtra);
        if (isExtra) {
            extraTimeFill->Fill = ((level.CurrentTime() - level.MonthEndTime(data.LastMonth)) / data.ExtraTime).Float();
        }
    }

protected:
    void OnClick() override {
        PlacementMode::Of(GetScene()).End();
        if (!GetLevel().IsReplay) MenuListener::Of(GetScene()).OpenMenu("calendarMenu");
    }

private:
    void ShowFind(const Engine::Sprite* picture) {
        diamondDisplay->Picture = picture;
        diamondDisplay->GetNode().SetActive(picture != nullptr);
    }

    // Shows the end of the lease, which changes if months are returned or days are bought.
    void UpdateText() {
        tip->Find<Label>("label")->Text =
            Localization::GetString("tooltip_hud_calendar", {"date", FormatLastDay(GetLevel())});
    }
};
ENGINE_COMPONENT(CalendarButton);

// Shows the months of the lease: past ones are crossed out, and those after its end are grey. The player can return the
// remaining months or buy extra days for a diamond.
class CalendarMenu : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, months), (Engine::Child<Engine::Label>, leaseValue),
                     (Engine::Child<MoneyCounterDisplay>, displayLeaseValue),
                     (Engine::Child<Engine::Button>, withdrawLease), (Engine::Child<Engine::Button>, endNow),
                     (Engine::Child<Engine::Button>, useDiamond), (Engine::Child<Engine::Label>, diamondButtonText),
                     (Engine::Child<Engine::Image>, diamondImage), (float, greyOpacity, 0.35f))

    void Created() override {
        Level& level = GetLevel();
        for (int month = 1; month <= level.TotalMonths(); ++month) {
            Node& node = months->AddTemplate("hud/calendar_month", std::to_string(month));
            node.Find<Image>("picture")->ShowSprite("month/" + std::to_string(month));
            node.Find<Label>("name")->Text = Localization::GetString("month_" + std::to_string(month));
            // Rotates the crosses at random, so that they look hand-drawn.
            node.Find("cross")->SetAngle(90.f * static_cast<float>(GetScene().Random.Range(0, 4)));
        }
        Listen(withdrawLease->Clicked, &CalendarMenu::ConfirmLeaseReturn);
        Listen(endNow->Clicked, &CalendarMenu::ConfirmLevelEnd);
        Listen(useDiamond->Clicked, [this] {
            if (GetLevel().UseDiamond()) PlaySound("level/diamond_picked");
            Refresh();
        });
    }

    void Enabled() override { Refresh(); }

private:
    void Refresh() {
        const Level& level = GetLevel();
        ShowMonths();
        ShowDiamond();
        const bool hasRest = HasLeaseLeft(level);
        const bool canGiveBack = hasRest && !LessonLocks::Of(GetScene()).Any(&LessonLock::Lease);
        withdrawLease->GetNode().SetActive(canGiveBack);
        leaseValue->GetNode().SetActive(canGiveBack || !hasRest);
        endNow->GetNode().SetActive(!hasRest && !level.Data().FogRemover.Started);
        const Fix64 value = level.LandLeaseValueRemaining();
        displayLeaseValue->GetNode().SetActive(canGiveBack && value >= 1);
        displayLeaseValue->DisplayValue(static_cast<float>(Fix64::FloorToInt(value)), false);
        if (hasRest && value >= 1) {
            leaseValue->Text = Localization::GetString("calendar_lease_value");
        } else if (!hasRest && level.Data().ExtraTime > Fix32::Zero()) {
            leaseValue->Text = Localization::GetString("hint_lease", {"date", FormatLastDay(level)});
        } else {
            leaseValue->Text = Localization::GetString(hasRest ? "calendar_lease_free" : "calendar_lease_over");
        }
    }

    void ShowMonths() {
        const Level& level = GetLevel();
        for (int month = 1; month <= level.TotalMonths(); ++month) {
            Node& node = *months->Find(std::to_string(month));
            node.Find("cross")->SetActive(month < level.CurrentDate().Month);
            node.Find("now")->SetActive(month == level.CurrentDate().Month);
            node.SetOpacity(month > level.Data().LastMonth ? greyOpacity : 1);
        }
    }

    void ShowDiamond() {
        const LevelData& data = GetLevel().Data();
        const bool isOwned = data.OwnedDiamonds > 0;
        useDiamond->GetNode().SetActive(OffersExtension() && !data.EndsEarly);
        useDiamond->Interactable = isOwned && !data.UsedDiamond;
        const char* state = data.UsedDiamond ? "used" : isOwned ? "available" : "unavailable";
        diamondButtonText->Text = Localization::GetString(std::string("calendar_diamond_") + state);
        diamondImage->ShowSprite(data.UsedDiamond ? "hud/diamond_used"
                                 : isOwned        ? "hud/diamond"
                                                  : "hud/diamond_missing");
    }

    // Returns whether the player can buy extra days with a diamond. Some campaigns don't sell them, because diamonds
    // are meant for the bank in town.
    bool OffersExtension() const {
        const LevelData& land = GetLevel().Data();
        CampaignManager& campaigns = *CampaignManager::Instance();
        const auto* data = GameKind::Now().IsCampaign() ? campaigns.CampaignData() : nullptr;
        if (data && !CampaignKind::Now().SellsLeaseExtension) return false;
        if (land.OwnedDiamonds > 0 || land.UsedDiamond) return true;
        if (!data) return !land.Diamonds.Empty();
        const int area = data->GetCurrentAreaIndex();
        return area < 0 || data->Campaign->Areas[static_cast<size_t>(area)].AvgDiamonds > Fix32::Zero();
    }

    void ConfirmLeaseReturn() {
        const std::string question = Localization::GetString("calendar_withdraw_question");
        GlobalPopup::Ask(GlobalPopupConfig::Question(AppendReturnTerms(question, GetLevel()), "give_back"),
                         {this, [this] {
                              GetLevel().RevokeLease();
                              Refresh();
                          }});
    }

    void ConfirmLevelEnd() {
        const std::string question = Localization::GetString("calendar_end_question");
        GlobalPopup::Ask(
            GlobalPopupConfig::Question(AppendYearEndTerms(question, GetLevel()), "research_report_conclude"),
            {this, [this] {
                 GetLevel().EndNow();
                 MenuListener::Of(GetScene()).CloseAll();
             }});
    }
};
ENGINE_COMPONENT(CalendarMenu);

}  // namespace Gushmere::Client
