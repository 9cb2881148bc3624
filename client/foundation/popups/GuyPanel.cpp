#include "client/foundation/popups/GuyPanel.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/InputNavigator.hpp"
#include "engine/input/ClickGuard.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/ScreenArea.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(SpeechVeil);
ENGINE_COMPONENT(GuyPanel);
ENGINE_COMPONENT(JillPanel);

void SpeechVeil::BlockClicksExcept(Engine::Node* asked) {
    open = asked;
    isUnblocked = false;
}

bool SpeechVeil::StopsTouches() const {
    return IsActive() && !isUnblocked && GetNode().Require<Engine::Interruption>().IsNoticed();
}

bool SpeechVeil::IsOnOpenNode(Engine::Vec2 pixel) const {
    return open && open->IsActiveInScene() && Engine::GetScreenArea(*open).Contains(pixel);
}

bool SpeechVeil::Contains(Engine::Vec2 point) const {
    return !isUnblocked && Touchable::Contains(point) && !IsOnOpenNode(GetNode().GetTransform() * point);
}

Engine::Rect SpeechVeil::GetHole() const {
    if (isUnblocked) return GetNode().GetRect();
    if (!open || !open->IsActiveInScene()) return {};
    return GetNode().GetTransform().Inverse().Around(Engine::GetScreenArea(*open));
}

void SpeechVeil::Update() {
    for (const Engine::Touch& touch : GetApp().Input.GetTouches()) {
        const bool isNew = touch.Phase == Engine::TouchPhase::Began;
        isUnblocked |= isNew && IsOnOpenNode({touch.Position.X, touch.Position.Y});
    }
}

void GuyPanel::Created() {
    initialSizeDelta = Root->GetSize();
    OkButton->Question = CancelButton->Question = Dialog;
    Listen(OkButton->Clicked, [this] { OkButtonClicked.Raise(*this, 0); });
    Listen(CancelButton->Clicked, [this] { CancelButtonClicked.Raise(*this, 0); });
    if (inputBlocker)
        Listen(inputBlocker->Clicked,
               [this](Engine::Touchable&, const Engine::PointerEvent& event) { HandleClickOutside(event); });
    if (auto* words = Root->Get<Engine::Touchable>()) Listen(words->Clicked, &GuyPanel::Nudge);
}

void GuyPanel::Enabled() {
    shownAt = GetApp().GetVisibleSeconds();
    spoken.clear();
}

// Returns whether the pointer is on the object that the speech explains. The player may press this object during the
// speech.
bool GuyPanel::IsPointerOnSubject() const {
    const auto isPart = [this](const Engine::Node* node) {
        while (node && !(Subject == node)) node = node->GetParent();
        return node != nullptr;
    };
    return Subject && std::ranges::any_of(GetApp().Pointers.GetNodesUnder(GetApp().Input.GetPointer()), isPart);
}

// Returns how long a slow reader needs for the text. Faster readers can press OK earlier.
double GuyPanel::GetReadingTime() const {
    constexpr double Shortest = 3, Longest = 10, BytesASecond = 12;
    return std::clamp(Dialog->Text.size() / BytesASecond, Shortest, Longest);
}

void GuyPanel::Nudge() {
    if (!nudgedAt) nudgedAt = GetClock().RealTime;
    if (!OkButton->GetNode().IsActive()) remarkedAt = GetClock().RealTime;
}

void GuyPanel::AnimateNudge() {
    constexpr double RemarkSeconds = 5;
    if (remark) remark->SetActive(remarkedAt && GetClock().RealTime - *remarkedAt < RemarkSeconds);
    if (!nudgedAt) return;
    constexpr double Duration = 0.5;
    const double passed = GetClock().RealTime - *nudgedAt;
    if (passed >= Duration) nudgedAt.reset();
    const double swing = nudgedAt ? std::sin(passed / Duration * 2 * std::numbers::pi) : 0;
    const bool hasButton = OkButton->GetNode().IsActive();
    OkButton->GetNode().SetScale(static_cast<float>(1 + (hasButton ? 0.1 * swing : 0)));
    Root->SetScale(static_cast<float>(1 + (hasButton ? 0 : 0.07 * swing)));
}

void GuyPanel::LateUpdate() {
    AnimateNudge();
    SetTextArrowPos();
    if (Dialog->Text != spoken) Speak();
    // While a window covers the panel, or the player has to press something else, the keys belong to what is reachable.
    const std::vector<Engine::Button*> buttons = GetNode().GetAllBelow<Engine::Button>();
    auto& keys = GetNode().Require<InputNavigator>();
    keys.SetEnabled(std::ranges::any_of(
        buttons, [this](const Engine::Button* one) { return GetApp().Pointers.CanReach(one->GetNode()); }));
    keys.answer = GetAnswer();
    keys.framesAnswer = IsChoice();
}

// Plays the speaker's voice for a new text. A voice that has just begun isn't restarted, because a number in the text
// may keep changing.
void GuyPanel::Speak() {
    constexpr double Breath = 2;
    spoken = Dialog->Text;
    remarkedAt.reset();
    const double now = GetClock().RealTime;
    if (!Voice || spoken.empty() || (GetApp().Audio.IsPlaying(voice) && now - spokeAt < Breath)) return;
    spokeAt = now;
    Client::Speak(*this, voice, Voice);
}

void GuyPanel::LetPlayerWork(bool isWorking) {
    constexpr float Pressed = 0.25f, Resting = 0.65f, Quickness = 10;  // while resting, the text stays readable
    const float faded = GetApp().Input.GetTouches().empty() ? Resting : Pressed;
    Engine::ClickGuard::Of(GetApp()).SeeThrough(isWorking ? Root->Get<Engine::Interruption>() : nullptr);
    const Engine::PixelPoint pointer = GetApp().Input.GetPointer();
    const bool isInTheWay = isWorking && Engine::GetScreenArea(*Root).Contains({pointer.X, pointer.Y}) &&
                            !GetApp().Pointers.IsOverInterface(pointer);
    const float step = std::min(1.f, Quickness * GetClock().RealDelta);
    Root->SetOpacity(Engine::Lerp(Root->GetOpacity(), isInTheWay ? faded : 1.f, isWorking ? step : 1.f));
}

// In town, a choice needs one of its buttons. On land, where people click all the time, a click beside the panel
// answers No, and only counts after enough time to read the text.
void GuyPanel::HandleClickOutside(const Engine::PointerEvent& event) {
    if (GetApp().Pointers.IsDrag(event) || (!IsOnLand && IsChoice())) return Nudge();
    if (!IsOnLand) return OkButtonClicked.Raise(*this, 0);
    if (!IsPointerOnSubject()) ConfirmIfRead();
}

void GuyPanel::ConfirmIfRead() {
    if (GetApp().GetVisibleSeconds() - shownAt < GetReadingTime()) return Nudge();
    (IsChoice() ? CancelButtonClicked : OkButtonClicked).Raise(*this, 0);
}

void GuyPanel::Start() {
    UpdateSize();
    if (textArrow) textArrow->SetColor(arrowColor);
}

void GuyPanel::SetGuy(const GuyMap& guy) {
    Name->Text = Localization::GetString(guy.GetNameLocalizationKey());
    GuyImage->Picture = guy.portraitSprite;
    GuyBackground->Tint = guy.color;
    GuyImage->GetNode().SetPosition({guy.portraitOffset, 0});
    Voice = guy.voice;
}

void GuyPanel::UpdateSize() {
    if (!ResizeWindowToFitText) return;
    Root->SetSize(initialSizeDelta);
    // The height that the buttons need. The panel grows if they don't fit below the text.
    float buttons = 0;
    for (const Engine::Button* button : {&GetAnswer(), CancelButton.Get()}) {
        if (button && button->GetNode().IsActive()) buttons = std::max(buttons, button->GetNode().GetRect().Height());
    }
    const Engine::Vec2 room = Dialog->GetNode().GetRect().Size();
    const float extra = buttons + Dialog->GetPreferredSize(room.X).Y - room.Y;
    if (extra > 0) Root->SetSize(initialSizeDelta + Engine::Vec2{0, extra});
}

void GuyPanel::AddArrow(Engine::Node& anchor) {
    guySpeechAnchor = anchor;
    SetTextArrowPos();
}

void GuyPanel::SetTextArrowPos() {
    if (!guySpeechAnchor || !textArrow) return;
    const bool isInInset = scopedView && scopedView->IsActiveInScene();
    Engine::Node& arrow = textArrow->GetNode();
    Engine::Vec2 speaker = arrow.FromPixels((isInInset ? scopedView : guySpeechAnchor)->GetPixelPosition());
    // A long text in large letters may cover the speaker's feet. The arrow must not point into the text then.
    constexpr float Tip = 24;
    const Engine::Rect panel = arrow.GetRect();
    if (panel.Contains(speaker)) speaker.Y = panel.Max.Y + Tip;
    const auto away = [&](const auto& anchor) { return Engine::Distance(anchor->GetPoint(arrow), speaker); };
    const auto nearest = std::min_element(speechAnchors.begin(), speechAnchors.end(),
                                          [&](const auto& a, const auto& b) { return away(a) < away(b); });
    if (nearest != speechAnchors.end()) textArrow->Attach(**nearest, speaker);
}

const Engine::Node* FindSpeechWindow(const Engine::Scene& level) {
    for (const char* path : {"speech/guyPanel/window", "speech/secondaryPanel/window"}) {
        const Engine::Node* window = level.Find(path);
        if (window && window->IsActiveInScene()) return window;
    }
    return nullptr;
}

bool IsUnderSpeech(const Engine::Node& node) {
    const Engine::Node* speech = FindSpeechWindow(node.GetScene());
    return speech && GetScreenArea(*speech).Overlaps(GetScreenArea(node));
}

}  // namespace Gushmere::Client
