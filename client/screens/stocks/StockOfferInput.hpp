#pragma once
#include <cstdint>
#include <optional>
#include <string_view>

#include "core/campaign/CampaignData.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/TextField.hpp"

namespace Gushmere::Client {

// Functions for offers that players type, such as 12000 or 12'000. The maximum is the player's money without loans.
namespace StockOffer {
std::optional<int64_t> Parse(std::string_view text);  // empty if the text isn't a whole number
int GetMaxOffer(const Campaign::CampaignData& data);  // returns the highest offer that the player can make, at least 1
}  // namespace StockOffer

// A text field for an offer, with a button to submit it.
//
//   offer->SetMaxOffer(StockOffer::GetMaxOffer(data));
//   Listen(offer->Submitted, [this](auto&, int bid) { ... });
class StockOfferInput : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::TextField>, offerField), (Engine::Child<Engine::Button>, allInButton),
                     (Engine::Child<Engine::Button>, submissionButton), (Engine::Child<Engine::Label>, maxOfferAmount),
                     (Engine::Color, validOfferColor, {31 / 255.f, 40 / 255.f, 56 / 255.f, 1}),
                     (Engine::Color, invalidOfferColor, {222 / 255.f, 82 / 255.f, 52 / 255.f, 1}))

    Base::Event<StockOfferInput, int> Submitted;

    void SetMaxOffer(int offer);
    void AllIn();
    void SubmitOffer();
    void Lock();             // prevents changes after the offer was submitted
    void Unlock();           // allows changes again if the offer wasn't accepted
    Engine::Routine Send();  // animates the letter that contains the offer

    void Created() override;

private:
    bool ValidateOffer();
    void ValidateAndParseOffer();
    int maxOffer = 1;
};

}  // namespace Gushmere::Client
