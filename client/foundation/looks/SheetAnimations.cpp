#include "client/foundation/looks/SheetAnimations.hpp"

#include <algorithm>
#include <utility>

#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(BadgeStamp);
ENGINE_COMPONENT(WinnerLaurel);

Routine DropSheet(Component& on, Handle<Node> sheet, Handle<Particles> dust, float height, float seconds, int turn) {
    constexpr float Landing = 0.5f;  // the part of the time after which the sheet touches the ground
    bool hasLanded = false;
    PlaySound(on, "report/enter", {.Pitch = 0.9f + 0.07f * static_cast<float>(turn)});
    for (float time = 0; time < seconds; time += on.GetClock().Delta) {
        sheet->SetPosition({0, height * (1 - Ease::Back(time / seconds))});
        if (time > seconds * Landing && !std::exchange(hasLanded, true)) dust->Play();
        co_await NextFrame{};
    }
    sheet->SetPosition({});
}

void BadgeStamp::SetStamp(const std::string& badge) {
    Resources& resources = GetApp().Resources;
    const std::string picture = "stamp/" + badge;
    stampImage->Picture = resources.HasSprite(picture) ? resources.GetSprite(picture) : nullptr;
    GetNode().SetActive(false);
    if (!HasStamp()) return;
    stampLabel->Text = Localization::GetString(badge + "_label");
    stampTooltipText->Text = Localization::GetString(badge + "_tooltip");
    const int splash = GetScene().Random.Range(1, 4);
    stampSplatterImage->ShowSprite("stamp/splash_" + std::to_string(splash));
    stampSplatterImage->GetNode().SetAngle(GetScene().Random.Range(0.f, 360.f));
}

Routine BadgeStamp::Press() {
    Random& random = GetScene().Random;
    const float scale = 1 + random.Range(-stampFinalScaleRandomness, stampFinalScaleRandomness);
    stampImage->GetNode().SetAngle(random.Range(-stampAngleRandomness, stampAngleRandomness));
    stampSplatterImage->GetNode().SetActive(false);
    GetNode().SetActive(true);
    for (float time = 0; time < stampAnimDuration; time += GetClock().Delta) {
        const float share = time / stampAnimDuration;
        GetNode().SetScale(Lerp(stampStartScale, scale, share * share));
        GetNode().SetOpacity(share);
        co_await NextFrame{};
    }
    ShowAtOnce();
    GetNode().SetScale(scale);
    PlaySound(*this, "report/stamp");
}

void BadgeStamp::ShowAtOnce() {
    GetNode().SetActive(HasStamp());
    GetNode().SetScale(1);
    GetNode().SetOpacity(1);
    stampSplatterImage->GetNode().SetActive(true);
}

Routine WinnerLaurel::Crown(Handle<Node> banner) {
    ShowAtOnce(*banner, true);
    PlaySound(*this, "report/laurel");
    for (float time = 0; time < laurelSheenDelay + laurelSheenDuration; time += GetClock().Delta) {
        Unfold(time);
        banner->SetScale({Ease::Out(time / laurelScaleDuration), 1});
        co_await NextFrame{};
    }
    ShowAtOnce(*banner, true);
}

void WinnerLaurel::ShowAtOnce(Node& banner, bool isWinner) {
    GetNode().SetActive(isWinner);
    banner.SetActive(isWinner);
    banner.SetScale(1);
    Unfold(laurelSheenDelay + laurelSheenDuration);
}

// Shows both halves of the wreath as they look after this time. The sheen is a window that moves up over bright leaves.
void WinnerLaurel::Unfold(float time) {
    const float scale = Ease::Out(time / laurelScaleDuration);
    const float angle = laurelAngleStart * (1 - Ease::Out(time / laurelRotationDuration));
    const float share = std::clamp((time - laurelSheenDelay) / laurelSheenDuration, 0.f, 1.f);
    for (const auto& [half, side] : {std::pair{&*winnerLaurelLeft, 1.f}, {&*winnerLaurelRight, -1.f}}) {
        half->SetScale({side * scale, scale});
        half->SetAngle(side * angle);
        Node& sheen = *half->Find("sheen");
        const float height = sheen.GetRect().Height();
        const float place = share * (half->GetRect().Height() + height) - height;
        sheen.SetPosition({0, place});
        sheen.GetChild(0).SetPosition({0, -place});
    }
}

}  // namespace Gushmere::Client
