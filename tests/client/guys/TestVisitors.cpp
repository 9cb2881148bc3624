#include "client/guys/GuyManager.hpp"
#include "tests/client/LevelGame.hpp"
#include "tools/gallery/game/level/LessonSparks.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("Visitors interrupt fast-forwarding at once, but wait a few seconds while a finger is on the ground") {
    for (const std::string_view what : {"the double arrow", "its key", "the ground"}) {
        CAPTURE(what);
        const bool isFlying = what != "the ground", isKey = what == "its key";
        const EventLesson& spill = GetEventLessons().front();
        LevelGame game;
        LessonSparks::Begin(spill);
        game.OpenLevel();
        const GuyManager& guys = GuyManager::Of(*game.Scene);
        for (int silent = 0; silent < 10; ++silent) {  // waits until the year's regular messages have been closed
            game.Hand.Wait(0.25f);
            if (guys.HasActivePanel()) silent = 0;
            if (guys.IsPanelOpen()) game.Hand.Click(guys.guyPanel->OkButton->GetNode().GetPixelPosition());
        }
        const Engine::PixelPoint held =
            isFlying ? game.Hand.FindVisibleCentre("fastForward") : game.Hand.ToPixels({5, -20});
        game.Hand.Click("pause");  // simulates a player who has just pressed a button
        game.Hand.Click("resume");
        game.Hand.Wait(0.6f);
        isKey ? game.Hand.Hold(Engine::Key::X, true) : game.Hand.Press(held);
        game.Hand.Wait(0.3f);
        LessonSparks::TriggerLesson(spill, game.TheLevel());
        game.Hand.Wait(2.5f);  // the level is paused, because a rig is overflowing
        CHECK(guys.IsPanelOpen() == isFlying);
        game.Hand.Wait(10);  // time to read the text, possibly while the button is still held
        CHECK(guys.IsPanelOpen() == !isFlying);
        CHECK(game.Scene->IsPaused() == !isFlying);
        CHECK((game.Scene->Clock.Scale > 1) == isFlying);
        isKey ? game.Hand.Hold(Engine::Key::X, false) : game.Hand.Release(held);
    }
}
