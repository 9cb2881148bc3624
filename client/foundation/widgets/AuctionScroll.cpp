#include "client/foundation/widgets/AuctionScroll.hpp"

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(AuctionScroll);

void AuctionScroll::Created() {
    if (tab) Listen(tab->Clicked, &AuctionScroll::LabelPressed);
    label->Picture = isOpen() ? closeLabelImage : helpLabelImage;
}

void AuctionScroll::SetHeight(float height) { content->SetSize({content->GetSize().X, height}); }

void AuctionScroll::StopTime() {
    if (!pauseGameWhenOpen) return;
    float& scale = GetScene().Clock.Scale;
    if (scale != 0) originalTimescale = scale;
    scale = 0;
    holdsTime = true;
}

// However the scroll ends, the game must not stay frozen behind it.
void AuctionScroll::LetTimeGoOn() {
    if (holdsTime) GetScene().Clock.Scale = originalTimescale;
    holdsTime = false;
}

void AuctionScroll::Open() {
    if (!isOpen()) GetApp().Audio.Play(openSound);
    StopTime();
    motion = Motion::Opening;
}

void AuctionScroll::Close() {
    if (isOpen()) GetApp().Audio.Play(closeSound);
    LetTimeGoOn();
    label->Picture = helpLabelImage;
    motion = Motion::Closing;
    if (!IsActive()) CloseInstant();
}

void AuctionScroll::CloseInstant() {
    LetTimeGoOn();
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
