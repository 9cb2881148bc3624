#include "client/mpcampaign/cinematic/EndGameRide.hpp"

#include <cmath>
#include <utility>

#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(EndGameRide);

void EndGameRide::Created() {
    if (!stepSound) return;
    for (ClipPlayer* player : GetNode().GetAllBelow<ClipPlayer>()) {
        Listen(player->Reached, [this](auto&, const std::string& event) {
            if (event == "step" && std::abs(GetNode().GetPosition().X) < audibleX) GetApp().Audio.Play(stepSound);
        });
    }
}

void EndGameRide::Enabled() {
    GetNode().SetPosition({startX, GetNode().GetPosition().Y});
    playedHorn = false;
    if (driveSound) sound = GetApp().Audio.Play(driveSound);
}

void EndGameRide::Disabled() { GetApp().Audio.Stop(std::exchange(sound, 0), 1); }

bool EndGameRide::HasPassed(float x) const {
    const float at = GetNode().GetPosition().X;
    return startX < endX ? at > x : at < x;
}

void EndGameRide::Update() {
    const float way = (startX < endX ? speed : -speed) * GetClock().Delta;
    GetNode().SetPosition(GetNode().GetPosition() + Vec2{way, 0});
    if (hornSound && HasPassed(hornX) && !std::exchange(playedHorn, true)) GetApp().Audio.Play(hornSound);
    if (HasPassed(endX)) GetNode().SetActive(false);
}

}  // namespace Gushmere::Client
