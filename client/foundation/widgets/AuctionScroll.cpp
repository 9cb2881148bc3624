#include "client/foundation/widgets/AuctionScroll.hpp"

#include <algorithm>

#include "client/foundation/running/FreezeScene.hpp"
#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(AuctionScroll);

void AuctionScroll::Created() {
    if (tab) Listen(tab->Clicked, &AuctionScroll::LabelPressed);
    label->Picture = isOpen() ? closeLabelImage : helpLabelImage;
}

void AuctionScroll::Open() {
    if (!isOpen()) GetApp().Audio.Play(openSound);
    if (pauseGameWhenOpen) frozen = FreezeScene(GetScene());
    motion = Motion::Opening;
}

void AuctionScroll::Close() {
    if (isOpen()) GetApp().Audio.Play(closeSound);
    frozen = {};
    label->Picture = helpLabelImage;
    motion = Motion::Closing;
    if (!IsActive()) CloseInstant();
}

void AuctionScroll::CloseInstant() {
    frozen = {};
    motion = Motion::None;
    SetHeight(0);
}

void AuctionScroll::Update() {
    if (motion == Motion::None) return;
    const bool opens = motion == Motion::Opening;
    const float target = opens ? openHeight : 0;
    const float speed = openTime > 0 ? openHeight / openTime : openHeight * 1e6f;
    const float step = speed * (opens ? GetClock().RealDelta : -GetClock().Delta);
    SetHeight(std::clamp(GetHeight() + step, 0.f, openHeight));
    if (GetHeight() != target) return;
    motion = Motion::None;
    if (opens) label->Picture = closeLabelImage;
}

}  // namespace Gushmere::Client
