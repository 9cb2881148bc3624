#include "client/town/street/BuildingPanel.hpp"

#include <algorithm>
#include <array>
#include <utility>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/GuyMapping.hpp"
#include "client/foundation/content/Mappings.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/foundation/widgets/InputNavigator.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/DiaDoek.hpp"
#include "client/town/street/LoanPanel.hpp"
#include "client/town/street/MainStreet.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(BuildingPanel);

constexpr float HeaderHeight = 36, TicketHeight = 100;
// Font sizes and heights of the shopkeeper's text: Usual beside other content, Lone if the sheet shows nothing else,
// Long for a long text.
constexpr float UsualFont = 36, UsualHeight = 216, LoneFont = 46, LoneHeight = 264, LongHeight = 480;

constexpr Color OwnedPaper{0.7765f, 0.7765f, 0.7765f, 1};

static std::string KeyOf(const TicketInfo& ticket) { return ticket.Label + ":" + ticket.Subject; }

void BuildingPanel::Created() {
    fullHeight = GetNode().GetSize().Y;
    Listen(confirmButton->Clicked, &BuildingPanel::Confirm);
    Listen(diaDoek->buyButton->Clicked, &BuildingPanel::Confirm);
    Listen(cancelButton->Clicked, &BuildingPanel::Cancel);
    Listen(exitButton->Clicked, [this] { MainStreet::Of(GetScene()).BuildingClicked(BuildingType::NONE); });
    Listen(TownEvents::Of(GetScene()).Changed, [this] {
        if (GetNode().IsActive()) Refresh();
    });
    Hide();
}

// ---- Opening and closing

void BuildingPanel::Show(BuildingType building) {
    type = building;
    selected.clear();
    GetNode().SetActive(true);
    loanPanel->GetNode().SetActive(false);
    PlaySound(*this, "interface/scroll_open");
    Refresh();
    tickets->ScrollTo(0);  // otherwise a click at the same place as last time might buy another item
    LateUpdate();          // sets the panel's position before it is drawn for the first time
    panelOpened.Raise(*this, type);
}

void BuildingPanel::ShowSpeaker(const std::string& guest) {
    const auto town = TownState::Now();
    const auto show = [this](const std::string& name, const Sprite* portrait, const Color& color, const Sound* voice) {
        portraitImage->Picture = portrait;
        portraitBackground->Tint = color;
        guyNameText->Text = Localization::GetString("guy_name_short_" + name);
        Greet(voice);
    };
    const Campaign::TenantData* substitute = BuildingOffers::Of(type).FindSubstitute(*town);
    const GuyMap* speaker = GuyMapping::Get().Find(guest);
    isGuestSpeaking = speaker;
    if (speaker) {
        show(speaker->guyID, speaker->portraitSprite, speaker->color, speaker->voice);
    } else if (const TenantMap* tenant = substitute ? TenantMapping::Get().Find(substitute->Name) : nullptr) {
        show(tenant->tenantName, tenant->portraitSprite, tenant->tenantColor, tenant->voice);
    } else if (const GuyMap* keeper = GuyMapping::Get().Find(town->Find(type)->Guy)) {
        show(keeper->guyID, keeper->portraitSprite, keeper->color, keeper->voice);
    }
}

// Lets a person greet the player when they begin to speak.
void BuildingPanel::Greet(const Sound* voice) {
    if (std::exchange(speakingVoice, voice) != voice) Speak(*this, greeting, voice, {.Delay = 0.6f});
}

void BuildingPanel::Hide() {
    Greet(nullptr);
    loanPanel->GetNode().SetActive(false);
    diaDoek->Hide();
    explanation.clear();
    ordered.clear();
    hasClosedTownHall |= IsShowing(BuildingType::TOWNHALL);
    GetNode().SetActive(false);
}

bool BuildingPanel::ConfirmLeaving(std::function<void()> goOn) {
    if (!loanPanel->GetNode().IsActive() || !loanPanel->HasPendingChange()) return true;
    loanPanel->AskBeforeLeaving(std::move(goOn));
    return false;
}

void BuildingPanel::Explain(std::string words, bool hasButton) {
    explanation = std::move(words);
    hasExplainedButton = hasButton;
    selected.clear();
    Refresh();
}

void BuildingPanel::OpenLoan() {
    const auto loan = std::ranges::find(offered, TicketAction::OpenLoan, &TicketInfo::Action);
    if (loan == offered.end()) return;  // loans aren't available now
    selected = KeyOf(*loan);            // selects the loan's ticket, so that its terms stay visible
    Refresh();
    loanPanel->GetNode().SetActive(true);
}

void BuildingPanel::LateUpdate() {
    GetNode().Require<InputNavigator>().answer = diaDoek->GetNode().IsActive() ? *diaDoek->buyButton : *confirmButton;
    const std::array<const Node*, 5> others{&confirmButton->GetNode(), &loanPanel->GetNode(), &*boughtMark,
                                            &inventionImg->GetNode(), &diaDoek->GetNode()};
    const bool hasOnlyText = std::ranges::none_of(others, &Node::IsActive);
    sheetText->FontSize = hasOnlyText ? LoneFont : UsualFont;
    const float width = sheetText->GetNode().GetRect().Width();
    const bool isLong = hasOnlyText && sheetText->GetPreferredSize(width).Y > LoneHeight;
    // The height of a panel that contains only a sentence and up to three tickets. It is low, so that more of the town
    // stays visible.
    constexpr float Low = 370;
    constexpr size_t Few = 2, Most = 3;
    const bool isLow = hasOnlyText && !isLong && offered.size() <= Most;
    const auto headers =
        std::ranges::count_if(offered, [](const TicketInfo& ticket) { return !ticket.Header.empty(); });
    const float low = Low + HeaderHeight * static_cast<float>(headers) + (offered.size() > Few ? TicketHeight : 0);
    GetNode().SetSize({GetNode().GetSize().X, isLow ? low : fullHeight});
    engraving->SetActive(hasOnlyText && !isLow && !isLong);
    sheetText->GetNode().SetSize({sheetText->GetNode().GetSize().X, isLong        ? LongHeight
                                                                    : hasOnlyText ? LoneHeight
                                                                                  : UsualHeight});
    MarkNewUpgrades();
    const Node* speaker = MainStreet::Of(GetScene()).guyManager->GetGuyOnStage();
    const bool isPointedAt = speaker && !isGuestSpeaking;
    textArrow->GetNode().SetActive(isPointedAt);
    if (!isPointedAt) return;
    // One anchor is straight above the speaker, but not at a corner of the panel.
    constexpr float Corner = 110;
    const Node& mouth = *speaker->Find("speechAnchor");
    const float reach = GetNode().GetSize().X / 2 - Corner;
    Node& above = middleSpeechAnchor->GetNode();
    above.SetPosition({std::clamp(textArrow->GetNode().FromPixels(mouth.GetPixelPosition()).X, -reach, reach),
                       above.GetPosition().Y});
    textArrow->SetArrow(*leftSpeechAnchor, *middleSpeechAnchor, *rightSpeechAnchor, true, mouth.GetWorldPosition());
}

// Shows a mark beside the first heading if an upgrade is new. The mark follows the heading when the list scrolls.
void BuildingPanel::MarkNewUpgrades() {
    const bool isAnyNew = std::ranges::any_of(
        offered, [](const TicketInfo& one) { return one.IsNew && one.Action == TicketAction::BuyUpgrade; });
    const auto first = std::ranges::find_if(offered, [](const TicketInfo& one) { return !one.Header.empty(); });
    const ListRow* row = tickets->GetRow(static_cast<size_t>(first - offered.begin()));
    newOfferIndicator->SetActive(isAnyNew && row);
    if (!newOfferIndicator->IsActive()) return;
    const PixelPoint heading = row->GetNode().Find("header")->GetPixelPosition();  // at its upper edge
    const Node& list = tickets->GetNode();
    const Vec2 middle = list.FromPixels(heading) - Vec2{0, HeaderHeight / 2};
    if (!list.GetRect().Contains(middle)) return newOfferIndicator->SetActive(false);
    const float below = GetNode().FromPixels(heading).Y - GetNode().GetRect().Max.Y - HeaderHeight / 2;
    newOfferIndicator->SetPosition({newOfferIndicator->GetPosition().X, below});
}

// ---- Offers

// Returns the visible entries. If the first entry of a group is hidden, the next one gets the group's title.
std::vector<TicketInfo> BuildingPanel::GetTickets() {
    const auto& filters = MainStreet::Of(GetScene()).ticketFilters;
    std::vector<TicketInfo> visible;
    std::string header;
    for (TicketInfo& ticket : BuildingOffers::Of(type).GetTickets(*TownState::Now())) {
        if (!ticket.Header.empty()) header = ticket.Header;
        const auto [first, last] = filters.equal_range(ticket.Label);
        // Calls all filters, because lessons can rely on the call.
        if (std::count_if(first, last, [](const auto& filter) { return !filter.second(); }) > 0) continue;
        ticket.Header = std::exchange(header, {});
        if (ticket.Action == TicketAction::MayorsTips && hasClosedTownHall) ticket.IsNew = false;
        visible.push_back(std::move(ticket));
    }
    return visible;
}

void BuildingPanel::Refresh() {
    offered = GetTickets();
    ownOffer = BuildingOffers::Of(type).GetOwnOffer(*TownState::Now());
    tickets->Show(offered.size(), [this](ListRow& row, size_t index) { FillTicket(row, index); });
    if (TownState::Now()->Player().OwnsUpgrade(ordered)) HandOver(std::exchange(ordered, {}));
    ShowSelected();
    if (loanPanel->GetNode().IsActive()) loanPanel->Refresh();
}

void BuildingPanel::FillTicket(ListRow& row, size_t index) {
    const TicketInfo& ticket = offered[index];
    const bool hasHeader = !ticket.Header.empty();
    row.GetNode().SetSize({row.GetNode().GetSize().X, TicketHeight + (hasHeader ? HeaderHeight : 0)});
    row.Get<Label>("header").Text = ticket.Header;
    const bool isOwned = ticket.IsDone && ticket.Action == TicketAction::None;
    row.Get<Image>("button").Tint = isOwned ? OwnedPaper : Color{1, 1, 1, 1};
    row.Get<Button>("button").GetNode().SetTouchable(ticket.IsInteractable);
    const Sprite* picture = nullptr;
    if (const InventionMap* invention = InventionMapping::Get().Find(ticket.Subject))
        picture = invention->inventionImage;
    if (!ticket.Picture.empty()) picture = GetApp().Resources.GetSprite(ticket.Picture);
    Image& image = row.Get<Image>("button/picture");
    image.Picture = picture;
    image.GetNode().SetActive(picture != nullptr);
    LayOutTicket(row, ticket.Price >= 0, picture != nullptr);
    row.Get<Label>("button/label").Text = ticket.ButtonLabel;
    Label& price = row.Get<Label>("button/price");
    price.GetNode().SetActive(ticket.Price >= 0 && (isOwned || !ticket.IsDone));
    price.Text = FormatPrice(ticket.Price);
    price.Tint = CampaignColors::Get().GetPriceColor(isOwned || ticket.CanPay);
    row.GetNode().Find("button/newIndicator")->SetActive(ticket.IsNew);
    row.GetNode().Find("button/boughtOverlay")->SetActive(ticket.IsDone && !isOwned);
    row.GetNode().Find("button/selected")->SetActive(KeyOf(ticket) == selected);
    row.Listen(row.Get<Button>("button").Clicked, [this, index] { Select(index); });
}

// Shows a ticket with or without a stub for the price. Without a stub or a picture, there is more room for text.
void BuildingPanel::LayOutTicket(ListRow& row, bool hasStub, bool hasPicture) {
    constexpr float Picture = 117, Stub = 173, Edge = 30;
    const std::string path = hasStub ? "town/ticket" : "town/ticket_whole";
    row.Get<StateLook>("button").SetPictures(path);
    row.Get<Image>("button/selected").Picture = GetApp().Resources.GetSprite(path + "_chosen");
    Node& label = row.Get<Label>("button/label").GetNode();
    const float left = hasPicture ? Picture : Edge, right = hasStub ? Stub : Edge;
    label.SetSize({-left - right, label.GetSize().Y});
    label.SetPosition({(left - right) / 2, 0});
}

void BuildingPanel::Select(size_t index) {
    const TicketInfo ticket = offered.at(index);
    loanPanel->GetNode().SetActive(false);
    selected = KeyOf(ticket);
    MarkAsSeen(ticket);
    ticketSelected.Raise(*this, type);
    if (ticket.ActsImmediately) return MainStreet::Of(GetScene()).Do(ticket);
    GetNode().Require<InputNavigator>().Forget();  // the next Return accepts the offer
    Refresh();
}

void BuildingPanel::MarkAsSeen(const TicketInfo& ticket) {
    const auto town = TownState::Now();
    const auto note = [](std::vector<std::string>& seen, const std::string& name) {
        if (std::ranges::find(seen, name) == seen.end()) seen.push_back(name);
    };
    if (ticket.Action == TicketAction::BuyUpgrade) note(town->Save.SeenUpgrades, ticket.Subject);
    if (ticket.Action != TicketAction::TakeOffer) return;
    for (const Campaign::SaloonOffer& offer : town->Data.SaloonOffers) {
        if (std::to_string(offer.ID) == ticket.Subject) note(town->Save.SeenSaloonOffers, offer.DefinitionName);
    }
}

const TicketInfo* BuildingPanel::FindSelected() const {
    const auto found = std::ranges::find(offered, selected, KeyOf);
    if (found != offered.end()) return &*found;
    return ownOffer.Action == TicketAction::None ? nullptr : &ownOffer;
}

void BuildingPanel::ShowSelected() {
    const TicketInfo* ticket = FindSelected();
    const BuildingOffers& offers = BuildingOffers::Of(type);
    const auto town = TownState::Now();
    sheetText->Text = ticket ? ticket->SheetText : explanation.empty() ? offers.GetSheetText(*town) : explanation;
    if (ticket && !ticket->CanPay && town->Player().Money() >= ticket->Price)
        sheetText->Text += "<br>" + Localization::GetString("fest_purse");
    ShowSpeaker(ticket ? ticket->Speaker : "");
    const bool isOnSlide = ShowInvention(ticket);
    const bool canConfirm =
        ticket && ticket->Action != TicketAction::None && !ticket->IsDone && !ticket->ActsImmediately && !isOnSlide;
    confirmButton->GetNode().SetActive(canConfirm);
    cancelButton->GetNode().SetActive(canConfirm && offers.HasCancelButton());
    boughtMark->SetActive(ticket && ticket->IsDone && ticket->Action != TicketAction::None);
    cost->GetNode().SetActive(canConfirm && ticket->Price >= 0);
    if (!ticket && !explanation.empty() && hasExplainedButton) {
        confirmButton->GetNode().SetActive(true);
        ButtonTip::Refuse(*confirmButton, nullptr);
        confirmText->Text = Localization::GetString("ok");
    }
    if (!canConfirm) return;
    ButtonTip::Refuse(*confirmButton, ticket->CanPay ? nullptr : "refusal_money");
    confirmText->Text = ticket->ConfirmText;
    cost->Text = FormatPrice(ticket->Price);
    cost->Tint = CampaignColors::Get().GetPriceColor(ticket->CanPay);
}

// Shows the ticket's upgrade on the slide screen if there is a clip or a picture that explains it, otherwise on the
// sheet. Returns whether it is on the slide screen.
bool BuildingPanel::ShowInvention(const TicketInfo* ticket) {
    const InventionMap* invention =
        ticket && !ticket->Subject.empty() ? InventionMapping::Get().Find(ticket->Subject) : nullptr;
    const bool isOnSlide = invention && diaDoek->LoadUpgrade(*ticket, *invention);
    isOnSlide ? diaDoek->Open() : diaDoek->Close();
    inventionImg->GetNode().SetActive(invention && !isOnSlide);
    if (invention) inventionImg->Picture = invention->inventionImage;
    return isOnSlide;
}

void BuildingPanel::Cancel() {
    selected.clear();
    Refresh();
}

void BuildingPanel::Confirm() {
    const TicketInfo* chosen = FindSelected();
    if (!chosen || !chosen->CanPay || chosen->IsDone) return;
    const TicketInfo ticket = *chosen;
    MainStreet& street = MainStreet::Of(GetScene());
    const int before = TownState::Now()->Player().Money();
    const bool isSaloon = Campaign::FindTownBuilding(NameOf(type))->Kind == Campaign::BuildingKind::Saloon;
    if (ticket.Price > 0 || isSaloon) PlaySound(*this, "town/buy");
    if (ticket.Action == TicketAction::BuyUpgrade) ordered = ticket.Subject;
    if (ticket.Action != TicketAction::BuyDynamite) selected.clear();  // the next dynamite is offered at once
    explanation.clear();    // the thanks for an earlier purchase, because this one can still be refused
    ++confirmButton->Turn;  // a click that was aimed at this offer must not accept the next one
    ++diaDoek->buyButton->Turn;
    street.Do(ticket);
    const auto town = TownState::Now();
    if (!GetNode().IsActive() || !town) return;
    // Updates the button at once: in online campaigns, the server confirms or refuses the purchase later.
    ShowSelected();
    street.cards->ShowMoney(town->Player().Money() - before, confirmButton->GetNode());
}

// Lets the shopkeeper thank the player, and animates the purchased item, which flies to the player's card.
void BuildingPanel::HandOver(const std::string& upgrade) {
    const InventionMap* invention = InventionMapping::Get().Find(upgrade);
    if (invention) MainStreet::Of(GetScene()).cards->ShowPurchase(invention->inventionImage, inventionImg->GetNode());
    explanation = BuildingOffers::Of(type).GetPurchaseText();
    hasExplainedButton = false;
}

}  // namespace Gushmere::Client
