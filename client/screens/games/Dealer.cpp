#include "client/screens/games/Dealer.hpp"

#include <algorithm>

#include "client/foundation/running/Sounds.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(Dealer);

constexpr float PopUpTime = 0.5f, SecondsPerLetter = 0.035f;

Routine Dealer::PopUp() {
    cardGuyText->GetNode().SetActive(false);
    textBalloon->SetScale(0);
    Routine guy = Grow(*cardGuy);
    co_await guy;
    Speak();
    Routine balloon = Grow(*textBalloon);
    co_await balloon;
    cardGuyText->GetNode().SetActive(true);
}

Routine Dealer::Grow(Node& node) {
    for (float time = 0; time < PopUpTime; time += GetClock().Delta) {
        node.SetScale(Ease::Back(time / PopUpTime));
        co_await NextFrame{};
    }
    node.SetScale(1);
}

void Dealer::Say(const std::string& text, Mood mood) {
    const bool isGreeting = cardGuyText->Text.empty();
    cardGuyText->Text = text;
    ShowMood(mood);
    silentAt = GetClock().Time + std::clamp(static_cast<float>(text.size()) * SecondsPerLetter, 0.8f, 3.f);
    if (!isGreeting) Speak();
}

void Dealer::Speak() { Client::Speak(*this, voice, GetApp().Audio.GetSound("voices/zephan")); }

void Dealer::ShowMood(Mood mood) {
    const char* face = mood == Mood::Gloats    ? "games/zephan_gloats"
                       : mood == Mood::Suffers ? "games/zephan_suffers"
                                               : "games/zephan_head";
    cardGuyParts->GetPart("head")->Require<Image>().ShowSprite(face);
    // Only the calm face needs separate mouth parts; the faces of the other moods include a mouth.
    for (const char* part : {"jaw", "lip"}) cardGuyParts->GetPart(part)->SetActive(mood == Mood::Calm);
}

void Dealer::Update() {
    ClipPlayer& player = cardGuyParts->GetPlayer();
    GetClock().Time < silentAt ? player.Play("talk") : player.Stop("talk");
}

}  // namespace Gushmere::Client
