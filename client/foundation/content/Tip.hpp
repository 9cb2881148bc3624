#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Content.hpp"

namespace Gushmere::Client {

// A show-me clip: a part of a recorded level, played into a picture.
struct TutorialReplayData {
#define TUTORIAL_REPLAY_FIELDS(F)                                                          \
    F(std::string, ReplayData, {}) /* a file of data/content/replays: see RecordedLevel */ \
    F(int, StartTick, 0)                                                                   \
    F(int, EndTick, 0)                                                                     \
    F(Engine::Vec2, CameraPosition, {})                                                    \
    F(float, CameraZoom, 1)                                                                \
    F(bool, ShowHud, false)                                                                \
    F(bool, ShowClicks, false)                                                             \
    F(float, PlaybackSpeed, 1)
    GUSHMERE_FIELDS(TUTORIAL_REPLAY_FIELDS)
#undef TUTORIAL_REPLAY_FIELDS
    bool IsSet() const { return !ReplayData.empty(); }
};

// All of them, cut by tools/clips. Others name one by its recording.
struct ClipList {
#define CLIP_LIST_FIELDS(F) F(std::vector<TutorialReplayData>, clips, {})
    GUSHMERE_FIELDS(CLIP_LIST_FIELDS)
#undef CLIP_LIST_FIELDS

    static const std::vector<TutorialReplayData>& Get() { return GetContent<ClipList>("clips").clips; }
    static const TutorialReplayData* Find(std::string_view name) {
        return name.empty() ? nullptr : FindIn(Get(), &TutorialReplayData::ReplayData, name);
    }
};

// A piece of advice, of the loading screen and of the mayor. -1 and empty are no condition; each screen says how they
// count together.
struct Tip {
#define TIP_FIELDS(F)                                                                                       \
    F(std::string, BodyLocalizationKey, {})                                                                 \
    F(std::string, NameLocalizationKey, {})                                                                 \
    F(std::string, Replay, {}) /* a clip, shown instead of the picture */                                   \
    F(const Engine::Sprite*, Image, nullptr)                                                                \
    F(std::string, UnlockUpgrade, {})                                                                       \
    F(int, UnlockGushmereArea, -1) /* the highest area reached in that kind of campaign is at least this */ \
    F(int, UnlockVantrelArea, -1)                                                                           \
    F(int, UnlockUndergroundArea, -1)                                                                       \
    F(int, UnlockMPArea, -1)                                                                                \
    F(int, unlockOccasion, -1)                                                                              \
    F(bool, ClassisOnly, false) /* not in the levels of other campaigns */                                  \
    F(bool, VantrelOnly, false)                                                                             \
    F(bool, UndergroundOnly, false)                                                                         \
    F(std::string, UnlockBuilding, {}) /* of the town, "saloon" */                                          \
    F(bool, OfTown, false)             /* means nothing to whoever plays a single land */
    GUSHMERE_FIELDS(TIP_FIELDS)
#undef TIP_FIELDS
    bool IsImage() const { return Image != nullptr; }
    const TutorialReplayData* GetReplay() const { return ClipList::Find(Replay); }
    bool IsReplay() const { return GetReplay() != nullptr; }
};

struct TipList {
#define TIP_LIST_FIELDS(F) F(std::vector<Tip>, tips, {})
    GUSHMERE_FIELDS(TIP_LIST_FIELDS)
#undef TIP_LIST_FIELDS

    static const std::vector<Tip>& Get() { return GetContent<TipList>("tips").tips; }
};

// The twenty tips of a campaign's mayor: those that its kind unlocks, GetMayorTips(&Tip::UnlockVantrelArea). The
// loading screen chooses among all.
inline std::vector<const Tip*> GetMayorTips(int Tip::*area) {
    std::vector<const Tip*> tips;
    for (const Tip& tip : TipList::Get()) {
        if (tip.*area >= 0) tips.push_back(&tip);
    }
    return tips;
}

}  // namespace Gushmere::Client
