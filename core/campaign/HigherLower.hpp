/*
 * Describes a card guessing game through an interface with queries, actions and events, and
 * implements it for local play. A caller starts the game and then guesses until Ended() is true;
 * both actions return false if they aren't possible at that moment. The events let a display
 * follow the game without polling it. The factories hand out the interface only, so users don't
 * depend on the implementation.
 */
#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Event.hpp"
#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Campaign {

enum class HigherLowerGuess { Higher = 0, Lower = 1 };
enum class CardSuit : uint8_t { Hearts = 0, Diamonds = 1, Clubs = 2, Spades = 3 };

struct PlayingCard {
    CardSuit Suit{};
    uint8_t Rank = 0;  // 0 (the two) to 12 (the ace)
    // Compares suit and rank, so it identifies exactly one card of a deck. Dealing relies on this
    // to remove the drawn card.
    friend bool operator==(const PlayingCard&, const PlayingCard&) = default;
    std::string ToString() const;
    static std::vector<PlayingCard> GenerateDeck();
};

struct HigherLowerEventArgs {};
struct HigherLowerGuessEventArgs {
    HigherLowerGuess Guess;
    // The card that the guess was about, which is the current one by the time the event is raised.
    PlayingCard ActualCard;
    bool Correct;
};

class IHigherLower {
public:
    // Needed because the factories return owning pointers to the interface.
    virtual ~IHigherLower() = default;
    virtual PlayingCard CurrentCard() const = 0;
    virtual int CurrentTurn() const = 0;
    virtual bool Ended() const = 0;
    virtual bool Lost() const = 0;
    virtual int Prize() const = 0;  // not called by the game itself, but there for layouts
    virtual bool Started() const = 0;
    // The number of right guesses needed to win, one less than NumCards().
    virtual int Turns() const = 0;
    virtual int NumCards() const = 0;
    virtual std::vector<PlayingCard> VisibleCards() const = 0;
    virtual bool Won() const = 0;
    virtual bool Guess(HigherLowerGuess guess) = 0;
    virtual bool Start() = 0;

    // Raised for every accepted guess, after GameWon or GameLost if that guess ends the game.
    Base::Event<IHigherLower, HigherLowerGuessEventArgs> MadeGuess;
    Base::Event<IHigherLower, HigherLowerEventArgs> GameWon;
    Base::Event<IHigherLower, HigherLowerEventArgs> GameLost;
    Base::Event<IHigherLower, HigherLowerEventArgs> GameStarted;
};

// A card game: guess whether the next card is higher or lower. Guessing all cards wins the prize.
class HigherLowerLocal : public IHigherLower {
public:
    // Plays without a tenant: cost and prize stay 0.
    HigherLowerLocal(int numCards, int seed);
    // `turn` is the current card of an interrupted game, or -1 for a new one.
    HigherLowerLocal(CampaignData& campaignData, TenantData& tenant, int prize, int cost, int numCards, int seed,
                     int turn);
    // Takes over the given state without checking that the flags and the turn fit together.
    HigherLowerLocal(bool started, bool won, bool lost, int currentTurn, std::vector<PlayingCard> cards);

    // Throws std::out_of_range if the turn lies outside the row, for example in a game restored
    // without cards.
    PlayingCard CurrentCard() const override { return cards.at(static_cast<size_t>(currentTurn)); }
    int CurrentTurn() const override { return currentTurn; }
    bool Ended() const override { return won || lost; }
    bool Lost() const override { return lost; }
    int Prize() const override { return prize; }
    bool Started() const override { return started; }
    int Turns() const override { return turns; }
    int NumCards() const override { return static_cast<int>(cards.size()); }
    std::vector<PlayingCard> VisibleCards() const override;
    bool Won() const override { return won; }
    const std::vector<PlayingCard>& Cards() const { return cards; }
    // Reveals a card that is still hidden from the player, or nothing if the last card is open.
    std::optional<PlayingCard> NextCard() const;

    bool Guess(HigherLowerGuess guess) override;
    bool Start() override;

private:
    void FinishCardGame();

    // Must stay declared before `turns`, which one constructor computes from it; members are
    // initialized in the order of declaration.
    std::vector<PlayingCard> cards;
    int turns = 0;
    // The index of the current card in `cards`, starting at 0.
    int currentTurn = 0;
    bool won = false;
    bool lost = false;
    int prize = 0;
    int cost = 0;
    bool started = false;
    // Not owned and null in a game without a campaign. Otherwise, the tenant and the campaign data
    // must outlive the game.
    TenantData* tenant = nullptr;
    CampaignData* campaignData = nullptr;
};

namespace HigherLowerFactory {
std::unique_ptr<IHigherLower> CreateLocal(CampaignData& campaignData, TenantData& tenant, int prize, int cost,
                                          int numCards, int seed, int turn);
std::unique_ptr<IHigherLower> CreateLocal(int numCards, int seed);
// For other editions.
std::unique_ptr<IHigherLower> CreateLocalInProgress(bool started, bool won, bool lost, int currentTurn,
                                                    std::vector<PlayingCard> cards);
}  // namespace HigherLowerFactory

}  // namespace Gushmere::Campaign
