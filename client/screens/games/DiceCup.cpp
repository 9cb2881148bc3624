#include "client/screens/games/DiceCup.hpp"

#include <algorithm>
#include <cmath>

#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/screens/games/DiceMinigame.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(DiceCup);

constexpr float RollTime = 0.75f, Later = 0.14f, TenseTime = 2.1f, SweepTime = 0.26f;

void DiceCup::Created() {
    Listen(animator->Reached, [this](ClipPlayer&, const std::string& event) { OnReached(event); });
    Listen(cup->Clicked, &DiceCup::Shake);
}

void DiceCup::Setup(DiceMinigame& owner) {
    game = owner;
    for (int i = 0; i < Campaign::DiceGame::NUM_DICE; ++i) {
        Dice& one = placedDiceRoot->AddTemplate<Dice>(die);
        one.parent = owner;
        one.index = i;
        placedDice.emplace_back(one);
    }
    ClearTable();
}

void DiceCup::ClearTable() {
    for (const auto& one : placedDice) one->GetNode().SetActive(false);
}

// ---- Animating the cup

void DiceCup::Play(const char* clip) {
    animating = true;
    clickToShakeText->SetActive(false);
    animator->Play(clip);
}

void DiceCup::Scoop() {
    PlaySound(*this, "games/dice_scoop");
    Play("Scoop");
}

void DiceCup::Shake() {
    if (animating || game->hasFinished() || !game->IsScooping()) return;
    const auto jokes = Localization::FindKeysNumbered("dicegame_shake_text");
    if (!jokes.empty()) game->dealer->Say(Localization::GetString(GetScene().Random.Choose(jokes)));
    PlaySound(*this, "games/dice_shake");
    animator->Play("Shake");
}

void DiceCup::OnReached(const std::string& event) {
    if (event == "rattle") PlaySound(*this, "games/dice_shake");
    if (event == "placeDice") OnPlaceDice();
    if (event == "removeDice") OnRemoveDice();
    if (event == "scoopEnd") OnScoopEnd();
}

// ---- Animating the dice

// Chooses new positions for each throw, so that the dice don't land in the same places again.
void DiceCup::OnPlaceDice() {
    PlaySound(*this, "games/dice_roll");
    const std::vector<int>& thrown = game->GetGame().ThrownDice;
    const Places& places = GetScene().Random.Choose(diceLayoutTemplates);
    const float turn = GetScene().Random.Range(0.f, 6.2832f);
    const Vec2 from = placedDiceRoot->FromPixels(mouth->GetPixelPosition());
    for (size_t i = 0; i < placedDice.size(); ++i) {
        Dice& one = *placedDice[i];
        one.canLock = false;
        one.GetNode().SetActive(i < thrown.size());
        if (i >= thrown.size()) continue;
        const Vec2 place = places.at(i);
        const Vec2 to{(place.X * std::cos(turn) - place.Y * std::sin(turn)) * stretch,
                      place.X * std::sin(turn) + place.Y * std::cos(turn)};
        const bool isTense = i + 1 == thrown.size() && IsLastTense();
        if (isTense) PlaySound(*this, "games/suspense");
        one.StartRoutine(one.Roll(from, to, thrown[i], isTense ? TenseTime : RollTime + static_cast<float>(i) * Later));
    }
    StartRoutine(AwaitDice());
}

// Returns whether the last die decides the game. It then rolls for longer.
bool DiceCup::IsLastTense() const {
    const int others = game->GetTable().Total() - game->GetGame().ThrownDice.back();
    const int missing = DiceTable::Goal - others;
    return missing >= 1 && missing <= 6;
}

Routine DiceCup::AwaitDice() {
    co_await Until{[this] {
        return std::ranges::none_of(placedDice, [](const auto& one) { return one->IsMoving(); }) &&
               !animator->IsPlaying("StartRoll");
    }};
    OnAnimationFinished();
}

void DiceCup::OnRemoveDice() {
    const Vec2 into = placedDiceRoot->FromPixels(mouth->GetPixelPosition());
    for (const auto& one : placedDice) {
        if (one->GetNode().IsActive()) one->StartRoutine(one->Vanish(into, SweepTime));
    }
}

void DiceCup::OnScoopEnd() {
    OnAnimationFinished();
    game->OnCupReady();
    clickToShakeText->SetActive(true);
}

}  // namespace Gushmere::Client
