#include "client/screens/stocks/StockOfferInput.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "base/ParseNumber.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(StockOfferInput);

std::optional<int64_t> StockOffer::Parse(std::string_view text) {
    std::string digits(text);
    const std::string_view separator = CURRENCY_THOUSANDS_SEPARATOR;
    for (size_t at = 0; (at = digits.find(separator, at)) != std::string::npos;) digits.erase(at, separator.size());
    return Base::ParseNumber<int64_t>(digits);
}

int StockOffer::GetMaxOffer(const Campaign::CampaignData& data) {
    const Campaign::TenantData& player = data.ActivePlayer();
    const int64_t left = data.ActivePlayerSpendableMoney() - int64_t{player.LoanUnits} * data.Campaign->LoanUnitSize;
    return static_cast<int>(std::max<int64_t>(1, left));
}

void StockOfferInput::Created() {
    Listen(offerField->Changed, [this] { ValidateOffer(); });
    Listen(offerField->Ended, &StockOfferInput::ValidateAndParseOffer);
    Listen(allInButton->Clicked, &StockOfferInput::AllIn);
    Listen(submissionButton->Clicked, &StockOfferInput::SubmitOffer);
    submissionButton->Interactable = false;
}

void StockOfferInput::SetMaxOffer(int offer) {
    maxOffer = offer;
    maxOfferAmount->Text = FormatMoney(offer);
}

// Checks the typed offer. Also called while the player is typing, so that the button is enabled in time.
bool StockOfferInput::ValidateOffer() {
    const auto offer = StockOffer::Parse(offerField->Text);
    const bool isValid = offer && *offer >= 1 && *offer <= maxOffer;
    offerField->label->Tint = isValid ? validOfferColor : invalidOfferColor;
    submissionButton->Interactable = isValid && offerField->Interactable;
    return isValid;
}

void StockOfferInput::ValidateAndParseOffer() {
    const auto offer = StockOffer::Parse(offerField->Text);
    offerField->Text = offer ? FormatAmount(*offer) : "";
    ValidateOffer();
}

void StockOfferInput::AllIn() {
    offerField->Text = FormatAmount(maxOffer);
    ValidateOffer();
}

void StockOfferInput::SubmitOffer() {
    if (!offerField->Interactable) return;
    const auto offer = StockOffer::Parse(offerField->Text);
    if (!offer) return Base::Log("StockOfferInput").Error("Bad stock offer input");
    if (!ValidateOffer()) return;
    Submitted.Raise(*this, static_cast<int>(*offer));
}

Engine::Routine StockOfferInput::Send() {
    GetNode().Require<Engine::ClipPlayer>().Play("send");
    PlaySound(*this, "auction/placed");
    co_await Engine::Seconds{0.7f};
}

void StockOfferInput::Lock() {
    offerField->Interactable = allInButton->Interactable = submissionButton->Interactable = false;
}

void StockOfferInput::Unlock() {
    offerField->Interactable = allInButton->Interactable = true;
    ValidateOffer();
}

}  // namespace Gushmere::Client
