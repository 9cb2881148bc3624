#include "client/menus/hub/ResultSheet.hpp"

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/menus/hub/LobbyTexts.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ResultSheet);

std::string GetName(const ResultSheet::Player& player) {
    return player.UserID < 0 ? GetBotName(player.UserName) : player.UserName;
}

void ResultSheet::Setup(const Player& player, int place) {
    constexpr std::array Medals{"board/medal_first", "board/medal_second", "board/medal_third"};
    isBest = place == 0;
    const bool isOwn = player.UserID == MultiplayerManager::Instance()->Session.UserID;
    const auto medalOf = static_cast<size_t>(place);
    own->SetActive(isOwn);
    medal->GetNode().SetActive(medalOf < Medals.size());
    if (medalOf < Medals.size()) medal->Picture = GetApp().Resources.GetSprite(Medals[medalOf]);
    rank->Text = std::to_string(place + 1);
    name->Text = isOwn ? Localization::GetString("lobby_you") : GetName(player);
    player.UserID < 0 ? portrait->ShowTenant(player.UserName) : portrait->UpdateCosmetics(player.UserID);
    score->Text = FormatMoney(player.Score);
    score->Tint = GetApp().Resources.GetColor(player.Score < 0 ? "red" : "ink");
    watch->GetNode().SetActive(player.Score != 0);  // hides the button, since a level without a result has no recording
    badge->SetStamp(player.Badge);
    if (badge->HasStamp()) {  // makes room for the stamp
        constexpr Vec2 Aside{-60, 0};
        for (Node* one : {&medal->GetNode(), &rank->GetNode()}) one->SetPosition(one->GetPosition() + Aside);
    }
    sheet->SetPosition({0, dropHeight});
    banner->SetActive(false);
}

Routine ResultSheet::DropIn(int turn) { return DropSheet(*this, *sheet, *dustParticles, dropHeight, 0.55f, turn); }

Routine ResultSheet::Stamp() { return badge->Press(); }
Routine ResultSheet::Crown() { return laurel->Crown(*banner); }

void ResultSheet::ShowAll() {
    StopRoutines();
    sheet->SetPosition({});
    badge->ShowAtOnce();
    laurel->ShowAtOnce(*banner, isBest);
}

}  // namespace Gushmere::Client
