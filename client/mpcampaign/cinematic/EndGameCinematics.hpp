#pragma once
#include <vector>

#include "client/mpcampaign/cinematic/EndGameCredits.hpp"
#include "client/online/FrameCosmeticData.hpp"
#include "client/screens/TownScreen.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Moves its node across the screen once when it is shown, and then hides it.
class EndGameRide : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, speed, 100),             // units per second
                     (float, startX), (float, endX),  // the positions between which the node moves, in either direction
                     (const Engine::Sound*, driveSound),  // played during the whole ride
                     (const Engine::Sound*, hornSound), (float, hornX),
                     (const Engine::Sound*, stepSound),  // played at each "step" event of an animation in a child node
                     (float, audibleX, 1300))  // footsteps are only audible up to this distance from the centre

    void Created() override;
    void Enabled() override;
    void Update() override;
    void Disabled() override { GetApp().Audio.Stop(std::exchange(sound, 0), 1); }

private:
    bool HasPassed(float x) const;
    bool playedHorn = false;
    Engine::VoiceId sound = 0;
};

// Shows a player in the final ranking or riding out of town, with the portrait that they use online. An AI is shown as
// the tenant whom it has played.
class RankingPortrait : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<FrameCosmeticData>, portrait), (Engine::Handle<Engine::Figure>, figure),
                     (Engine::Handle<Engine::Label>, rankText), (Engine::Handle<Engine::Label>, nameText))

    void Setup(const EndGamePlayer& player);
};

// The closing credits of an online campaign: all players ride out of town in the order of their ranks while their
// statistics scroll by. When the music ends, the overview of all years opens, and then the list of games:
//
//   auto* farewell = dynamic_cast<EndGameCinematics*>(&street.OpenScreen("mpcampaign/cinematic"));
//   if (farewell) farewell->Show(stats);
class EndGameCinematics : public TownScreen {
public:
    using Portraits = std::vector<Engine::Handle<RankingPortrait>>;
    // content: the parent of everything that appears after the screen has turned black
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, content), (Engine::Child<Engine::Node>, blackScreen),
                     (Engine::Child<Engine::Node>, mayorRoot), (Engine::Child<Engine::Label>, mayorText),
                     (Engine::Child<Engine::Node>, creditsRoot),
                     (std::string, creditsEntry, "mpcampaign/credits_entry"), (Engine::Child<Engine::Node>, farewell),
                     // Portraits are sorted by rank; surplus ones are hidden.
                     (Portraits, rankingPortraits), (Portraits, riders), (Engine::Child<EndGameRide>, train),
                     (Engine::Child<EndGameRide>, handCar), (Engine::Child<EndGameRide>, person),
                     (Engine::Child<EndGameRide>, tumble), (Engine::Child<Engine::Button>, skipButton),
                     (const Engine::Sound*, backgroundMusic), (float, fadeTime, 1), (float, trainDelay, 1),
                     (float, handCarDelay, 4), (float, personDelay, 6), (float, mayorMessageTime, 2),
                     (float, mayorFadeTime, 0.5f), (float, startYCredits), (float, creditScrollSpeed, 40),
                     // The credits scroll faster by this factor while the screen is touched.
                     (float, creditScrollMultiplier, 2), (float, creditsGap, 20), (float, creditsMargin, 400))

    void Show(Multiplayer::Models::EndGameStats stats);
    void SkipToStats() { OpenCampaignStats(); }
    void Leave() override { SkipToStats(); }
    bool HidesStreet() const override { return false; }  // the street darkens gradually
    void Created() override;

private:
    void ShowPlayers();
    void ShowTexts();  // updates the texts; must be called again when a player's name has arrived
    Engine::Routine FadeOutFadeIn();
    Engine::Routine TrainSequence();
    Engine::Routine TextSequence();
    void OpenCampaignStats();

    Multiplayer::Models::EndGameStats endGameStats;
    float endYCredits = 0;
    Engine::VoiceId music = 0;
};

}  // namespace Gushmere::Client
