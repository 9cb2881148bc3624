/*
 * Shows the challenges and lets the player continue, start or reset them. ShowAll rebuilds both
 * lists from the definitions and their saved state; it runs when the menu opens, when the language
 * changes and after a reset. A click on a challenge goes through Start, which asks first if an
 * unfinished run would be lost. A reset also needs the player's consent, and changes the local
 * save before the cloud. The rows' handlers refer to the definitions themselves, so these must
 * outlive the rows.
 */
#include "client/menus/drillfest/DrillfestMenu.hpp"

#include <algorithm>
#include <vector>

#include "base/Log.hpp"
#include "client/app/drillfest/DrillfestChallengeDefinition.hpp"
#include "client/app/drillfest/DrillfestInfoPanelUI.hpp"
#include "client/menus/InfoBox.hpp"
#include "client/online/CloudSaver.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(DrillfestMenu);

using Challenges = std::vector<const DrillfestChallengeDefinition*>;

// Filters a copy of the list, so the registry itself is unchanged. The order is kept, and the
// pointers still refer to the registry's definitions.
template <class Keep>
static Challenges FindChallenges(Keep keep) {
    Challenges all = DrillfestChallenges::Get().GetAll();
    std::erase_if(all, [&](const auto* challenge) { return !keep(*challenge); });
    return all;
}

// Returns the unfinished challenge that would be lost if the player began `challenge`, or null. All campaigns share one
// save, and so do all single levels.
static const DrillfestChallengeDefinition* FindRunInTheWay(const DrillfestChallengeDefinition& challenge) {
    // `challenge` itself isn't excluded: starting it anew also discards its own unfinished run. A
    // single level never stands in the way of a campaign, nor the reverse.
    const Challenges left = FindChallenges(
        [&](const auto& other) { return other.IsCampaign() == challenge.IsCampaign() && other.CanContinue(); });
    return left.empty() ? nullptr : left.front();
}

void DrillfestMenu::Created() {
    // Measured before ShowAll first shrinks the list. ShowAll subtracts from this value and not
    // from the current height, or the list would get shorter each time.
    fullHeight = challenges->GetNode().GetSize().Y;
    Listen(back->Clicked, [this] { GetNode().SetActive(false); });
    Listen(reset->Clicked, &DrillfestMenu::AskToReset);
    Listen(Localization::LanguageChanged, &DrillfestMenu::ShowAll);
}

void DrillfestMenu::ShowAll() {
    const Challenges left = FindChallenges([](const auto& one) { return one.CanContinue(); });
    continueChallenges->GetNode().SetActive(!left.empty());
    // The callback holds its own copy of `left`, so it doesn't depend on this function's local
    // list.
    continueChallenges->Show(left.size(), [left](Engine::ListRow& row, size_t i) {
        const DrillfestChallengeDefinition& challenge = *left[i];
        row.Get<Engine::Label>("button/label").Text =
            Localization::GetString("fest_continue", {"name", Localization::GetString(challenge.challengeName)});
        row.Get<Engine::Label>("button/about").Text = Localization::GetString(challenge.challengeDescription);
        row.Listen(row.Get<Engine::Button>("button").Clicked, [&challenge] { challenge.ContinueDrillfest(); });
    });
    // Unfinished attempts are shown at the top, which leaves less space for the other challenges.
    const float strip = left.empty() ? 0 : continueChallenges->GetNode().GetSize().Y + 14;
    // For example, if the upper list is 100 high, the strip is 114 and the lower list loses that
    // much. Without unfinished runs it gets its full height back.
    challenges->GetNode().SetSize({challenges->GetNode().GetSize().X, fullHeight - strip});

    const Challenges open = FindChallenges([](const auto& one) { return one.IsAvailable(); });
    challenges->Show(open.size(), [this, open](Engine::ListRow& row, size_t i) { ShowChallenge(row, *open[i]); });
    const size_t all = DrillfestChallenges::Get().GetAll().size();
    // Medals are counted among the available challenges but compared with all of them. With 20
    // challenges, 12 available and 5 medals, the texts get 5 of 20 and 8 locked.
    const auto won = std::ranges::count_if(open, [](const auto* one) { return one->GetMedal() != nullptr; });
    medalCount->Text =
        Localization::GetString("fest_medals", {"count", std::to_string(won), "all", std::to_string(all)});
    locked->Text =
        open.size() == all ? "" : Localization::GetString("fest_locked", {"count", std::to_string(all - open.size())});
}

void DrillfestMenu::ShowChallenge(Engine::ListRow& row, const DrillfestChallengeDefinition& challenge) {
    const auto picture = [&](const std::string& name) { return GetApp().Resources.GetSprite(name); };
    const Engine::Sprite* medal = challenge.GetMedal();
    row.Get<Engine::Image>("photo/picture").Picture = picture("area/" + challenge.GetProvince());
    // GetMedal returns null if no medal has been won, and a placeholder picture is shown then.
    row.Get<Engine::Image>("medal").Picture = medal ? medal : picture("medal/none");
    row.Get<Engine::Label>("choose/name").Text = Localization::GetString(challenge.challengeName);
    row.Get<Engine::Label>("about").Text = Localization::GetString(challenge.challengeDescription);
    row.Get<Engine::Label>("score").Text = DescribeDrillfestScore(challenge);
    // Set for both kinds, so that a row that showed a campaign before doesn't keep its mark.
    row.GetNode().Find("campaign")->SetActive(challenge.IsCampaign());
    row.Listen(row.Get<Engine::Button>("choose").Clicked, [this, &challenge] { Start(challenge); });
}

// Starts at once if no run is in the way. Otherwise the start becomes the action of a question
// that names the run to be lost, which may be a different challenge from the one clicked.
void DrillfestMenu::Start(const DrillfestChallengeDefinition& challenge) {
    const auto start = [&challenge] { challenge.StartDrillfest(); };
    const DrillfestChallengeDefinition* left = FindRunInTheWay(challenge);
    if (!left) return start();
    OpenInfoBox("start_anew", "start_anew_confirm_question", {this, start},
                {"save", Localization::GetString(left->challengeName)}, "button_confirm");
}

// ---- Resetting all results

void DrillfestMenu::AskToReset() {
    GlobalPopupConfig question =
        GlobalPopupConfig::Question(Localization::GetString("fest_reset_question"), "fest_reset_agree");
    question.HeaderText = Localization::GetString("fest_reset");
    GlobalPopup::Ask(std::move(question), {this, [this] { ResetDrillfestData(); }});
}

// Deletes all results. The copy on the server is updated as soon as the server is available.
void DrillfestMenu::ResetDrillfestData() {
    // The local save comes first: if it can't be reset, the player gets a message, and neither the
    // lists nor the cloud are touched.
    if (!SavefileHelper::Instance()->ResetDrillfest()) {
        return static_cast<void>(GlobalPopup::Display(Localization::GetString("fest_reset_failed")));
    }
    // Shows the result without waiting for the cloud, which may be slow or absent.
    ShowAll();
    CloudSaver& cloud = *CloudSaver::Instance();
    if (!cloud.HasCloud()) return;
    constexpr Base::Log log("DrillfestMenu");
    // A failure here is only logged, since the local reset has already succeeded.
    cloud.WriteCloud()
        .Then(this, [log] { log.Info("Deleted drillfest data and saved it to cloud"); })
        .Catch(this,
               [log](const std::exception& error) { log.Info("The cloud save is reset later: {}", error.what()); });
}

}  // namespace Gushmere::Client
