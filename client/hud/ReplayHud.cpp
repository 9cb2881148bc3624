#include "client/hud/ReplayHud.hpp"

#include "client/foundation/helpers/Money.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ReplayHud);

ReplayHud& ReplayHud::Of(Engine::Scene& scene) { return scene.Find("hud/replay")->Require<ReplayHud>(); }

void ReplayHud::Show(const ReplayInfo& info) {
    GetNode().SetActive(true);
    GetScene().Find("hud/buying")->SetActive(false);
    usernameText->Text = Localization::GetString("replay_by", {"username", Engine::PlainText(info.userName)});
    replayInfoText->Text = info.GetText();
}

void ReplayHud::Update() {
    loanText->Text = Localization::GetString(
        "loan_amount", {"amount", FormatCurrencyDisplayStringSymbol(GetLevel().TotalDebt().Double())});
}

}  // namespace Gushmere::Client
