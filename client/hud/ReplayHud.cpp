#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/level/LevelView.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

// The title above a recording, in place of the toolbar.
class ReplayHud : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, usernameText), (Engine::Child<Engine::Label>, replayInfoText),
                     (Engine::Child<Engine::Label>, loanText))

    void Start() override {
        const HandOver& given = SceneSwitcher::Instance()->HandOver;
        if (!given.HasReplay()) return GetNode().SetActive(false);
        GetScene().Find("hud/buying")->SetActive(false);
        const std::string& player = given.ReplayInfo.userName;
        usernameText->Text = Localization::GetString("replay_by", {"username", Engine::PlainText(player)});
        usernameText->GetNode().SetActive(!player.empty());  // hidden for a developer's own recording
        replayInfoText->Text = given.ReplayInfo.GetText();
        replayInfoText->GetNode().SetActive(!replayInfoText->Text.empty());
    }

    void Update() override {
        const double debt = TotalDebt(GetLevel().Data()).Double();
        loanText->GetNode().SetActive(debt > 0);
        loanText->Text = Localization::GetString("loan_amount", {"amount", FormatMoney(debt)});
    }
};
ENGINE_COMPONENT(ReplayHud);

// Shows the level's seed, so that players can use the same land again.
class SceneSwitcherSeedDisplay : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, singleGameOnly))

    void Update() override {
        const HandOver& given = SceneSwitcher::Instance()->HandOver;
        const bool isShown = given.LevelGenInput && (given.Kind.Type == GameType::SingleGame || !singleGameOnly);
        GetNode().SetOpacity(isShown ? 1.f : 0.f);
        GetNode().Require<Engine::Label>().Text =
            isShown ? Localization::Join(Localization::GetString("seed_nr"), std::to_string(given.LevelGenInput->Seed))
                    : "";
    }
};
ENGINE_COMPONENT(SceneSwitcherSeedDisplay);

}  // namespace Gushmere::Client
