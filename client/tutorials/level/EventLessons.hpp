#pragma once
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "client/guys/GuyDialog.hpp"
#include "client/level/LevelView.hpp"

namespace Gushmere::Campaign {
class CampaignData;
}  // namespace Gushmere::Campaign

namespace Gushmere::Client {

// The level that a lesson may come in, and the campaign around it.
struct LessonCase {
    const Level& Land;
    const Campaign::CampaignData& Campaign;

    bool Owns(const char* upgrade) const;
    bool WasTaught(std::string_view entry) const;
};

// Tells whenever something happens in the level, and on which side. Make one with On and OnEach (LessonMoments.hpp).
using LessonMoment = std::function<void(Level&, Base::Subscriptions&, std::function<void(Fix32 side)> happened)>;

struct LessonLine {
    const char *Who, *Key;
    // What is pointed at, as it stands when the words are said, and may be pressed at once. What isn't seen by then
    // isn't pointed at.
    std::function<Engine::Node*(Engine::Scene&)> At{};
    const char* Gesture = "Tap";  // of data/clips/pointer.json
    // Fills the places of the text.
    std::function<std::string(const LessonCase&, const char* key)> Words{};
    int (*Grows)(const Level&) = nullptr;  // once the player has done what the words ask for
};

// A lesson that waits for what it explains, and is told once a campaign: a row of EventLessonList.cpp.
struct EventLesson {
    enum Depth { AnyDepth, Surface, Deep };  // Deep: levels in deep mode, Surface: all others

    const char* Key = "";             // in the campaign's record of what was heard; without one each land tells it
    std::set<std::string_view> In{};  // campaigns of these stories; empty: all
    Depth At = AnyDepth;
    const char* Needs = nullptr;                // an invention that the player owns
    bool (*If)(const LessonCase&) = nullptr;    // asked as the level begins
    LessonMoment When{};                        // it is told now,
    bool (*Once)(const LessonCase&) = nullptr;  // or as soon as this is so. Neither: as the level begins
    bool Again = false;                         // it is told each time, until the level ends
    std::vector<LessonLine> Lines;

    bool IsFor(const LessonCase& land) const;
    // What stands in the record once all of it was heard.
    std::string GetEntry(const Campaign::CampaignData& campaign) const;
};
const std::vector<EventLesson>& GetEventLessons();

// Arms those that this level and player are for, and has them told. LevelTutorialManager adds it.
class EventLessons : public LevelComponent {
public:
    void Created() override;
    void Update() override;

private:
    struct Armed {
        const EventLesson* Lesson;
        Base::Subscriptions Listening;
        bool IsOver = false;
    };
    LessonCase GetCase() const;
    void Arm(const EventLesson& lesson);
    void Tell(const EventLesson& lesson, Fix32 side = {});
    void Say(const EventLesson& lesson, const LessonLine& line, Fix32 side);
    void Open(const LessonLine& line);
    void Close(const EventLesson& lesson, const LessonLine& line);
    void Point(const LessonLine& line);
    void PointAtNothing();
    bool IsClassOn() const;

    std::vector<GuyDialog> waiting;  // until the guided lesson leaves the player to himself
    std::vector<std::unique_ptr<Armed>> armed;
    const LessonLine* open = nullptr;  // whose words are before the player
    bool isPointing = false;
    int before = 0;  // of what the words ask for
};

}  // namespace Gushmere::Client
