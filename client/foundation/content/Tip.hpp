#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Content.hpp"

namespace Gushmere::Client {

// A show-me clip: a part of a recorded level, played into a picture.
struct TutorialReplayData {
    GUSHMERE_MEMBERS((std::string, ReplayData),  // a file of data/content/tutorialReplays: see RecordedLevel
                     (int, StartTick), (int, EndTick), (Engine::Vec2, CameraPosition), (float, CameraZoom, 1),
                     (bool, ShowHud), (bool, ShowClicks), (float, PlaybackSpeed, 1))
    bool IsSet() const { return !ReplayData.empty(); }
};

// All of them, cut by tools/clips. Others name one by its recording.
struct ClipList {
    GUSHMERE_MEMBERS((std::vector<TutorialReplayData>, clips))

    static const std::vector<TutorialReplayData>& Get() { return GetContent<ClipList>("clips").clips; }
    static const TutorialReplayData* Find(std::string_view name) {
        return name.empty() ? nullptr : FindIn(Get(), &TutorialReplayData::ReplayData, name);
    }
};

// A piece of advice, of the loading screen and of the mayor. -1 and empty are no condition; each screen says how they
// count together.
struct Tip {
    GUSHMERE_MEMBERS((std::string, BodyLocalizationKey), (std::string, NameLocalizationKey),
                     (std::string, Replay),  // a clip, shown instead of the picture
                     (const Engine::Sprite*, Image),
                     (const Engine::Sprite*, Postcard),  // without a clip: the picture is its stamp
                     (std::string, UnlockUpgrade),
                     // The highest area reached in that kind of campaign is at least this.
                     (int, UnlockGushmereArea, -1), (int, UnlockVantrelArea, -1), (int, UnlockUndergroundArea, -1),
                     (int, UnlockMPArea, -1), (int, unlockOccasion, -1),
                     (bool, ClassicOnly),  // not in the levels of other campaigns
                     (bool, VantrelOnly), (bool, UndergroundOnly),
                     (std::string, UnlockBuilding),  // of the town, "saloon"
                     (bool, OfTown),                 // means nothing to whoever plays a single land
                     (bool, OfLease),                // nor to beginners, who can't give land back
                     (bool, ComesFirst))             // on loading screens: it is dear not to know
    bool IsImage() const { return Image != nullptr; }
    const TutorialReplayData* GetReplay() const { return ClipList::Find(Replay); }
    bool IsReplay() const { return GetReplay() != nullptr; }
};

struct TipList {
    GUSHMERE_MEMBERS((std::vector<Tip>, tips))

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
