#include "client/screens/games/DiceMinigame.hpp"

#include <algorithm>
#include <numeric>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(DiceMinigame);

constexpr float SlideTime = 0.22f, FillTime = 0.2f;

static std::string Say(const char* key) { return Localization::GetString(key); }

void DiceMinigame::Created() {
    Listen(closeButton->Clicked, &DiceMinigame::Leave);
    Listen(quitButton->Clicked, &DiceMinigame::Leave);
    Listen(restartButton->Clicked, &DiceMinigame::RestartGame);
    Listen(throwButton->Clicked, &DiceMinigame::OnThrowDicePressed);
    Listen(nextRoundButton->Clicked, &DiceMinigame::OnNextRoundPressed);
    const auto& left = CampaignManager::Instance()->CampaignSave->DiceOnTable;
    table = left ? std::make_unique<DiceTable>(Data(), *left) : std::make_unique<DiceTable>(Data());
    cup->Setup(*this);
    for (int i = 0; i < Campaign::DiceGame::NUM_DICE; ++i) {
        Dice& slot = barrel->AddTemplate<Dice>(die);
        slot.parent = *this;
        slot.isInBarrel = true;
        slot.GetNode().SetActive(false);
        lockedDice.emplace_back(slot);
    }
}

void DiceMinigame::Start() {
    purse->Show(Player().Money());
    Begin();
}

// ---- Beginning a game

void DiceMinigame::Begin() {
    const std::string prize = FormatMoney(table->GetPrize());
    dealer->Say(Localization::GetString("dicegame_welcome", {"cost", FormatMoney(GameCost()), "prize", prize}));
    winAmountText->Text = Localization::GetString("dicegame_info_1", {"prize", prize}) + "<br><size=66%>" +
                          Say("dicegame_info_2") + "</size>";
    lockingInDice = scooping = false;
    cup->ClearTable();
    UpdateRoundInfo();
    UpdateLockedDice();
    scoreText->GetNode().SetActive(false);
    victoryGraphic->SetActive(false);
    for (const auto& button : {nextRoundButton, quitButton, restartButton}) button->GetNode().SetActive(false);
    throwButton->GetNode().SetActive(true);
    closeButton->GetNode().SetActive(true);
    ButtonTip::Refuse(*throwButton, table->MayThrow() ? nullptr : GetPriceRefusal(Data(), GameCost()));
    const std::string cost = "(" + FormatMoney(GameCost()) + ")";
    throwButtonText->Text =
        Say("dicegame_throw") + " " + (table->MayThrow() ? cost : "<color=#ff7a5c>" + cost + "</color>");
    if (table->IsPaid()) RollDiceOut();  // the last throw of an interrupted game is shown again
}

void DiceMinigame::RestartGame() {
    table = std::make_unique<DiceTable>(Data());
    Begin();
}

void DiceMinigame::Leave() {
    if (!table->IsPaid() || closeButton->GetNode().IsActive()) Close();
}

void DiceMinigame::UpdateRoundInfo() {
    const bool liesThere = table->IsPaid() && !scooping;
    const int shown = GetGame().Round() + (liesThere ? 0 : 1);
    roundText->Text = Localization::GetString(
        "dicegame_round", {"current", std::to_string(shown), "max", std::to_string(Campaign::DiceGame::NUM_ROUNDS)});
    result20Or21->SetActive(shown == Campaign::DiceGame::NUM_ROUNDS);
}

// ---- Throwing

void DiceMinigame::OnThrowDicePressed() {
    const bool isFirst = !table->IsPaid();
    if (cup->animating || !table->Throw()) return;
    CampaignManager::Instance()->CampaignSave->DiceOnTable = table->GetSavedState();
    CampaignManager::Instance()->SaveCurrentCampaign(false);
    if (isFirst) purse->Pay(GameCost(), dealer->cardGuyParts->GetNode());
    RollDiceOut();
}

void DiceMinigame::RollDiceOut() {
    throwButtonText->Text = Say("dicegame_throw");
    for (const auto& button : {closeButton, nextRoundButton, throwButton}) button->GetNode().SetActive(false);
    scooping = false;
    UpdateLockedDice();
    cup->StartRoll();
    dealer->Say(Say("dicegame_wait_on_dice"));
    StartRoutine(ShowThrow());
}

Routine DiceMinigame::ShowThrow() {
    co_await Until{[this] { return !cup->animating; }};
    lockingInDice = true;
    Routine counting = CountTotal();
    co_await counting;
    if (hasFinished()) {
        ShowOutcome();
        co_return;
    }
    nextRoundButton->GetNode().SetActive(true);
    nextRoundButton->Interactable = true;
    dealer->Say(Say("dicegame_lock_dice_instruction"));
    for (const auto& one : cup->placedDice) one->canLock = one->GetNode().IsActive();
}

// Counts up the total die by die, so that the player can follow.
Routine DiceMinigame::CountTotal() {
    int total = std::accumulate(GetGame().LockedInDice.begin(), GetGame().LockedInDice.end(), 0);
    scoreText->GetNode().SetActive(true);
    for (const int face : GetGame().ThrownDice) {
        total += face;
        scoreText->Text = Localization::Join(Say("dicegame_score"), std::to_string(total));
        PlaySound(*this, "games/dice_select", {.Volume = 0.6f, .Pitch = 0.8f + static_cast<float>(total) * 0.03f});
        co_await Seconds{0.13f};
    }
}

void DiceMinigame::OnNextRoundPressed() {
    if (cup->animating || !table->MayThrow()) return;
    scoreText->GetNode().SetActive(false);
    nextRoundButton->GetNode().SetActive(false);
    scooping = true;
    lockingInDice = false;
    UpdateLockedDice();
    for (const auto& one : cup->placedDice) one->canLock = false;
    cup->Scoop();
    dealer->Say(Say("dicegame_throw_again"));
    UpdateRoundInfo();
}

void DiceMinigame::OnCupReady() {
    throwButton->Interactable = true;
    throwButton->GetNode().SetActive(true);
}

// ---- Keeping dice

void DiceMinigame::LockDice(int index) {
    GetGame().LockDice(index);
    scoreText->GetNode().SetActive(false);
    OnDiceChosen();
    const auto& chosen = GetGame().CurrentLockedInDiceIndices;
    Dice& slot = *lockedDice.at(static_cast<size_t>(table->CountKept() - 1));
    if (chosen.empty() || chosen.back() != index) return;
    Node& from = cup->placedDice.at(static_cast<size_t>(index))->GetNode();
    from.SetActive(false);
    slot.StartRoutine(slot.Slide(barrel->FromPixels(from.GetPixelPosition()), SlideTime));
}

void DiceMinigame::UnlockDice(int index) {
    const auto slot = std::ranges::find(lockedDice, index, [](const auto& one) { return one->index; });
    if (slot == lockedDice.end()) return;
    Dice& back = *cup->placedDice.at(static_cast<size_t>(index));
    back.GetNode().SetActive(true);
    const auto from = (*slot)->GetNode().GetPixelPosition();
    back.StartRoutine(back.Slide(cup->placedDiceRoot->FromPixels(from), SlideTime));
    GetGame().UnlockDice(index);
    OnDiceChosen();
}

void DiceMinigame::OnDiceChosen() {
    UpdateLockedDice();
    const bool keepsAll = table->CountKept() == Campaign::DiceGame::NUM_DICE;
    if (keepsAll == nextRoundButton->Interactable && !hasFinished())
        dealer->Say(Say(keepsAll ? "dicegame_keeps_all" : "dicegame_lock_dice_instruction"));
    nextRoundButton->Interactable = !keepsAll;
    if (!hasFinished()) PlaySound(*this, "games/dice_select");  // at the end, all dice move at once
}

void DiceMinigame::ShowSlot(Dice& slot, int face) {
    const size_t place = slot.GetNode().GetIndex();
    if (!slot.GetNode().IsActive()) slot.RandomizeRotation();
    slot.GetNode().SetActive(true);
    slot.GetNode().SetPosition({(static_cast<float>(place) - 2) * barrelGap, 0});
    slot.ShowFace(face);
}

void DiceMinigame::UpdateLockedDice() {
    size_t next = 0;
    int total = 0;
    for (const int face : GetGame().LockedInDice) {
        Dice& slot = *lockedDice.at(next++);
        ShowSlot(slot, face);
        slot.canLock = false;
        slot.index = -1;
        total += face;
    }
    for (const int index : GetGame().CurrentLockedInDiceIndices) {
        Dice& slot = *lockedDice.at(next++);
        const int face = GetGame().ThrownDice.at(static_cast<size_t>(index));
        ShowSlot(slot, face);
        slot.canLock = !scooping;
        slot.index = index;
        total += face;
    }
    ShowTotal(total);
    if (next == 0 && !lockingInDice) countText->Text.clear();
    for (; next < lockedDice.size(); ++next) lockedDice[next]->GetNode().SetActive(false);
}

void DiceMinigame::ShowTotal(int total) {
    fillGoal = static_cast<float>(total) / DiceTable::Goal;
    countText->Text = std::to_string(total);
    overflowImage->GetNode().SetActive(total > DiceTable::Goal + 1);
}

// ---- The end. The money was recorded with the throw; now the result is shown.

void DiceMinigame::ShowOutcome() {
    const bool canContinue = GetDiceStake(Data()).has_value();
    for (const auto& one : cup->placedDice) {
        if (one->GetNode().IsActive() && !GetGame().IsDiceLocked(one->index)) LockDice(one->index);
        one->GetNode().SetActive(false);  // hides the dice in the cup, because they are now in the tray
    }
    switch (table->GetResult()) {
        case DiceTable::Result::Won:
            ShowVictory();
            dealer->Say(Say(canContinue ? "dicegame_win" : "dicegame_no_games_left"), Dealer::Mood::Suffers);
            break;
        case DiceTable::Result::MoneyBack:
            purse->Earn(GameCost(), dealer->cardGuyParts->GetNode());
            dealer->Say(Say(canContinue ? "dicegame_money_back" : "dicegame_no_games_left"));
            break;
        default:
            PlaySound(*this, "games/lose");
            dealer->Say(Say(canContinue ? "dicegame_lose" : "dicegame_no_games_left"), Dealer::Mood::Gloats);
    }
    result20Or21->SetActive(false);  // the buttons take its place
    closeButton->GetNode().SetActive(true);
    quitButton->GetNode().SetActive(true);
    restartButton->GetNode().SetActive(canContinue);
}

void DiceMinigame::ShowVictory() {
    PlaySound(*this, "games/win");
    victoryGraphicBannerText->Text = std::string(CURRENCY_SIGN) + std::to_string(table->GetPrize());
    victoryGraphic->SetActive(true);
    purse->Earn(table->GetPrize(), *victoryGraphic);
    AchievementManager::Instance()->EarnAchievement("ach_dice_win");
}

// ---- Updates in each frame

void DiceMinigame::Update() {
    filled += (fillGoal - filled) * std::min(1.f, GetClock().Delta / FillTime);
    progressIndicator->Fill = std::min(1.f, filled);
    if (!throwButton->GetNode().IsActive()) return;
    const Device::Motion motion = GetApp().Device.GetMotion();
    const float strength = motion.X * motion.X + motion.Y * motion.Y + motion.Z * motion.Z;
    if (strength <= accelerationRollThreshold * accelerationRollThreshold || GetApp().Audio.IsPlaying(rattle)) return;
    rattle = GetApp().Audio.Play(GetApp().Audio.GetSound("games/dice_shake"));
    cup->Shake();
}

}  // namespace Gushmere::Client
