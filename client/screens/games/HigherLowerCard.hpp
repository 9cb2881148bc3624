#pragma once
#include "client/screens/games/CardFace.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

class HigherLowerMiniGame;

// A card in the row, with two buttons to guess whether the next one is higher or lower.
class HigherLowerCard : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, voteHigher), (Engine::Child<Engine::Button>, voteLower),
                     (Engine::Child<CardFace>, cardImage), (Engine::Child<Engine::Node>, glow),
                     (float, flipDuration, 0.5f))

    using Card = std::optional<Campaign::PlayingCard>;

    void Link(HigherLowerMiniGame& game);
    void SetButtons(bool state);
    void ChangeImage(const Card& card) { cardImage->Show(card); }
    bool Shows(const Card& card) const { return cardImage->GetCard() == card; }
    Engine::Routine FlipCard(Card card);
    // Moves the card from the dealer's hand to its place in the row.
    Engine::Routine Deal(Engine::Vec2 from, float delay);
    // Lets the card tremble for a moment, before it reveals an important result.
    Engine::Routine Shake();
};

}  // namespace Gushmere::Client
