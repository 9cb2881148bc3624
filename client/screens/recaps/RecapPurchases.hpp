#pragma once
#include "client/screens/recaps/LevelRecap.hpp"

namespace Engine {
struct Sprite;
}

namespace Gushmere::Client {

// Something that a player paid for in a year, and what is told of it: his loan, then deals, then inventions.
struct RecapPurchase {
    const Engine::Sprite* Picture = nullptr;
    std::string Text;
    bool IsDeal = false;  // struck in the saloon
};
std::vector<RecapPurchase> GetRecapPurchases(const LevelRecapRow& row, const Campaign::Campaign& definition);

// What a deal changed in its year: "Pipes for ¥3 a yard".
std::string DescribeDeal(const Campaign::SaloonOffer& offer, const Campaign::SaloonOfferDefinition& definition);

}  // namespace Gushmere::Client
