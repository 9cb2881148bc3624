#include "client/town/street/DiaDoek.hpp"

#include <algorithm>

#include "client/foundation/content/Mappings.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(DiaDoek);

bool DiaDoek::LoadUpgrade(const TicketInfo& ticket, const InventionMap& map) {
    const TutorialReplayData* clip = ClipList::Find(map.tutorialReplay);
    if (!clip && !map.tutorialImage) return false;
    upgradeTitle->Text = Localization::GetString("upgrade_preview_title", {"upgradename", ticket.ButtonLabel});
    description->Text = ticket.SheetText;
    invention->Picture = map.inventionImage;
    showMeWindow->SetReplayData(clip);
    showMeWindow->GetNode().SetActive(clip != nullptr);
    tutorialImage->Picture = map.tutorialImage;
    tutorialImage->GetNode().SetActive(map.tutorialImage != nullptr);
    cost->Text = FormatPrice(ticket.Price);
    cost->Tint = CampaignColors::Get().GetPriceColor(ticket.IsDone || ticket.CanPay);
    buyButton->GetNode().SetActive(!ticket.IsDone);
    buyText->Text = ticket.ConfirmText;
    ButtonTip::Refuse(*buyButton, GetPriceRefusal(TownState::Now()->Data, ticket.Price));
    return true;
}

void DiaDoek::Open() {
    if (!isOpen) PlaySound(*this, "interface/scroll_open");
    isOpen = true;
    GetNode().SetActive(true);
}

void DiaDoek::Close() {
    if (isOpen) PlaySound(*this, "interface/scroll_close");
    isOpen = false;
}

void DiaDoek::Hide() {
    isOpen = false;
    content->SetSize({content->GetSize().X, 0});
    showMeWindow->SetReplayData(nullptr);
    GetNode().SetActive(false);
}

void DiaDoek::Update() {
    const float step = openHeight / openTime * GetClock().RealDelta, height = content->GetSize().Y;
    content->SetSize({content->GetSize().X, std::clamp(height + (isOpen ? step : -step), 0.f, openHeight)});
    if (!isOpen && content->GetSize().Y <= 0) Hide();
}

}  // namespace Gushmere::Client
