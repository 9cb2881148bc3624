#pragma once
#include <functional>
#include <vector>

#include "client/foundation/popups/SpeechArrow.hpp"
#include "client/town/offers/BuildingOffers.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

class DiaDoek;
class LoanPanel;

// The panel of a building: on the left a sheet with the keeper's text, on the right the offers as tickets.
// BuildingOffers provides the content, and MainStreet performs the actions.
class BuildingPanel : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, guyNameText), (Engine::Child<Engine::Image>, portraitImage),
                     (Engine::Child<Engine::Image>, portraitBackground), (Engine::Child<Engine::Label>, sheetText),
                     (Engine::Child<Engine::Node>, engraving),  // a decoration for sheets with little text
                     (Engine::Child<Engine::Image>, inventionImg), (Engine::Child<DiaDoek>, diaDoek),
                     // pictureHint: shows that the upgrade's picture can be clicked
                     (Engine::Child<Engine::Node>, pictureHint), (Engine::Child<Engine::List>, tickets),
                     (Engine::Child<Engine::Node>, newOfferIndicator),  // visible while a new upgrade wasn't looked at
                     (Engine::Child<Engine::Button>, confirmButton), (Engine::Child<Engine::Button>, cancelButton),
                     (Engine::Child<Engine::Label>, confirmText), (Engine::Child<Engine::Label>, cost),
                     (Engine::Child<Engine::Node>, boughtMark), (Engine::Child<Engine::Button>, exitButton),
                     (Engine::Child<LoanPanel>, loanPanel), (Engine::Child<SkewedTextArrow>, textArrow),
                     (Engine::Child<SpeechArrowAnchor>, leftSpeechAnchor),
                     (Engine::Child<SpeechArrowAnchor>, middleSpeechAnchor),
                     (Engine::Child<SpeechArrowAnchor>, rightSpeechAnchor))

    // Raised when a panel opens, and when a ticket is selected.
    Base::Event<BuildingPanel, BuildingType> panelOpened, ticketSelected;

    void Created() override;
    void LateUpdate() override;

    void Show(BuildingType building);
    void Hide();
    bool IsShowing(BuildingType building) const { return GetNode().IsActive() && type == building; }
    // Returns whether the player can leave. If the loan panel has unconfirmed changes, asks about them and returns
    // false; `goOn` is called after the answer.
    bool ConfirmLeaving(std::function<void()> goOn);
    void OpenLoan();
    void Select(size_t index);
    // Shows an explanation of the panel until a ticket is selected. Deselects the current ticket.
    void Explain(std::string words, bool hasButton = false);

private:
    void ShowSpeaker(const std::string& guest);  // shows `guest`; if it is empty, the shopkeeper or a substitute
    void Greet(const Engine::Sound* voice);
    std::vector<TicketInfo> GetTickets();
    void Refresh();
    void LayOutTicket(Engine::ListRow& row, bool hasStub, bool hasPicture);
    void FillTicket(Engine::ListRow& row, size_t index);
    void ShowSelected();
    const TicketInfo* FindSelected()
        const;  // the selected ticket or the building's own offer; null if there is neither
    bool ShowInvention(const TicketInfo* ticket);
    void MarkAsSeen(const TicketInfo& ticket);
    void Confirm();
    void Cancel();
    void HandOver(const std::string& upgrade);
    void MarkNewUpgrades();

    BuildingType type = BuildingType::NONE;
    std::vector<TicketInfo> offered;
    TicketInfo ownOffer;  // the offer of the building itself
    bool hasClosedTownHall = false;
    std::string explanation;
    std::string ordered;  // the upgrade that the player is buying; in online campaigns, the server answers later
    bool hasExplainedButton = false;
    bool isGuestSpeaking = false;  // a guest of the saloon is speaking, but the keeper's picture is shown
    const Engine::Sound* speakingVoice = nullptr;
    Engine::VoiceId greeting = 0;
    std::string selected;  // the label and subject of the selected ticket; empty if there is none
    float fullHeight = 0;
};

}  // namespace Gushmere::Client
