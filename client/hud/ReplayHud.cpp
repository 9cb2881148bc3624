#include "client/hud/ReplayHud.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ReplayHud);
ENGINE_COMPONENT(SceneSwitcherSeedDisplay);

void ReplayHud::Start() {
    const HandOver& given = SceneSwitcher::Instance()->HandOver;
    if (!given.HasReplay()) return GetNode().SetActive(false);
    GetScene().Find("hud/buying")->SetActive(false);
    const std::string& player = given.ReplayInfo.userName;
    usernameText->Text = Localization::GetString("replay_by", {"username", Engine::PlainText(player)});
    const SceneSwitcher& scenes = *SceneSwitcher::Instance();
    if (scenes.ReplayReel) usernameText->Text = Engine::PlainText(scenes.ReplayReelUserName);
    // Hidden for a developer's own recording.
    usernameText->GetNode().SetActive(scenes.ReplayReel || !player.empty());
    replayInfoText->Text = given.ReplayInfo.GetText();
    replayInfoText->GetNode().SetActive(!replayInfoText->Text.empty());
}

void ReplayHud::Update() {
    const double debt = TotalDebt(GetLevel().Data()).Double();
    loanText->GetNode().SetActive(debt > 0);
    loanText->Text = Localization::GetString("loan_amount", {"amount", FormatMoney(debt)});
}

void SceneSwitcherSeedDisplay::Update() {
    const HandOver& given = SceneSwitcher::Instance()->HandOver;
    const bool isShown = given.LevelGenInput && (given.Kind.Type == GameType::SingleGame || !singleGameOnly);
    GetNode().SetOpacity(isShown ? 1.f : 0.f);
    GetNode().Require<Engine::Label>().Text =
        isShown ? Localization::Join(Localization::GetString("seed_nr"), std::to_string(given.LevelGenInput->Seed))
                : "";
}

}  // namespace Gushmere::Client
