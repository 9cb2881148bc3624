#include "client/menus/hub/GameInfo.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(GameInfo);
ENGINE_COMPONENT(InvitePopup);

static void ShowFacts(Engine::List& list, const std::vector<GameFact>& facts) {
    list.Show(facts.size(), [facts](Engine::ListRow& row, size_t i) {
        row.Get<Engine::Image>("icon").ShowSprite(facts[i].Picture);
        row.Get<Engine::Label>("text").Text = facts[i].Text;
    });
}

std::string GetAreaPicture(const std::string& province) {
    const std::string picture = "area/" + province;
    return GetRunningApp().Resources.HasSprite(picture) ? picture : "area/fertile";
}

// ---- The card

void GameInfo::Created() {
    Listen(away->Clicked, [this] { GetNode().SetActive(false); });
}

void GameInfo::ShowAt(Engine::Node& asked, const LobbyNote& note, int game) {
    shownGame = game;
    GetNode().SetActive(true);
    GetNode().ArrangeNow();
    areaImage->ShowSprite(GetAreaPicture(note.Province));
    cardPin->ShowSprite(GetPinPicture(note));
    ShowFacts(*facts, {});
    waiting->SetActive(true);
    waitText->SetActive(!note.IsSingleGame());
    button = asked;
    Place(4);
}

void GameInfo::Tell(int game, const std::vector<GameFact>& what) {
    if (game != shownGame) return;
    waiting->SetActive(false);
    waitText->SetActive(false);
    ShowFacts(*facts, what);
    Place(what.size());
}

// Places the card below the button that opened it, and within the screen. Its height depends on the number of lines.
void GameInfo::Place(size_t lines) {
    constexpr float Photo = 250, Line = 54;
    card->SetSize({card->GetSize().X, Photo + Line * static_cast<float>(lines)});
    if (!button) return;
    const Engine::Rect room = GetNode().GetRect();
    const Engine::Vec2 size = card->GetSize();
    const Engine::Vec2 at = GetNode().FromPixels(button->GetPixelPosition());
    card->SetPosition({std::clamp(at.X, room.Min.X + size.X / 2, room.Max.X - size.X / 2),
                       std::clamp(at.Y, room.Min.Y + size.Y, room.Max.Y)});
}

// ---- The invitation

void InvitePopup::Created() {
    Listen(yesButton->Clicked, [this] { Answer(true); });
    Listen(noButton->Clicked, [this] { Answer(false); });
    Listen(close->Clicked, [this] { GetNode().SetActive(false); });
}

void InvitePopup::Answer(bool accepts) {
    GetNode().SetActive(false);
    answer(accepts);
}

void InvitePopup::Show(const LobbyNote::Invite& invite, std::function<void(bool accepts)> next) {
    if (!invite.MpCampaignSettings && !invite.SingleGameLevelInfo) {
        return Base::Log("LobbyMenu").Error("Both SingleLevelInfo and CampaignInfo are null, can't show invite popup");
    }
    answer = std::move(next);
    GetNode().SetActive(true);
    dialogText->Text =
        Localization::GetString("invite_popup_text", {"username", Engine::PlainText(invite.CreatorName)}) + "<br>" +
        FormatInvite(invite);
    areaImage->ShowSprite(GetAreaPicture(GetProvince(invite)));
    ShowFacts(*facts, DescribeInvite(invite, "campaign_info_turn_timer_hours"));
}

}  // namespace Gushmere::Client
