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
#define CARD_FACE_FIELDS(F)                                                           \
    F(Engine::Child<Engine::Image>, sheet, {})                                        \
    F(Engine::Child<Engine::Node>, front, {})                                         \
    F(Engine::Child<Engine::Node>, pips, {})                                          \
    F(Engine::Child<Engine::Node>, court, {})                                         \
    F(Engine::Child<Engine::Image>, person, {})                                       \
    F(Engine::Child<Engine::Image>, background, {})                                   \
    F(std::vector<Engine::Handle<Engine::Label>>, ranks, {})                          \
    F(std::vector<Engine::Handle<Engine::Image>>, corners, {})                        \
    F(const Engine::Sprite*, frontPicture, nullptr)                                   \
    F(const Engine::Sprite*, backPicture, nullptr)                                    \
    F(Sprites, suits, {}) /* as CardSuit counts them */                               \
    F(Names, people, {})  /* jack, queen and king of the first suit, of the second */ \
    F(float, pipSize, 44)                                                             \
    F(float, aceSize, 104)
    GUSHMERE_FIELDS(CARD_FACE_FIELDS)
#undef CARD_FACE_FIELDS

    void Show(const std::optional<Campaign::PlayingCard>& card);
    const std::optional<Campaign::PlayingCard>& GetCard() const { return shown; }

private:
    void PlacePips(const Campaign::PlayingCard& card);
    void ShowPerson(const Campaign::PlayingCard& card);

    std::optional<Campaign::PlayingCard> shown;
};

}  // namespace Gushmere::Client
