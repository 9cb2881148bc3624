#include "client/tutorials/level/UpgradeLessons.hpp"

#include <algorithm>
#include <optional>

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/hud/UICompanyScript.hpp"

namespace Gushmere::Client {

using namespace Engine;

using UpgradeSubject = std::optional<LessonSpot>;

static UpgradeSubject FindWagonUpgrade(Scene& scene) {
    Node* button = scene.Find("hud")->Find("upgradeWagons");
    return button && button->IsActiveInScene() ? UpgradeSubject(*button) : std::nullopt;
}

static UpgradeSubject FindPriceOnLeft(Scene& scene) {
    for (auto* buyer : scene.GetRoot().GetAllBelow<UICompanyScript>()) {
        if (buyer->IsLeft()) return *buyer->board;
    }
    return {};
}

struct UpgradeRow {
    std::string Upgrade;
    const char* Button = nullptr;  // the id of the tool's button, if the player can try the upgrade
    Lesson::Talk Talk = Lesson::Talk::Waits;
    // The keys of the texts that explain the upgrade. Only set for upgrades that the player can't try.
    std::vector<const char*> Words = {};
    UpgradeSubject (*Subject)(Scene&) = nullptr;
    float FingerSize = 1;
};

const std::vector<UpgradeRow> UpgradeRows{
    {.Upgrade = "mole", .Button = "buyMole"},
    {.Upgrade = "scanner",
     .Button = "buyScanner",
     .Talk = Lesson::Talk::Runs},  // the game isn't paused, because the scanned area grows with time
    {.Upgrade = "wagon_2",
     .Words = {"tut_wagonsize_1", "tut_wagonsize_2"},
     .Subject = FindWagonUpgrade,
     .FingerSize = 0.5f},
    {.Upgrade = "company_switch_left", .Words = {"tut_company_switch_water"}, .Subject = FindPriceOnLeft},
};

static std::string FindUpgradeTeacher(const std::string& upgrade) {
    const auto& campaign = *CampaignManager::Instance()->Campaign();
    const Campaign::CampaignUpgrade* sold = campaign.FindUpgrade(upgrade);
    for (const Campaign::CampaignBuilding& shop : campaign.Buildings) {
        if (sold && shop.Name == sold->Building) return shop.Guy;
    }
    return "mayor";
}

void UpgradeLessons::Created() {
    Listen(GetLevel().MoleBought, [this] { isTrying = false; });
    Listen(GetLevel().ScannerBought, [this] { isTrying = false; });
}

Routine UpgradeLessons::Teach() {
    if (GetLevel().IsDeepMode()) co_return;
    CampaignManager& campaigns = *CampaignManager::Instance();
    const std::vector<std::string> owned = campaigns.CampaignData()->ActivePlayer().OwnedUpgrades;
    for (const std::string& upgrade : owned) {
        auto& taught = campaigns.CampaignSave->TutorialData.CheckedUpgrades;
        const auto isIn = [&](const auto& names) { return std::ranges::find(names, upgrade) != names.end(); };
        if (isIn(campaigns.Campaign()->SkippedUpgradeTutorials) || isIn(taught)) continue;
        // Upgrades for moles are explained later, when the player has moles.
        if (IsUselessWithoutMoles(upgrade, GetLevel().Config())) continue;
        Routine lesson = Explain(upgrade);
        co_await lesson;
        taught.push_back(upgrade);  // recorded only when the lesson was heard completely
    }
    SuspendLesson();
}

Routine UpgradeLessons::Explain(std::string upgrade) {
    const std::string teacher = FindUpgradeTeacher(upgrade);
    const auto row = std::ranges::find(UpgradeRows, upgrade, &UpgradeRow::Upgrade);
    const bool isKnown = row != UpgradeRows.end();
    if (isKnown && row->Button) {
        Routine trial = TryTool(*row, teacher);
        co_await trial;
        co_return;
    }
    const std::string button = "tut_hud_" + upgrade;  // a text about the upgrade's button
    if (Localization::KeyExists(button)) {
        Base::Log("UpgradeLessons").Error("Could not find callback for: hud_{}", upgrade);
        Say(teacher, button);
        co_await Answer();
    }
    std::vector<std::string> words{"tut_" + upgrade};
    if (isKnown) words.assign(row->Words.begin(), row->Words.end());
    for (const std::string& key : words) {
        if (!Localization::KeyExists(key)) continue;
        PointAtNothing();
        if (isKnown && row->Subject && key == words.front()) {  // the finger only accompanies the first text
            const UpgradeSubject subject = row->Subject(GetScene());
            if (!subject) break;  // the texts are about an object that doesn't exist on this land
            PointAt(*subject, "Point", row->FingerSize);
        }
        Say(teacher, key);
        co_await Answer();
    }
    PointAtNothing();
}

Routine UpgradeLessons::TryTool(const UpgradeRow& row, std::string teacher) {
    const LessonLocks::Held guided = LessonLocks::Of(GetScene()).Hold({.Saving = true, .Prices = true});
    const std::string take = "tut_hud_" + row.Upgrade, place = "tut_" + row.Upgrade;
    isTrying = true;
    Routine trial = Place({.Who = teacher.c_str(),
                           .Button = row.Button,
                           .TakeWords = take.c_str(),
                           .PlaceWords = place.c_str(),
                           .IsDone = [this] { return !isTrying; },
                           .IsAnywhere = true,
                           .PlaceTalk = row.Talk,
                           .IsFree = true});
    co_await trial;
    PointAtNothing();
}

}  // namespace Gushmere::Client
