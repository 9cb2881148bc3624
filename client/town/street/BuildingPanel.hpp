#pragma once
#include <functional>
#include <vector>

#include "client/foundation/popups/SpeechArrow.hpp"
#include "client/foundation/widgets/ClipWindow.hpp"
#include "client/town/offers/BuildingOffers.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

class LoanPanel;

// What the player sees of a building that he visits: on the left a sheet with what its keeper says, on the right the
// tickets. It shows what BuildingOffers says; the MainStreet carries out what is confirmed.
class BuildingPanel : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, guyNameText), (Engine::Child<Engine::Image>, portraitImage),
                     (Engine::Child<Engine::Image>, portraitBackground), (Engine::Child<Engine::Label>, sheetText),
                     (Engine::Child<Engine::Node>, engraving),  // fills an empty sheet
                     (Engine::Child<Engine::Label>, upgradeTitle), (Engine::Child<Engine::Image>, inventionImg),
                     (Engine::Child<Engine::Node>, slide),        // rolls down with a clip of the invention
                     (Engine::Child<Engine::Node>, pictureHint),  // asks to touch the invention's picture
                     (Engine::Child<ClipWindow>, showMeWindow), (Engine::Child<Engine::List>, tickets),
                     (Engine::Child<Engine::Button>, confirmButton), (Engine::Child<Engine::Label>, confirmText),
                     (Engine::Child<Engine::Label>, cost), (Engine::Child<Engine::Node>, boughtMark),
                     (Engine::Child<Engine::Button>, exitButton), (Engine::Child<LoanPanel>, loanPanel),
                     (Engine::Child<SkewedTextArrow>, textArrow), (Engine::Child<SpeechArrowAnchor>, leftSpeechAnchor),
                     (Engine::Child<SpeechArrowAnchor>, middleSpeechAnchor),
                     (Engine::Child<SpeechArrowAnchor>, rightSpeechAnchor), (float, openHeight, 300),  // of the slide
                     (float, openTime, 0.35f))

    Base::Event<BuildingPanel, BuildingType> panelOpened, ticketSelected;  // for who explains the town

    void Created() override;
    void Update() override;
    void LateUpdate() override;

    void Show(BuildingType building);
    void Hide();
    bool IsShowing(BuildingType building) const { return GetNode().IsActive() && type == building; }
    // False: it asks the player what is to become of an unfinished loan, and then goes on.
    bool MayLeave(std::function<void()> goOn);
    void OpenLoan();
    void Select(size_t index);
    // Somebody explains the panel: he says this until a ticket is chosen. None is now.
    void Explain(std::string words, bool hasButton = false);

private:
    void ShowSpeaker(const std::string& guest);  // or the keeper, or who stands in for him
    std::vector<TicketInfo> GetTickets() const;
    void Refresh();
    void ShowStub(Engine::ListRow& row, bool hasStub);
    void FillTicket(Engine::ListRow& row, size_t index);
    void ShowSelected();
    void ShowInvention(const TicketInfo& ticket);
    void MarkAsSeen(const TicketInfo& ticket);
    void Confirm();
    void HandOver(const TicketInfo& ticket);
    Engine::Routine UnrollSlide();

    BuildingType type = BuildingType::NONE;
    std::vector<TicketInfo> offered;
    std::string explanation;
    bool hasExplainedButton = false;
    bool isGuestSpeaking = false;  // a regular of the saloon: the figure on the stage is the keeper
    std::string selected;          // a ticket's label and subject; empty while none is
    float fullHeight = 0;
};

}  // namespace Gushmere::Client
