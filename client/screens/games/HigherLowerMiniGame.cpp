#include "client/screens/games/HigherLowerMiniGame.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(HigherLowerMiniGame);

constexpr int Lowest = 0, Highest = 12;
constexpr float DealGap = 0.12f;

static std::string Say(const std::string& key) { return Localization::GetString(key); }

void HigherLowerMiniGame::Created() {
    Listen(closeButton->Clicked, &HigherLowerMiniGame::Leave);
    Listen(quitButton->Clicked, &HigherLowerMiniGame::Leave);
    Listen(startButton->Clicked, &HigherLowerMiniGame::StartGame);
}

// ---- Starting a new game or continuing an interrupted one

void HigherLowerMiniGame::Start() {
    for (Node* node : {&quitButton->GetNode(), victoryGraphic.Get()}) node->SetActive(false);
    purse->Show(Player().Money());
    CampaignSave& save = *CampaignManager::Instance()->CampaignSave;
    if (!Town()->WasInterrupted(Due::Cards)) save.higherLowerIndex = -1;
    save.higherLowerOccasion = Data().Occasion;
    Events().Raise(Events().CreateHigherLowerGame,
                   {[this](std::unique_ptr<Campaign::IHigherLower> instance) { SetupMinigame(std::move(instance)); }});
}

void HigherLowerMiniGame::SetupMinigame(std::unique_ptr<Campaign::IHigherLower> instance) {
    higherLowerInstance = std::move(instance);
    cost = static_cast<int>(Data().GetHigherLowerCost());
    prize = static_cast<int>(Data().GetHigherLowerPrize());
    const std::string price = FormatPrice(cost);
    remark = higherLowerInstance->Started() ? Say("hogerlager_afterstart")
                                            : Localization::GetString("hogerlager_welcome", {"cost", price});
    dealer->Say(remark);
    startButton->GetNode().SetActive(!higherLowerInstance->Started());
    ButtonTip::Refuse(*startButton, GetPriceRefusal(Data(), cost));
    startButtonText->Text = Say("play");
    prizeText->Text = FormatPrice(prize);
    AddCards();
    // Saves the campaign when the card game begins and after each guess. The money was already transferred when these
    // events are raised.
    Listen(higherLowerInstance->GameStarted, &HigherLowerMiniGame::Keep);
    Listen(higherLowerInstance->MadeGuess, &HigherLowerMiniGame::Keep);
    StartRoutine(ShowFirst(higherLowerInstance->Started()));
}

void HigherLowerMiniGame::AddCards() {
    const int count = higherLowerInstance->NumCards();
    const float gap = std::min(cardGap, rowWidth / static_cast<float>(count));
    for (int i = 0; i < count; ++i) {
        HigherLowerCard& one = cardRoot->AddTemplate<HigherLowerCard>(card);
        one.GetNode().SetPosition({(static_cast<float>(i) - static_cast<float>(count - 1) / 2) * gap, 0});
        one.Link(*this);
        one.SetButtons(false);
        Cards.emplace_back(one);
    }
}

void HigherLowerMiniGame::Keep() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.CampaignSave->higherLowerIndex = higherLowerInstance->CurrentTurn();
    campaigns.SaveCurrentCampaign(false);
}

// ---- Cards on the table

// Shows the first cards. If an interrupted game continues, they appear without an animation. The player can already
// start the game meanwhile, but only guess when the first card is open.
Routine HigherLowerMiniGame::ShowFirst(bool isResumed) {
    const auto visible = higherLowerInstance->VisibleCards();
    if (isResumed) {
        for (size_t i = 0; i < visible.size(); ++i) Cards[i]->ChangeImage(visible[i]);
        ShowButtons();
        SetText();
        co_return;
    }
    isTurning = true;
    PlaySound(*this, "games/cards_shuffle");
    for (size_t i = 0; i < Cards.size(); ++i) {
        HigherLowerCard& one = *Cards[i];
        const Vec2 from = one.GetNode().FromPixels(deck->GetPixelPosition());
        one.StartRoutine(one.Deal(from, 1 + static_cast<float>(i) * DealGap));
    }
    co_await Seconds{1.5f + static_cast<float>(Cards.size()) * DealGap};
    PlaySound(*this, "games/card_flip");
    Routine flip = Cards.front()->FlipCard(visible.front());
    co_await flip;
    isTurning = false;
    ShowButtons();
}

void HigherLowerMiniGame::StartGame() {
    if (!higherLowerInstance || !higherLowerInstance->Start()) {
        Base::Log("HigherLowerMiniGame").Warn("Can't start minigame");
        return;
    }
    purse->Pay(cost, *prizePile);
    startButton->GetNode().SetActive(false);
    remark = Say("hogerlager_afterstart");
    dealer->Say(remark);
    ShowButtons();
}

void HigherLowerMiniGame::Guess(Campaign::HigherLowerGuess guess) {
    if (!higherLowerInstance || isTurning) return;
    const int turn = higherLowerInstance->CurrentTurn();
    if (!higherLowerInstance->Guess(guess)) return;
    Cards.at(static_cast<size_t>(turn))->SetButtons(false);
    StartRoutine(TurnNext(!higherLowerInstance->Lost()));
}

Routine HigherLowerMiniGame::TurnNext(bool isCorrect) {
    isTurning = true;
    const int turn = higherLowerInstance->CurrentTurn();
    HigherLowerCard& next = *Cards.at(static_cast<size_t>(turn));
    next.GetNode().SetIndex(Cards.size());  // draws the card above its neighbours
    PlaySound(*this, "games/card_flip");
    Routine flip = next.FlipCard(higherLowerInstance->CurrentCard());
    co_await flip;
    if (!isCorrect) {
        PlaySound(*this, "games/lose");
        Routine shake = next.Shake();
        co_await shake;
    }
    isTurning = false;
    if (higherLowerInstance->Ended()) {
        ShowEnd();
    } else {
        PlaySound(*this, "money/in", {.Pitch = 1 + static_cast<float>(turn) * 0.08f});
        ShowButtons();
    }
    SetText();
}

void HigherLowerMiniGame::ShowButtons() {
    const bool isOpen = higherLowerInstance->Started() && !higherLowerInstance->Ended() && !isTurning;
    for (size_t i = 0; i < Cards.size(); ++i) {
        Cards[i]->SetButtons(isOpen && static_cast<int>(i) == higherLowerInstance->CurrentTurn());
    }
}

void HigherLowerMiniGame::ShowEnd() {
    quitButton->GetNode().SetActive(true);
    if (!higherLowerInstance->Won()) {
        prizeText->Text = FormatMoney(0);
        return;
    }
    PlaySound(*this, "games/win");
    victoryGraphicBannerText->Text = FormatMoney(prize);
    victoryGraphic->SetActive(true);
    purse->Earn(prize, *prizePile);
    prizePile->SetActive(false);
}

// ---- The dealer's comments

void HigherLowerMiniGame::SetText() {
    Random& random = GetScene().Random;
    const Campaign::IHigherLower& game = *higherLowerInstance;
    if (game.Won()) {
        return dealer->Say(Localization::GetString("hogerlager_win_1", {"prize", FormatPrice(prize)}),
                           Dealer::Mood::Suffers);
    }
    if (game.Lost()) {
        return dealer->Say(Say("hogerlager_lose_" + std::to_string(random.Range(1, 3))), Dealer::Mood::Gloats);
    }
    const int left = game.NumCards() - 1 - game.CurrentTurn();
    if (left == 1 || left == 2) remark = Say("hogerlager_turns_" + std::to_string(left));
    std::string text = remark;
    if (random.Chance(0.5f)) {
        const int rank = game.CurrentCard().Rank;
        const bool isLower = rank == Highest || (rank != Lowest && random.Chance(0.5f));
        text += "<br>" + Localization::GetString(
                             "hogerlager_house_guess_" + std::to_string(random.Range(1, 4)),
                             {"houseguess", Say(isLower ? "hogerlager_guess_lower" : "hogerlager_guess_higher")});
    }
    dealer->Say(text);
}

}  // namespace Gushmere::Client
