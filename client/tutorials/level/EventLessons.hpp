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

// The level in which a lesson might be shown, with its campaign.
struct LessonCase {
    const Level& Land;
    const Campaign::CampaignData& Campaign;

    bool Owns(const char* upgrade) const;
    bool HasTaught(std::string_view entry) const;
};

// Subscribes to an event in the level. Whenever it occurs, `happened` is called with its horizontal position. Created
// by On and OnEach (LessonMoments.hpp).
using LessonMoment = std::function<void(Level&, Base::Subscriptions&, std::function<void(Fix32 side)> happened)>;

struct LessonLine {
    const char *Who, *Key;
    // Returns the object to point at when the text appears. The player can click it at once. Invisible objects are
    // ignored.
    std::function<Engine::Node*(Engine::Scene&)> At{};
    static constexpr const char* Wedges = "";  // a gesture: four wedges circle the object instead of the finger
    const char* Gesture = "Tap";               // an animation of data/clips/pointer.json, or Wedges
    float Size = 1;                            // the finger's size
    // Returns the text for a key, with its placeholders filled in.
    std::function<std::string(const LessonCase&, const char* key)> Words{};
    // The text closes when this value increases, because the player has then followed the advice.
    int (*Grows)(const Level&) = nullptr;
    // Returns whether the player already follows the advice. The text is then skipped.
    bool (*IsFollowed)(const Level&) = nullptr;

    // Returns whether the text only makes sense while its object is visible, as in "Press here".
    bool RefersToObject() const { return At && Gesture != std::string_view("Tap"); }
};

// A lesson that is shown once per campaign when the event occurs that it explains. The table is in EventLessonList.cpp.
struct EventLesson {
    enum Depth { AnyDepth, Surface, Deep };  // the levels with this lesson; Deep: deep mode, Surface: all others

    // The name under which the lesson is marked as heard; null: the key of its first text. If it is empty, the lesson
    // is repeated on each land.
    const char* Key = nullptr;
    std::set<std::string_view> In{};  // the stories of the campaigns that have this lesson; empty: all
    Depth At = AnyDepth;
    const char* Needs = nullptr;              // an upgrade that the player must own
    bool (*If)(const LessonCase&) = nullptr;  // the condition for this lesson, checked when the level begins
    LessonMoment When{};                      // the event that triggers the lesson
    // A condition that triggers the lesson. Without an event or a condition, the lesson begins with the level.
    bool (*Once)(const LessonCase&) = nullptr;
    // If true, the lesson waits until nobody has spoken for a while. Only set this if the lesson's subject can't
    // disappear in the meantime.
    bool CanWait = false;
    bool Again = false;  // if true, the lesson is repeated whenever it is triggered in a level
    std::vector<LessonLine> Lines;

    bool IsFor(const LessonCase& land) const;
    // Returns the key that is saved when the player has heard this lesson.
    std::string GetEntry(const Campaign::CampaignData& campaign) const;
};
const std::vector<EventLesson>& GetEventLessons();

// Starts the lessons that react to events, such as the first oil spill, if they suit the level and the player.
// LevelTutorialManager adds this component.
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
    Engine::Node* FindVisible(const LessonLine& line) const;
    void Point(const LessonLine& line);
    void PointAtNothing();
    bool IsLessonRunning() const;

    std::vector<GuyDialog> waiting;  // texts that wait until the guided lesson has ended
    std::vector<std::unique_ptr<Armed>> armed;
    const LessonLine* open = nullptr;  // the text that is currently shown
    bool isPointing = false;
    int before = 0;  // the value of LessonLine::Grows when the text appeared
};

}  // namespace Gushmere::Client
