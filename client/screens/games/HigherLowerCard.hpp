#pragma once
#include <optional>
#include <vector>

#include "core/campaign/HigherLower.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

class HigherLowerMiniGame;

// A playing card. It shows its rank and suit or, for court cards, one of the game's characters. While no card is set,
// its back is visible.
class CardFace : public Engine::Component {
public:
    using Sprites = std::vector<const Engine::Sprite*>;
    using Names = std::vector<std::string>;
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, sheet), (Engine::Child<Engine::Node>, front),
                     (Engine::Child<Engine::Node>, pips), (Engine::Child<Engine::Node>, court),
                     (Engine::Child<Engine::Image>, person), (Engine::Child<Engine::Image>, background),
                     (std::vector<Engine::Handle<Engine::Label>>, ranks),
                     (std::vector<Engine::Handle<Engine::Image>>, corners), (const Engine::Sprite*, frontPicture),
                     (const Engine::Sprite*, backPicture), (Sprites, suits),  // suits: in the order of CardSuit
                     (Names, people),  // the court cards' characters: jack, queen and king, suit by suit
                     (float, pipSize, 44), (float, aceSize, 104))

    void Show(const std::optional<Campaign::PlayingCard>& card);
    const std::optional<Campaign::PlayingCard>& GetCard() const { return shown; }

private:
    void PlacePips(const Campaign::PlayingCard& card);
    void ShowPerson(const Campaign::PlayingCard& card);

    std::optional<Campaign::PlayingCard> shown;
};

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
    // Moves the card from the deck to its place in the row.
    Engine::Routine Deal(Engine::Vec2 from, float delay);
    // Lets the card tremble for a moment after a wrong guess.
    Engine::Routine Shake();
};

}  // namespace Gushmere::Client
