#include "client/hud/ReplayHud.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/helpers/Money.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ReplayHud);

void ReplayHud::Start() {
    const SceneSwitcher& given = *SceneSwitcher::Instance();
    if (!given.HasReplay()) return GetNode().SetActive(false);
    GetScene().Find("hud/buying")->SetActive(false);
    usernameText->Text =
        Localization::GetString("replay_by", {"username", Engine::PlainText(given.ReplayInfo.userName)});
    replayInfoText->Text = given.ReplayInfo.GetText();
}

void ReplayHud::Update() {
    loanText->Text = Localization::GetString(
        "loan_amount", {"amount", FormatCurrencyDisplayStringSymbol(GetLevel().TotalDebt().Double())});
}

}  // namespace Gushmere::Client
