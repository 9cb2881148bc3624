#pragma once
#include <optional>
#include <vector>

#include "core/campaign/HigherLower.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A playing card, put together from a sheet, rank, suits and, at court, one of our own people. Without a card it shows
// its back.
class CardFace : public Engine::Component {
public:
    using Sprites = std::vector<const Engine::Sprite*>;
    using Names = std::vector<std::string>;
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, sheet), (Engine::Child<Engine::Node>, front),
                     (Engine::Child<Engine::Node>, pips), (Engine::Child<Engine::Node>, court),
                     (Engine::Child<Engine::Image>, person), (Engine::Child<Engine::Image>, background),
                     (std::vector<Engine::Handle<Engine::Label>>, ranks),
                     (std::vector<Engine::Handle<Engine::Image>>, corners), (const Engine::Sprite*, frontPicture),
                     (const Engine::Sprite*, backPicture), (Sprites, suits),  // as CardSuit counts them
                     (Names, people),  // jack, queen and king of the first suit, of the second
                     (float, pipSize, 44), (float, aceSize, 104))

    void Show(const std::optional<Campaign::PlayingCard>& card);
    const std::optional<Campaign::PlayingCard>& GetCard() const { return shown; }

private:
    void PlacePips(const Campaign::PlayingCard& card);
    void ShowPerson(const Campaign::PlayingCard& card);

    std::optional<Campaign::PlayingCard> shown;
};

}  // namespace Gushmere::Client
