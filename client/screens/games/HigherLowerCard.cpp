#include "client/screens/games/HigherLowerCard.hpp"

#include <array>
#include <cmath>

#include "client/foundation/content/GuyMapping.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/screens/games/HigherLowerMiniGame.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(CardFace);
ENGINE_COMPONENT(HigherLowerCard);

constexpr int Jack = 9, Ace = 12;
constexpr float Column = 37, Height = 96;  // distances of the outer symbols from the card's centre

// Returns the positions of the symbols on the cards from two to ten. Columns are counted from the left and heights from
// the bottom, both from -1 to 1.
static std::vector<Vec2> GetPips(int rank) {
    const float third = 1 / 3.f;
    const std::vector<Vec2> four{{-1, 1}, {1, 1}, {-1, -1}, {1, -1}};
    const auto with = [](std::vector<Vec2> pips, std::initializer_list<Vec2> more) {
        pips.insert(pips.end(), more);
        return pips;
    };
    const std::vector<Vec2> six = with(four, {{-1, 0}, {1, 0}});
    const std::vector<Vec2> eight = with(four, {{-1, third}, {1, third}, {-1, -third}, {1, -third}});
    switch (rank + 2) {
        case 2:
            return {{0, 1}, {0, -1}};
        case 3:
            return {{0, 1}, {0, 0}, {0, -1}};
        case 4:
            return four;
        case 5:
            return with(four, {{0, 0}});
        case 6:
            return six;
        case 7:
            return with(six, {{0, 0.5f}});
        case 8:
            return with(six, {{0, 0.5f}, {0, -0.5f}});
        case 9:
            return with(eight, {{0, 0}});
        default:
            return with(eight, {{0, 2 * third}, {0, -2 * third}});
    }
}

static std::string GetRankText(int rank) {
    constexpr std::array court{"J", "Q", "K", "A"};
    return rank < Jack ? std::to_string(rank + 2) : court.at(static_cast<size_t>(rank - Jack));
}

void CardFace::Show(const std::optional<Campaign::PlayingCard>& card) {
    shown = card;
    sheet->Picture = card ? frontPicture : backPicture;
    front->SetActive(card.has_value());
    if (!card) return;
    const bool isRed = card->Suit == Campaign::CardSuit::Hearts || card->Suit == Campaign::CardSuit::Diamonds;
    for (const auto& label : ranks) {
        label->Text = GetRankText(card->Rank);
        label->Tint = isRed ? Color{0.6f, 0.18f, 0.11f, 1} : Color{0.19f, 0.15f, 0.17f, 1};
    }
    for (const auto& corner : corners) corner->Picture = suits.at(static_cast<size_t>(card->Suit));
    const bool isFaceCard = card->Rank >= Jack && card->Rank < Ace;
    court->SetActive(isFaceCard);
    pips->SetActive(!isFaceCard);
    isFaceCard ? ShowPerson(*card) : PlacePips(*card);
}

void CardFace::PlacePips(const Campaign::PlayingCard& card) {
    for (size_t i = pips->ChildCount(); i > 0; --i) pips->GetChild(i - 1).Destroy();
    const bool isAce = card.Rank == Ace;
    for (const Vec2 place : isAce ? std::vector<Vec2>{{0, 0}} : GetPips(card.Rank)) {
        Node& pip = pips->AddChild();
        const float size = isAce ? aceSize : pipSize;
        pip.SetSize({size, size});
        pip.SetPosition({place.X * Column, place.Y * Height});
        pip.SetAngle(place.Y < 0 ? 180.f : 0.f);
        pip.Add<Image>([&](Image& image) {
            image.Picture = suits.at(static_cast<size_t>(card.Suit));
            image.BlocksTouch = false;
        });
    }
}

void CardFace::ShowPerson(const Campaign::PlayingCard& card) {
    const std::string& name = people.at(static_cast<size_t>(card.Suit) * 3 + static_cast<size_t>(card.Rank - Jack));
    if (const TenantMap* tenant = TenantMapping::Get().Find(name)) {
        person->Picture = tenant->portraitSprite;
        background->Tint = tenant->tenantColor;
    } else if (const GuyMap* guy = GuyMapping::Get().Find(name)) {
        person->Picture = guy->portraitSprite;
        background->Tint = guy->color;
    }
}

constexpr float DealTime = 0.35f, Lift = 0.12f;

void HigherLowerCard::Link(HigherLowerMiniGame& game) {
    Listen(voteHigher->Clicked, [&game] { game.GuessHigher(); });
    Listen(voteLower->Clicked, [&game] { game.GuessLower(); });
    ChangeImage({});
}

void HigherLowerCard::SetButtons(bool state) {
    voteHigher->GetNode().SetActive(state);
    voteLower->GetNode().SetActive(state);
    glow->SetActive(state);
}

// Turns the card around its vertical axis, slightly above the table.
Routine HigherLowerCard::FlipCard(Card card) {
    Node& node = cardImage->GetNode();
    bool isTurned = false;
    for (float time = 0; time < flipDuration; time += GetClock().Delta) {
        const float share = time / flipDuration, lifted = 1 + Lift * std::sin(share * 3.14159f);
        if (!isTurned && share >= 0.5f) {
            isTurned = true;
            ChangeImage(card);
        }
        node.SetScale(Vec2{std::abs(std::cos(share * 3.14159f)) * lifted, lifted});
        co_await NextFrame{};
    }
    ChangeImage(card);
    node.SetScale(1);
}

Routine HigherLowerCard::Deal(Vec2 from, float delay) {
    Node& node = cardImage->GetNode();
    const Vec2 to = node.GetPosition();
    node.SetPosition(from);
    node.SetActive(false);
    co_await Seconds{delay};
    node.SetActive(true);
    PlaySound(*this, "games/card_flip", {.Volume = 0.5f});
    for (float time = 0; time < DealTime; time += GetClock().Delta) {
        const float share = Ease::Out(time / DealTime);
        node.SetPosition(from + (to - from) * share);
        node.SetAngle((1 - share) * 200);
        co_await NextFrame{};
    }
    node.SetPosition(to);
    node.SetAngle(0);
}

Routine HigherLowerCard::Shake() {
    Node& node = cardImage->GetNode();
    const Vec2 rest = node.GetPosition();
    for (float time = 0; time < 0.5f; time += GetClock().Delta) {
        node.SetPosition(rest + Vec2{std::sin(time * 48) * 16 * (1 - time / 0.5f), 0});
        co_await NextFrame{};
    }
    node.SetPosition(rest);
}

}  // namespace Gushmere::Client
