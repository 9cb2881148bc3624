#pragma once
#include <exception>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "client/foundation/content/Tip.hpp"
#include "client/level/SpillWatch.hpp"
#include "client/level/WellHistory.hpp"
#include "client/saves/SaveFile.hpp"
#include "core/level/Level.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere {
class Replay;
}  // namespace Gushmere

namespace Gushmere::Client {

class ClipLevel;
class PlayedLevel;

// Runs one level in its scene: makes it from what SceneSwitcher hands over, ticks it, makes a view for each of its
// objects, and books its result. All others in the scene reach the level through here.
class LevelScript : public Engine::Component {
public:
    LevelScript();
    ~LevelScript() override;
    static LevelScript& Of(Engine::Scene& scene);  // throws if the scene has none

    std::shared_ptr<Gushmere::Level> level;
    std::shared_ptr<WellHistory> Wells = std::make_shared<WellHistory>();
    std::string province;
    bool isFastForwarding = false;                        // the player holds the HUD's button
    bool IsTimeWaiting() const { return isTimeWaiting; }  // he holds it, and a rig begins to run over
    bool isReplaySkipping = false;                        // ticks run unseen: views make no sound and no particles

    // Set before the scene comes to life: it plays a clip, silently and again and again. See TutorialReplayWindow.
    bool IsShowMeReplay = false;
    TutorialReplayData ReplayData;
    std::shared_ptr<ClipLevel> PreparedClip;  // if there is time to make it before the scene

    bool IsReplay() const { return level->IsReplay; }
    bool PlaySounds() const { return !isReplaySkipping && !IsShowMeReplay; }
    bool isDeepMode() const { return level->IsDeepMode(); }
    // Its player had left it, and comes back in the middle.
    bool IsGoneOnWith() const { return isResumed && level->Data().CurrentTick > 0 && !level->Data().Done; }
    void PlaySound(std::string_view path, float volume = 1) const;
    // For what many do all the time: silent for so many seconds after it was heard.
    void PlaySoundNowAndThen(const std::string& path, double pause);
    void PlayAudioInvalidPlacement() const { PlaySound("level/invalid_placement"); }

    // On whose half of the land the mouse is.
    Company& GetBuyerUnderPointer() const;

    // The look of the land: its pictures and palettes carry this name.
    const std::string& GetBackgroundName() const { return backgroundName; }
    bool IsProvinceSnow() const { return backgroundName == "snow"; }
    bool IsProvincePetrol() const { return backgroundName == "valley" || backgroundName == "cliffs"; }
    Engine::Color IngameTextColor() const;
    Engine::Color CannotAffordButtonColor() const;

    // Keeps what the player did, so that the level can be gone on with. False if that failed. An ended level is booked
    // already, and one that broke keeps its last save.
    bool SaveLevelProgress(SaveTime time = SaveTime::Now);

    // Ticks unseen until the level is this old.
    void SkipTo(int tick);

    // Developers may change the rules of single lands in the deep, where nobody's result is compared.
    bool TakesOverrides() const;
    bool IsUnderOverrides = false;  // then it is neither saved nor booked: nobody could go on with it

    // The level begins anew, as it was made, in a new scene; changed overrides hold from then on. Who plays a clip
    // makes the scene itself.
    void ResetScene();
    Base::Event<LevelScript, int> LevelResetEvent;

    void Created() override;
    void Start() override;
    void Update() override;
    void FixedStep() override;
    void Destroyed() override;

private:
    // LevelViews.cpp
    void CreateViews();
    template <class T>
    void ShowOne(std::string_view layout, T& object);
    template <class List>
    void Show(std::string_view layout, List& objects);
    template <class List, class Event>
    void Show(std::string_view layout, List& objects, Event& added, const char* sound = nullptr);

    // LevelSetup.cpp
    void InitLevel();
    void SetupLevel();
    void Watch(std::shared_ptr<Gushmere::ReplayData> recorded, int estateCost);
    void Leave(const std::exception& error);
    Engine::Routine LeaveScene();
    void SetBackgroundForProvince();

    // LevelEnd.cpp
    void OnLastMonthEnded();
    Engine::Routine EndLevel();
    Engine::Routine RecordScreenshot();

    void SaveMeanwhile();
    void OfferWayOut();
    void EarnPriceAchievements() const;
    void AssignWagonsByWheel();

    std::unique_ptr<const PlayedLevel> played;
    std::shared_ptr<Replay> replay;  // drives a level that is only watched
    std::string backgroundName = "plains";
    // As of the last save. A crash costs a few seconds of waiting, and nothing that the player did.
    struct {
        int Tick = 0;
        size_t Commands = 0;
    } saved;
    SpillWatch spills;
    bool isTimeWaiting = false;
    std::map<std::string, double> heardAt;  // sounds that are rare on purpose
    bool isResumed = false;
    bool wasOver = false;  // when its player came back: nobody heard it end, and its clock would stand still
    bool loadingError = false;
};

}  // namespace Gushmere::Client
