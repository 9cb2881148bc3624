#pragma once
#include "client/screens/recaps/LevelRecap.hpp"

namespace Engine {
struct Sprite;
}

namespace Gushmere::Client {

// A player's purchase in a year, with its description. Loans come first, then deals and upgrades.
struct RecapPurchase {
    const Engine::Sprite* Picture = nullptr;
    std::string Text;
    bool IsDeal = false;  // a deal from the saloon
};
std::vector<RecapPurchase> GetRecapPurchases(const LevelRecapRow& row, const Campaign::Campaign& definition);

// Describes the effect of a deal, such as "Pipes for ¥3 a yard".
std::string DescribeDeal(const Campaign::SaloonOffer& offer, const Campaign::SaloonOfferDefinition& definition);

}  // namespace Gushmere::Client
