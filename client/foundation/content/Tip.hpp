#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Content.hpp"

namespace Gushmere::Client {

// The settings of a clip, which shows a part of a recorded level.
struct TutorialReplayData {
    GUSHMERE_MEMBERS((std::string, ReplayData),  // a file in data/content/tutorialReplays: see RecordedLevel
                     (int, StartTick), (int, EndTick), (Engine::Vec2, CameraPosition), (float, CameraZoom, 1),
                     (bool, ShowHud), (bool, ShowClicks), (float, PlaybackSpeed, 1))
    bool IsSet() const { return !ReplayData.empty(); }
};

// The list of all clips, which tools/clips creates. Each clip is identified by the name of its recording.
struct ClipList {
    GUSHMERE_MEMBERS((std::vector<TutorialReplayData>, clips))

    static const std::vector<TutorialReplayData>& Get() { return GetContent<ClipList>("clips").clips; }
    static const TutorialReplayData* Find(std::string_view name) {
        return name.empty() ? nullptr : FindIn(Get(), &TutorialReplayData::ReplayData, name);
    }
};

// A tip for the loading screen and the mayor's desk, with the conditions for showing it. Conditions with the value -1
// or an empty text are ignored. Each screen decides how to combine the remaining ones.
struct Tip {
    GUSHMERE_MEMBERS((std::string, BodyLocalizationKey), (std::string, NameLocalizationKey),
                     (std::string, Replay),  // the name of a clip that is shown instead of the picture
                     (const Engine::Sprite*, Image),
                     // The postcard whose stamp shows the tip's picture, for tips without a clip.
                     (const Engine::Sprite*, Postcard), (std::string, UnlockUpgrade),
                     // The area that unlocks the tip, for each kind of campaign.
                     (int, UnlockGushmereArea, -1), (int, UnlockVantrelArea, -1), (int, UnlockUndergroundArea, -1),
                     (int, UnlockMPArea, -1), (int, unlockOccasion, -1),
                     (bool, ClassicOnly),  // only shown in levels of the classic campaign
                     (bool, VantrelOnly), (bool, UndergroundOnly),
                     // The building that must be open before the tip is shown, such as "saloon".
                     (std::string, UnlockBuilding),
                     (bool, OfTown),      // true for tips about the town, which aren't shown in single levels
                     (bool, OfLease),     // whether the tip is about returning land
                     (bool, ComesFirst))  // whether loading screens show this tip before others
    bool IsImage() const { return Image != nullptr; }
    const TutorialReplayData* GetReplay() const { return ClipList::Find(Replay); }
    bool IsReplay() const { return GetReplay() != nullptr; }
};

struct TipList {
    GUSHMERE_MEMBERS((std::vector<Tip>, tips))

    static const std::vector<Tip>& Get() { return GetContent<TipList>("tips").tips; }
};

// Returns the mayor's twenty tips for one kind of campaign, for example GetMayorTips(&Tip::UnlockVantrelArea). The
// loading screen shows the tips for all kinds.
inline std::vector<const Tip*> GetMayorTips(int Tip::*area) {
    std::vector<const Tip*> tips;
    for (const Tip& tip : TipList::Get()) {
        if (tip.*area >= 0) tips.push_back(&tip);
    }
    return tips;
}

}  // namespace Gushmere::Client
