/*
 * Plays through the lessons that start with an event and saves a picture for each of their lines.
 * LessonSparks prepares the campaign, the level is loaded from it, and only then can the event be
 * triggered in that level. After that the code waits for panels, compares their text with the
 * expected line and clicks OK to go on.
 */
#include "client/foundation/texts/Localization.hpp"
#include "client/guys/GuyManager.hpp"
#include "tools/gallery/Stage.hpp"
#include "tools/gallery/game/level/LessonSparks.hpp"

using namespace Gushmere::Client;

static std::string GetName(const EventLesson& lesson, const LessonLine& line) {
    return std::string(line.Key) + "-" + line.Who + (lesson.At == EventLesson::Deep ? "-deep" : "");
}

// Shows every message of the lessons that are triggered by events, and the object at which it points.
PICTURES(lesson_event) {
    for (const EventLesson& lesson : GetEventLessons()) {
        const auto isWanted = [&](const LessonLine& line) { return stage.IsWanted(GetName(lesson, line)); };
        // Skips the lesson before a level is loaded for it.
        if (std::ranges::none_of(lesson.Lines, isWanted)) continue;
        LessonSparks::Begin(lesson);
        Engine::Scene& scene = SceneSwitcher::Instance()->LoadLevel();
        stage.Hand.Step(3);
        LessonSparks::TriggerLesson(lesson, *LevelScript::Of(scene).level);
        GuyManager& guys = GuyManager::Of(scene);
        size_t told = 0;
        // Gives up after 200 rounds of a quarter second, so a lesson that doesn't appear can't
        // hold up the others.
        for (int wait = 0; wait < 200 && told < lesson.Lines.size(); ++wait) {
            stage.Hand.Wait(0.25f);
            if (!guys.IsPanelOpen()) continue;
            const LessonLine& line = lesson.Lines[told];
            const std::string text = Localization::GetString(line.Key);
            // The panel shows the text with its values filled in, so only the part before the
            // first "@{" is compared. Without a placeholder, find returns npos and substr keeps
            // the whole text.
            const bool isThis = guys.guyPanel->Dialog->Text.starts_with(text.substr(0, text.find("@{")));
            if (isThis) {
                stage.Hand.Wait(0.8f);  // waits until the camera and the pointing finger have stopped moving
                stage.Save(GetName(lesson, line));
                ++told;
            }
            // This also clicks away messages that don't belong to the lesson, which would
            // otherwise hide the line that is awaited.
            stage.Hand.Click(guys.guyPanel->OkButton->GetNode().GetPixelPosition());
        }
    }
}
