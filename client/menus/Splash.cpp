#include "client/menus/Splash.hpp"

#include <utility>

#include "base/Log.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "client/publisher/Links.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(Splash);

static void PlaySound(const char* path) {
    Audio& audio = GetRunningApp().Audio;
    audio.Play(audio.GetSound(path));
}

void Splash::Created() {
    isOver = !std::exchange(SceneSwitcher::Instance()->ShowStartupSequence, false);
    halvaneSecondaryLogo->SetActive(HalvaneSdkHelper::Instance()->IsOfficialChina() && IsFromStore("secondaryStore"));
    for (const auto& one : {healthyGaming, brackwellLogo, halvaneLogo}) one->SetOpacity(0);
}

void Splash::Start() {
    if (isOver) return GetNode().SetActive(false);
    playing = StartRoutine(Play());
}

void Splash::End() {
    playing.Stop();
    isOver = true;
    GetNode().SetActive(false);
    Ended.Raise(*this, 0);
}

Routine Splash::Play() {
    Base::Log("StartupScreen").Info("[StartupScreen] Show startup sequence");
    co_await NextFrame{};
    Routine advice = ShowNotice(*healthyGaming, healtyGamingDisplayTime);
    co_await advice;
    brackwellLogo->SetOpacity(1);
    brackwellDot->SetActive(false);
    PlaySound("interface/slide_in");
    Routine logo = Slide(*brackwellLogo, {-1600, 0}, 0);
    co_await logo;
    brackwellDot->SetActive(true);
    PlaySound("interface/dot");
    Routine dot = Slide(*brackwellDot, {500, 420}, 260);
    co_await dot;
    co_await RealSeconds{splashFadeTime + splashDisplayTime};
    Routine away = Fade(*brackwellLogo, 0);
    co_await away;
    Routine publisher = ShowNotice(*halvaneLogo, splashDisplayTime);
    co_await publisher;
    End();
}

// Moves a node from another position to the one that its layout defines.
Routine Splash::Slide(Handle<Node> thing, Vec2 from, float fromAngle) {
    const Vec2 target = thing->GetPosition();
    for (float passed = 0; passed < slideInTime; passed += GetClock().RealDelta) {
        const float left = 1 - passed / slideInTime, eased = left * left;
        thing->SetPosition(target + from * eased);
        thing->SetAngle(fromAngle * eased);
        co_await NextFrame{};
    }
    thing->SetPosition(target);
    thing->SetAngle(0);
}

Routine Splash::Fade(Handle<Node> thing, float to) {
    const float from = 1 - to;
    for (float passed = 0; passed < splashFadeTime; passed += GetClock().RealDelta) {
        thing->SetOpacity(from + (to - from) * passed / splashFadeTime);
        co_await NextFrame{};
    }
    thing->SetOpacity(to);
}

Routine Splash::ShowNotice(Handle<Node> notice, float seconds) {
    Routine in = Fade(notice, 1);
    co_await in;
    co_await RealSeconds{seconds};
    Routine out = Fade(notice, 0);
    co_await out;
}

}  // namespace Gushmere::Client
