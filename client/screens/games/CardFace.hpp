#pragma once
#include <optional>
#include <vector>

#include "core/campaign/HigherLower.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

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

}  // namespace Gushmere::Client
