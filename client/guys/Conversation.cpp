#include "client/guys/Conversation.hpp"

#include <algorithm>
#include <utility>

#include "base/Log.hpp"

namespace Gushmere::Client {

static bool IsOutdated(const GuyDialog& dialog) { return dialog.IsStillRelevant && !dialog.IsStillRelevant(); }

// Logs exceptions, because an error in a callback must not leave a dialog open for ever.
void Conversation::Call(const GuyDialog& dialog, const GuyDialog::Callback& callback) {
    if (!callback || !dialog.Owner.IsAlive()) return;
    const GuyDialog::Callback kept = callback;  // a copy, because the callback may end the dialog
    try {
        kept();
    } catch (const std::exception& error) {
        constexpr Base::Log log("GuyManager");
        log.Error("A callback of {}'s dialog failed: {}", dialog.GuyID, error.what());
    }
}

// ---- The queue

void Conversation::Queue(GuyDialog dialog) {
    const auto says = [&](const GuyDialog& other) {
        return !dialog.Dialog.empty() && other.Dialog == dialog.Dialog && other.GuyID == dialog.GuyID;
    };
    if (Contains(says)) return;
    waiting.push_back(std::move(dialog));
    Advance();
}

void Conversation::Open() {
    isOpen = true;
    Advance();
}

bool Conversation::Contains(const Test& test) const {
    return std::ranges::any_of(waiting, test) || std::ranges::any_of(aside, test);
}

// Removes all dialogs that pass the test. Their owners are still notified that the dialogs have ended.
void Conversation::Drop(const Test& test) {
    std::deque<GuyDialog> kept, dropped;
    for (GuyDialog& dialog : waiting) (test(dialog) ? dropped : kept).push_back(std::move(dialog));
    waiting = std::move(kept);
    for (const GuyDialog& dialog : dropped) Call(dialog, dialog.CloseDialogCallback);
}

void Conversation::Remove(const Test& test) {
    Drop(test);
    if (HasActiveSpeaker() && test(*current)) Close();
}

void Conversation::ChangeText(const Test& test, const std::string& text) {
    for (GuyDialog& one : waiting)
        if (test(one)) one.Dialog = text;
    if (!HasActiveSpeaker() || !test(*current)) return;
    current->Dialog = text;
    if (HasWords()) stage.ReplaceText(*current);
}

void Conversation::SetAside() {
    const auto hasWords = [](const GuyDialog& dialog) { return !dialog.Dialog.empty(); };
    const bool isInterrupted = HasActiveSpeaker() && hasWords(*current);
    if (isInterrupted) aside.push_back(*current);
    std::ranges::copy_if(waiting, std::back_inserter(aside), hasWords);
    std::erase_if(waiting, hasWords);
    if (!isInterrupted) return;
    current->CloseDialogCallback = nullptr;
    Close();
}

void Conversation::Resume() {
    for (GuyDialog& dialog : std::exchange(aside, {})) Queue(std::move(dialog));
}

void Conversation::Skip(const Test& test) {
    std::vector<GuyDialog> skipped;
    std::ranges::copy_if(aside, std::back_inserter(skipped), test);
    std::erase_if(aside, test);
    for (const GuyDialog& dialog : skipped) Call(dialog, dialog.CloseDialogCallback);
}

// ---- Speaking

// Returns the next dialog. Those marked as last come after all others.
std::deque<GuyDialog>::iterator Conversation::FindNext() {
    const auto next = std::ranges::find(waiting, false, &GuyDialog::AlwaysLast);
    return next == waiting.end() ? waiting.begin() : next;
}

void Conversation::Advance() {
    if (!isOpen || phase != Phase::Silent) return;
    Drop(IsOutdated);
    if (!isOpen || phase != Phase::Silent || waiting.empty()) return;
    standing.empty() || IsSameSpeaker(*FindNext()) ? Begin() : DismissSpeaker();
}

// Returns whether the same character also gives the next speech, from the same place.
bool Conversation::IsSameSpeaker(const GuyDialog& next) const {
    return next.GuyID == current->GuyID && next.WalkGuy == current->WalkGuy;
}

void Conversation::Begin() {
    const auto next = FindNext();
    current = std::move(*next);
    waiting.erase(next);
    if (current->AlwaysLast && !waiting.empty()) {
        constexpr Base::Log log("GuyManager");
        log.Warn("2 entries in queue with always last!: dialog1: '{}' dialog2: '{}'", current->Dialog,
                 waiting.front().Dialog);
    }
    phase = Phase::Coming;
    standing = current->WalkGuy ? current->GuyID : "";
    stage.Enter(*current);
}

void Conversation::Arrive(bool walked) {
    if (phase != Phase::Coming) return;  // the dialog was closed before the speaker arrived
    phase = Phase::Waiting;
    waitsSince = stage.GetPlayerState().Now;
    hasWalked = walked;
    Speak();
}

// Begins the speech, unless the player is busy. In that case, it must be called again later. Speakers wait until the
// player has finished a gesture, such as drawing a pipe, but only for a few seconds.
void Conversation::Speak() {
    constexpr double Patience = 8;
    if (IsOutdated(*current)) return Close();
    const Player player = stage.GetPlayerState();
    const bool interrupts = current->HasOkButton || current->UnselectBuyButtons || (current->PauseGame && hasWalked);
    if (player.IsInMenu || (interrupts && player.IsWindowOpen)) return;
    if (player.IsPressing && player.Now - waitsSince < Patience) return;
    if (current->GetUpdatedText) current->Dialog = current->GetUpdatedText();
    phase = Phase::Speaking;
    speaksSince = player.Now;
    stage.Begin(*current);
    Call(*current, current->OnOpenCallback);
    if (HasWords()) stage.ShowWords(*current);
}

void Conversation::Close() {
    if (!HasActiveSpeaker()) return;
    phase = Phase::Leaving;
    stage.End();
    Call(*current, current->CloseDialogCallback);
    if (isOpen) Drop(IsOutdated);
    // The speaker stays if the next dialog is also theirs.
    if (isOpen && !waiting.empty() && IsSameSpeaker(*FindNext())) return Begin();
    if (standing.empty()) return RemoveSpeaker();
    if (!current->Stays) return stage.Leave(*current, current->Exit.value_or(current->Spawn));
    phase = Phase::Silent;
    Advance();
}

void Conversation::DismissSpeaker() {
    if (phase != Phase::Silent || standing.empty()) return;
    phase = Phase::Leaving;
    stage.Leave(*current, current->Spawn);
}

void Conversation::RemoveSpeaker() {
    if (current->WalkGuy) Call(*current, current->EndWalkCallback);
    standing.clear();
    stage.Clear();
    phase = Phase::Silent;
    Advance();
}

bool Conversation::WasRead() const {
    constexpr double Glance = 0.7;
    return HasWords() && stage.GetPlayerState().Now - speaksSince > Glance;
}

// ---- The effect of clicks

Conversation::Press Conversation::GetPress() const {
    if (!HasWords()) return Press::Works;
    if (current->AllowsWork && stage.GetPlayerState().IsOnLand) return Press::Nudges;
    return current->IsMessageOnly() ? Press::Answers : Press::Works;
}

void Conversation::Step() {
    const Player player = stage.GetPlayerState();
    if (player.IsMoving && player.HasTool) placedAt = player.Now;
    if (phase == Phase::Waiting) Speak();
    if (phase == Phase::Silent) Advance();
}

bool Conversation::IsPlacing() const {
    constexpr double Rest = 12;  // a selected tool counts as forgotten after this many seconds
    const Player player = stage.GetPlayerState();
    return player.HasTool && player.Now - placedAt < Rest;
}

}  // namespace Gushmere::Client
