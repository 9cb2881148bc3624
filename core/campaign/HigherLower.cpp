/*
 * Deals a row of cards from a seed and plays a guessing game along it. The whole row is fixed at
 * construction, so progress is just the index of the current card and the flags for started, won
 * and lost. Start takes the cost, Guess compares the current card with the next one, and
 * FinishCardGame settles the end. Without a tenant and campaign data, the same steps run but no
 * money moves.
 */
#include "core/campaign/HigherLower.hpp"

#include <algorithm>
#include <stdexcept>

#include "base/Log.hpp"

namespace Gushmere::Campaign {
namespace {

constexpr int DeckSize = 52;

// Deals cards so that no two successive cards have the same rank. Each guess is then either right or wrong.
std::vector<PlayingCard> Deal(int numCards, int seed) {
    if (numCards < 1 || numCards > DeckSize) throw std::invalid_argument("There aren't enough cards in the deck.");
    LCPrng random = LCPrng::GushmereClassic(seed);
    const auto sameRank = [](PlayingCard a, PlayingCard b) { return a.Rank == b.Rank; };
    std::vector<PlayingCard> row;
    // A row with two equal neighbours is thrown away whole and dealt again from a full deck. The
    // generator isn't reset, so the next attempt differs, yet the same seed still leads to the
    // same final row.
    do {
        std::vector<PlayingCard> deck = PlayingCard::GenerateDeck();
        row.clear();
        for (int i = 0; i < numCards; ++i) {
            row.push_back(random.ChooseFromList(deck));
            deck.erase(std::ranges::find(deck, row.back()));
        }
    } while (std::ranges::adjacent_find(row, sameRank) != row.end());
    return row;
}

}  // namespace

std::string PlayingCard::ToString() const {
    static constexpr const char* high[] = {"Jack", "Queen", "King", "Ace"};
    static constexpr const char* suits[] = {"Hearts", "Diamonds", "Clubs", "Spades"};
    // Rank 8 gives "10" and rank 9 gives "Jack". Ranks above 12 are printed as numbers, which
    // keeps the index within `high`.
    const std::string rank = Rank < 9 || Rank > 12 ? std::to_string(Rank + 2) : high[Rank - 9];
    return rank + " of " + suits[static_cast<size_t>(Suit) % 4];
}

std::vector<PlayingCard> PlayingCard::GenerateDeck() {
    std::vector<PlayingCard> deck;
    // Four suits per rank: card 37 has suit 37 % 4 = 1 and rank 37 / 4 = 9, the Jack of Diamonds.
    for (int i = 0; i < DeckSize; ++i) deck.push_back({static_cast<CardSuit>(i % 4), static_cast<uint8_t>(i / 4)});
    return deck;
}

// The first card is open from the start, so five cards take four guesses.
HigherLowerLocal::HigherLowerLocal(int numCards, int seed) : cards(Deal(numCards, seed)), turns(numCards - 1) {}

HigherLowerLocal::HigherLowerLocal(CampaignData& campaignData, TenantData& tenant, int prize, int cost, int numCards,
                                   int seed, int turn)
    : HigherLowerLocal(numCards, seed) {
    this->prize = prize;
    this->cost = cost;
    this->tenant = &tenant;
    this->campaignData = &campaignData;
    // A resumed game counts as started, so Start refuses and the cost isn't charged again.
    if (turn != -1) {
        if (turn < 0 || turn >= numCards) throw std::out_of_range("The row has no such card.");
        started = true;
        currentTurn = turn;
    }
    if (campaignData.HigherLowerPlayed) {
        constexpr Base::Log log("HigherLowerLocal");
        log.Error("HigherLower already played this occasion");
    }
}

// `turns` must be computed from this->cards, as the parameter of the same name has already been
// moved from.
HigherLowerLocal::HigherLowerLocal(bool started, bool won, bool lost, int currentTurn, std::vector<PlayingCard> cards)
    : cards(std::move(cards)),
      turns(static_cast<int>(this->cards.size()) - 1),
      currentTurn(currentTurn),
      won(won),
      lost(lost),
      started(started) {}

std::vector<PlayingCard> HigherLowerLocal::VisibleCards() const {
    const auto visible = std::min(cards.size(), static_cast<size_t>(currentTurn) + 1);
    return {cards.begin(), cards.begin() + static_cast<std::ptrdiff_t>(visible)};
}

std::optional<PlayingCard> HigherLowerLocal::NextCard() const {
    const auto next = static_cast<size_t>(currentTurn) + 1;
    return next < cards.size() ? std::optional(cards[next]) : std::nullopt;
}

bool HigherLowerLocal::Start() {
    // A refused start changes nothing and raises no event.
    if (started || (tenant && tenant->Money() < cost)) return false;
    if (tenant) tenant->AddMoney(-int64_t{cost});
    started = true;
    currentTurn = 0;
    GameStarted.Raise(*this, {});
    return true;
}

bool HigherLowerLocal::Guess(HigherLowerGuess guess) {
    const std::optional<PlayingCard> next = NextCard();
    if (!started || Ended() || !next) return false;
    // Both ranks are promoted to int, so the step can be negative: 3 after 10 gives -7. A step of
    // 0 would be wrong for either guess, but Deal rules it out.
    const int step = next->Rank - CurrentCard().Rank;
    const bool correct = guess == HigherLowerGuess::Higher ? step > 0 : step < 0;
    if (!correct) {
        // The flag is set before FinishCardGame, which reads `won` to decide on the prize.
        lost = true;
        FinishCardGame();
        GameLost.Raise(*this, {});
    } else if (currentTurn + 1 >= turns) {
        won = true;
        FinishCardGame();
        GameWon.Raise(*this, {});
    }
    // Advances after a wrong guess too, to reveal the card. GameLost and GameWon handlers
    // therefore still see the old card as current, while MadeGuess handlers see the new one.
    ++currentTurn;
    MadeGuess.Raise(*this, {guess, CurrentCard(), correct});
    return true;
}

// Runs once per game, since Guess refuses after the end. A loss uses up the occasion as well.
void HigherLowerLocal::FinishCardGame() {
    if (campaignData) campaignData->HigherLowerPlayed = true;
    if (won && tenant) tenant->AddMoney(prize);
}

std::unique_ptr<IHigherLower> HigherLowerFactory::CreateLocal(CampaignData& campaignData, TenantData& tenant, int prize,
                                                              int cost, int numCards, int seed, int turn) {
    return std::make_unique<HigherLowerLocal>(campaignData, tenant, prize, cost, numCards, seed, turn);
}

std::unique_ptr<IHigherLower> HigherLowerFactory::CreateLocal(int numCards, int seed) {
    return std::make_unique<HigherLowerLocal>(numCards, seed);
}

std::unique_ptr<IHigherLower> HigherLowerFactory::CreateLocalInProgress(bool started, bool won, bool lost,
                                                                        int currentTurn,
                                                                        std::vector<PlayingCard> cards) {
    return std::make_unique<HigherLowerLocal>(started, won, lost, currentTurn, std::move(cards));
}

}  // namespace Gushmere::Campaign
