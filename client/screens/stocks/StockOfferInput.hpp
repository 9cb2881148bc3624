#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "core/campaign/CampaignData.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/TextField.hpp"

namespace Gushmere::Client {

// An offer as a player writes it: 12000 or 12,000. Players may offer what they have, less what they owe.
namespace StockOffer {
std::optional<int64_t> Parse(std::string_view text);  // none: not a whole number
int GetMaxOffer(const Campaign::CampaignData& data);  // at least 1
}  // namespace StockOffer

// The line on which a player writes his offer, and what hands it in.
//
//   offer->MaxOffer = StockOffer::GetMaxOffer(data);
//   Listen(offer->Submitted, [this](auto&, int bid) { ... });
class StockOfferInput : public Engine::Component {
public:
#define STOCK_OFFER_INPUT_FIELDS(F)                                            \
    F(Engine::Child<Engine::TextField>, offerField, {})                        \
    F(Engine::Child<Engine::Button>, allInButton, {})                          \
    F(Engine::Child<Engine::Button>, submissionButton, {})                     \
    F(Engine::Child<Engine::Label>, maxOfferAmount, {})                        \
    F(Engine::Color, validOfferColor, {31 / 255.f, 40 / 255.f, 56 / 255.f, 1}) \
    F(Engine::Color, invalidOfferColor, {222 / 255.f, 82 / 255.f, 52 / 255.f, 1})
    GUSHMERE_FIELDS(STOCK_OFFER_INPUT_FIELDS)
#undef STOCK_OFFER_INPUT_FIELDS

    Base::Event<StockOfferInput, int> Submitted;

    void SetMaxOffer(int offer);
    void AllIn();
    void SubmitOffer();
    void Lock();    // an offer that was handed in stays as it is
    void Unlock();  // it wasn't taken

    void Created() override;

private:
    bool Judge();
    void ValidateAndParseOffer();
    int maxOffer = 1;
};

}  // namespace Gushmere::Client
